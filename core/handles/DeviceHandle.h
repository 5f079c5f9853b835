#pragma once
#include "core/device/Device.h"
#include "core/handles/DeviceClients.h"
#include "framework/base/Exception.h"

namespace kiv {

/// One device as all its clients share it. The registries have one for each device handle, which loads,
/// shares and deletes it; nobody else does.
///
/// Every operation takes the client's id first and answers a Win32 code, mostly the device's own. A handle
/// object without a device answers 6 to everything, so callers need not look whether there is one.
template <std::derived_from<Device> Kind>
class DeviceHandle {
public:
  explicit DeviceHandle(std::shared_ptr<Kind> device) : device_(std::move(device)) {}
  virtual ~DeviceHandle() = default;
  DeviceHandle(const DeviceHandle&) = delete;
  DeviceHandle& operator=(const DeviceHandle&) = delete;

  /// Null when there is none.
  Kind* getDevice() const { return device_.get(); }

  int open(LONG clientId) {
    int code = call(&Kind::doOpen);
    if (code == ERROR_SUCCESS) clients_.addOpen(clientId);
    return code;
  }
  /// Ends the client's job with its last open, however long that takes; and anybody's with the last open of
  /// all. `hadOpen` tells whether this took an open away: the code may be the device's. Without an open it is
  /// 1.
  int close(LONG clientId, bool& hadOpen) {
    DeviceClients::Closed closed = clients_.removeOpen(clientId);
    hadOpen = closed.hadOpen;
    if (device_ && !hadOpen) return ERROR_INVALID_FUNCTION;
    if (closed.job) {
      abandon(*closed.job);
      if (clients_.leaveCloseToStart(*closed.job)) return ERROR_SUCCESS;
      clients_.endJob(closed.job);
    }
    if (closed.wasLast) forget(clientId);
    return call(&Kind::doClose);
  }

  int getCurrentState(LONG& state) { return call(&Kind::getCurrentState, state); }
  int setByteArray(LONG, const std::string& key, const Data& value) {
    return call(&Kind::setByteArray, key, value);
  }
  int setLong(LONG, const std::string& key, DWORD value) { return call(&Kind::setLong, key, value); }
  int setString(LONG, const std::string& key, const std::string& value) {
    return call(&Kind::setString, key, value);
  }
  void setProperties(const std::string& properties) {
    if (device_) device_->setProperties(properties);
  }

protected:
  using Job = DeviceClients::Job;
  using JobUse = DeviceClients::JobUse;

  template <class Operation, class... Arguments>
  int call(Operation operation, Arguments&&... arguments) {
    return device_ ? std::invoke(operation, *device_, std::forward<Arguments>(arguments)...)
                   : ERROR_INVALID_HANDLE;
  }
  /// Makes the client the owner of the device's job when the start answers 0.
  template <std::invocable Start>
  int startJobOf(LONG clientId, Start start) {
    if (!device_) return ERROR_INVALID_HANDLE;
    JobUse job;
    if (int code = clients_.beginJob(clientId, job)) return code;
    int code = guard(start);
    // The client has closed the device meanwhile, perhaps too early for that close to find the job there.
    if (code == ERROR_SUCCESS && job->isLeft) abandon(*job);
    int closes = clients_.finishStart(*job);
    if (code != ERROR_SUCCESS || closes > 0) clients_.endJob(job);
    while (closes-- > 0) guard([this] { return device_->doClose(); });
    return code;
  }
  /// For operations that only the job's owner may call: answers what the step answers, or 5.
  template <std::invocable<const JobUse&> Step>
  int callInJobOf(LONG clientId, Step step) {
    if (!device_) return ERROR_INVALID_HANDLE;
    JobUse job = clients_.getJob(clientId);
    return job ? step(job) : ERROR_ACCESS_DENIED;
  }

  const std::shared_ptr<Kind> device_;
  DeviceClients clients_;

private:
  /// Ends a job whose owner has gone. A second call, also at the same time, does no harm.
  virtual void abandon(Job&) {}
  /// The client has closed the device for the last time.
  virtual void forget(LONG) {}
};

}  // namespace kiv
