#include "core/calls/ScannerAsyncDataClients.h"

#include "framework/base/Singleton.h"

namespace kiv {
namespace {

Singleton<ScannerAsyncDataClients> instance;

}  // namespace

ScannerAsyncDataClients& ScannerAsyncDataClients::getInstance() {
  return instance.get([] { return new ScannerAsyncDataClients; });
}

void ScannerAsyncDataClients::destroyInstance() {
  instance.destroy();
}

int ScannerAsyncDataClients::registerClient(DWORD handle, const Client& client) {
  clients_.change([&](auto& all) { all.insert_or_assign(std::pair(client.clientId, handle), client); });
  return ERROR_SUCCESS;
}

void ScannerAsyncDataClients::unregisterClient(LONG clientId, DWORD handle) {
  clients_.change([&](auto& all) { all.erase(std::pair(clientId, handle)); });
}

}  // namespace kiv
