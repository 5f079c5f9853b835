#pragma once
#include "framework/base/SingleInstance.h"
#include "transports/ip/DeviceHandles.h"

namespace kiv {

/// The handles of this transport's devices, from 0x4800 on.
class Vud3DeviceHandles : public DeviceHandles, public SingleInstance<Vud3DeviceHandles> {
public:
  /// "0200001A2B3C_9100" of the property text. Empty when that does not have both.
  static std::string makeKey(const std::string& properties);

private:
  friend SingleInstance;
  Vud3DeviceHandles() : DeviceHandles("QN__VUD3HANDLES", "VUD3\\", 0x4800) {}
  bool isOpen(DWORD handle) override;
  void logFailure(const Win32Exception& failure) override;
};

}  // namespace kiv
