#include "core/calls/ScannerAsyncDataClients.h"

namespace kiv {

int ScannerAsyncDataClients::registerClient(DWORD handle, const Client& client) {
  clients_.change([&](auto& all) { all.insert_or_assign(std::pair(client.clientId, handle), client); });
  return ERROR_SUCCESS;
}

void ScannerAsyncDataClients::unregisterClient(LONG clientId, DWORD handle) {
  clients_.change([&](auto& all) { all.erase(std::pair(clientId, handle)); });
}

}  // namespace kiv
