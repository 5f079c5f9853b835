#pragma once
#include "core/handles/DeviceHandle.h"
#include "core/scanning/Scanner.h"

namespace kiv {

class ScannerHandle final : public DeviceHandle<Scanner> {
public:
  using DeviceHandle::DeviceHandle;

  /// Answers 5 while anybody has a job, the client itself included.
  int startJob(LONG clientId, const char* parameters);
  /// Answers 5 to others than the job's owner. When it fails and the scanner is still in the job, he stays
  /// the owner and may try again.
  int endJob(LONG clientId);
  /// Any client may cancel.
  int cancelJob(LONG clientId);

  int exchangeData(LONG clientId, Data& request, Data& reply);
  /// For requests that nothing answers.
  int exchangeData(LONG clientId, Data& request);
  int registerForAsyncData(const ClientCallback<AsyncDataCallback>& client) {
    return call(&Scanner::registerForAsyncData, client);
  }
  int unregisterForAsyncData(LONG clientId) { return call(&Scanner::unregisterForAsyncData, clientId); }

private:
  void abandon(Job& job) override;
  void forget(LONG clientId) override {
    if (device_) device_->forgetClient(clientId);
  }
};

}  // namespace kiv
