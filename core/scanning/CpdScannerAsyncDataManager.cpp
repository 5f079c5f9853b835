/*
 * Keeps a list of clients per scanner handle, which registering fetches with get, while removal
 * and delivery look it up with find and do nothing when there is none.
 */
#include "core/scanning/CpdScannerAsyncDataManager.h"

#include "framework/log/Logger.h"

namespace kiv {

int CpdScannerAsyncDataManager::registerForAsyncData(DWORD handle, const Client& client) {
  TraceScope trace(category::kServer, [=] {
    return StringBuilder("CpdScannerAsyncDataManager::registerForAsyncData(handle=") << handle << ")";
  });
  // Does not ask for the scanner's state. CpdScannerClosed turns a registration away by not coming
  // here.
  clients_.get(handle)->add(client);
  return trace.result(ERROR_SUCCESS);
}

int CpdScannerAsyncDataManager::unregisterForAsyncData(DWORD handle, LONG clientId) {
  TraceScope trace(category::kServer, "CpdScannerAsyncDataManager::unregisterForAsyncData: ");
  deleteClient(handle, clientId);
  return trace.result(ERROR_SUCCESS);
}

void CpdScannerAsyncDataManager::deleteClient(DWORD handle, LONG clientId) {
  TraceScope trace(category::kServer, [=] {
    return StringBuilder("CpdScannerAsyncDataManager::deleteClient(handle=)") << handle << ")";
  });
  if (auto clients = clients_.find(handle)) clients->remove(clientId);
}

void CpdScannerAsyncDataManager::accept(DWORD handle, const Data& data) {
  log(category::kServer, kLogDetail, [&] {
    return StringBuilder("CpdScannerAsyncDataManager::accept(") << handle << ") dataSize=" << data.size();
  });
  // An empty block stops here, so a callback gets at least one byte.
  if (data.size() == 0) return;
  auto clients = clients_.find(handle);  // the library may end while a client takes his time
  if (!clients) return;
  clients->forEach([&](const Client& client) {
    // A client without a callback stays in the list and is passed over, so it is unregistered like
    // the others.
    if (client.callback)
      client.callback(client.clientId, 0, handle, client.mask, data.data(), static_cast<DWORD>(data.size()));
  });
}

}  // namespace kiv
