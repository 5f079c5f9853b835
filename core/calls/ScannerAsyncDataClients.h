#pragma once
#include <map>

#include "core/device/ClientCallback.h"
#include "framework/base/Guarded.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// Who has registered for the data of which scanner, of any family, as the clients asked for it. Nothing goes by it:
/// the data finds its clients through CpdScannerAsyncDataManager and BpdScanClients. Any thread may use it.
class ScannerAsyncDataClients : public SingleInstance<ScannerAsyncDataClients> {
public:
  using Client = ClientCallback<AsyncDataCallback>;

  /// Takes the place of the client's earlier registration. Always answers 0.
  int registerClient(DWORD handle, const Client& client);
  void unregisterClient(LONG clientId, DWORD handle);

private:
  friend SingleInstance;
  ScannerAsyncDataClients() = default;

  Guarded<std::map<std::pair<LONG, DWORD>, Client>> clients_;
};

}  // namespace kiv
