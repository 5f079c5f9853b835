#pragma once
#include "framework/base/SingleInstance.h"
#include "transports/ip/DeviceHandles.h"

namespace kiv {

/// The handles of this transport's devices, from 0x4800 on.
class Vud3DeviceHandles : public SingleInstance<Vud3DeviceHandles> {
public:
  /// That of the device with the Address and IpPort of a property text. False when one of them is missing, or
  /// no handle can be had.
  bool get(const std::string& properties, DWORD& handle);

private:
  DeviceHandles handles_{"QN__VUD3HANDLES", "VUD3\\", 0x4800};
};

}  // namespace kiv
