#pragma once
#include "framework/base/SingleInstance.h"
#include "transports/ip/DeviceHandles.h"

namespace kiv {

/// The handles of this transport's devices, from 0x4000 on, by makeZez1DeviceKey.
class Zez1DeviceHandles : public DeviceHandles, public SingleInstance<Zez1DeviceHandles> {
private:
  friend SingleInstance;
  Zez1DeviceHandles() : DeviceHandles("QN__ZEZ1HANDLES", "ZEZ1\\", 0x4000) {}
  bool isOpen(DWORD handle) override;
  void logFailure(const Win32Exception& failure) override;
};

}  // namespace kiv
