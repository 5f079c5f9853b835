#pragma once
#include "core/device/ClientCallback.h"
#include "framework/base/Data.h"
#include "framework/log/Logger.h"

namespace kiv {

/// What a family's scanner does in one of its states. Whatever neither the state nor the family says
/// otherwise about is refused with 1. A state's name stands before all that it logs.
///
/// All operations run under the scanner's state lock, unless the family says otherwise.
template <class Family>
class ScannerState {
public:
  using Client = ClientCallback<AsyncDataCallback>;

  virtual ~ScannerState() = default;
  /// Whether the state is one of a job's.
  virtual bool isInJob() const { return false; }
  virtual void doEnterState(Family& scanner) const { logCall("doEnterState", scanner); }
  virtual int doOpen(Family& scanner) const { return refuse("doOpen", scanner); }
  virtual int doClose(Family& scanner) const { return refuse("doClose", scanner); }
  /// The parameters may be null.
  virtual int doStartJob(Family& scanner, LONG, const char*) const { return refuse("doStartJob", scanner); }
  virtual int doEndJob(Family& scanner, LONG) const { return refuse("doEndJob", scanner); }
  virtual int doExchangeData(Family& scanner, LONG, Data&, Data&) const {
    return refuse("doExchangeData", scanner);
  }
  virtual int doExchangeData(Family& scanner, LONG, Data&) const { return refuse("doExchangeData", scanner); }
  virtual int doRegisterForAsyncData(Family& scanner, const Client&) const {
    return refuse("doRegisterForAsyncData", scanner);
  }
  virtual int doUnregisterForAsyncData(Family& scanner, LONG) const {
    return refuse("doUnregisterForAsyncData", scanner);
  }

protected:
  explicit ScannerState(const char* name) : name_(name) {}

  /// Logs the operation that the state does not allow, and answers 1.
  virtual int refuse(const char* operation, Family& scanner) const = 0;
  /// How an operation is called in the log.
  virtual StringBuilder describe(const char* operation, Family& scanner) const {
    return StringBuilder(name_) << "::" << operation << "(handle=" << scanner.getHandle() << ")";
  }
  StringBuilder describe(const char* operation, Family& scanner, LONG clientId) const {
    return StringBuilder(name_) << "::" << operation << "(handle=" << scanner.getHandle()
                                << ", clientId=" << clientId << ")";
  }
  void logCall(const char* operation, Family& scanner, const char* more = "") const {
    log(category::kServer, kLogDetail, [&] { return describe(operation, scanner) << more; });
  }

  const char* const name_;
};

}  // namespace kiv
