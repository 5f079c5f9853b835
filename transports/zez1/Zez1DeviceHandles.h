#pragma once
#include "framework/base/SingleInstance.h"
#include "transports/ip/DeviceHandles.h"

namespace kiv {

/// The handles of this transport's devices, from 0x4000 on.
class Zez1DeviceHandles : public SingleInstance<Zez1DeviceHandles> {
public:
  /// By makeZez1DeviceKey. False when no handle can be had.
  bool get(const std::string& device, DWORD& handle);

private:
  DeviceHandles handles_{"QN__ZEZ1HANDLES", "ZEZ1\\", 0x4000};
};

}  // namespace kiv
