#pragma once
#include "core/device/Device.h"
#include "framework/base/StringBuilder.h"

namespace kiv {

/// How the operations of a device are called in the log: "CpdHid::doOpen() handle=8993".
inline auto describeCall(const char* operation, Device& device) {
  return [operation, &device] { return StringBuilder(operation) << " handle=" << device.getHandle(); };
}

inline auto describeCall(const char* operation, Device& device, LONG clientId) {
  return [=, &device] { return describeCall(operation, device)() << " clientId=" << clientId; };
}

/// The same for their states: "CpdPrinterOpen::doClose(handle=8193)".
inline auto describeStateCall(const char* operation, Device& device) {
  return [operation, &device] { return StringBuilder(operation) << "(handle=" << device.getHandle() << ")"; };
}

}  // namespace kiv
