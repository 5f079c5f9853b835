#include "transports/usb/connections/Usb1PrintEndPoint.h"

#include "framework/log/Logger.h"

namespace kiv {

int Usb1PrintEndPoint::open() {
  if (state_ != kClosed) return refuse("doOpen");
  int code = doOpen();
  if (code == ERROR_SUCCESS) changeState(kOpen);
  return code;
}

int Usb1PrintEndPoint::close() {
  if (state_ == kClosed) return ERROR_SUCCESS;
  file_.close();
  changeState(kClosed);
  return ERROR_SUCCESS;
}

void Usb1PrintEndPoint::changeState(State state) {
  static constexpr const char* kNames[] = {"Closed", "Open", "Error"};
  log(category::kUsb1Transport, kLogDetail,
      [&] { return StringBuilder(name_) << "::changeState(" << name_ << kNames[state] << "): "; });
  state_ = state;
}

int Usb1PrintEndPoint::refuse(const char* operation) const {
  log(category::kUsb1Transport, kLogDetail, [&] {
    return StringBuilder(name_) << "State::" << operation
                                << ": default method, rc=QEN_ERROR_INVALID_FUNCTION.";
  });
  return ERROR_INVALID_FUNCTION;
}

}  // namespace kiv
