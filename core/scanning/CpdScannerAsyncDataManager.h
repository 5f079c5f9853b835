#pragma once
#include "core/device/ClientCallback.h"
#include "core/device/ClientList.h"
#include "core/device/PerDevice.h"
#include "core/scanning/CpdLeftovers.h"
#include "framework/base/Data.h"
#include "framework/base/SingleInstance.h"

namespace kiv {

/// Hands what Cpd scanners send during a scan to the clients who registered for it. A registration stays
/// until the client takes it back, from one scan to the next. Any thread may use it.
class CpdScannerAsyncDataManager : public SingleInstance<CpdScannerAsyncDataManager> {
public:
  using Client = ClientCallback<AsyncDataCallback>;

  // Both answer 0, whether or not there was something to do.

  /// The callback may be null: then nobody is called.
  int registerForAsyncData(DWORD handle, const Client& client);
  int unregisterForAsyncData(DWORD handle, LONG clientId);
  /// Calls all clients of that scanner on this thread, each with the mask of its registration, which filters
  /// nothing. Who registers meanwhile does so for the next block.
  void accept(DWORD handle, const Data& data);

  /// What it keeps from the clients. Lasts longer than the scanner's object, which goes with the last close.
  std::shared_ptr<CpdLeftovers> getLeftovers(DWORD handle) { return leftovers_.get(handle); }

private:
  friend SingleInstance;
  CpdScannerAsyncDataManager() = default;
  void deleteClient(DWORD handle, LONG clientId);

  PerDevice<ClientList<Client>> clients_;
  PerDevice<CpdLeftovers> leftovers_;
};

}  // namespace kiv
