#pragma once
#include <map>

#include "core/device/ClientCallback.h"
#include "framework/base/Guarded.h"

namespace kiv {

/// Who has registered for the data of which scanner, of any family, as the clients asked for it. Any thread
/// may use it.
class ScannerAsyncDataClients {
public:
  using Client = ClientCallback<AsyncDataCallback>;

  static ScannerAsyncDataClients& getInstance();
  static void destroyInstance();

  /// Takes the place of the client's earlier registration. Always answers 0.
  int registerClient(DWORD handle, const Client& client);
  void unregisterClient(LONG clientId, DWORD handle);

private:
  ScannerAsyncDataClients() = default;

  Guarded<std::map<std::pair<LONG, DWORD>, Client>> clients_;
};

}  // namespace kiv
