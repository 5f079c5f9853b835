#pragma once
#include <setupapi.h>

#include <functional>
#include <optional>
#include <string>

namespace kiv {

/// Whether a device is plugged in and works that has this id among its hardware ids, in any case. Root devices are
/// those that the registry lists without any hardware.
bool isConnected(bool includeRootDevices, const std::string& pnpId);

constexpr DWORD kPresentDevicesOnly = 1, kRootDevicesToo = 2;
/// False ends the enumeration.
using DeviceCallback = std::function<bool(HDEVINFO set, PSP_DEVINFO_DATA device)>;
/// Calls back for each device of all classes.
void enumerateDeviceInstances(DWORD flags, const DeviceCallback& callback);

/// `lowerCaseId` is one of the device's hardware ids.
bool doesPnPIdMatch(HDEVINFO set, PSP_DEVINFO_DATA device, const std::string& lowerCaseId);

/// The property's bytes, SPDRP_HARDWAREID for example; none when the device does not have it.
std::optional<std::string> getDeviceRegistryProperty(HDEVINFO set, PSP_DEVINFO_DATA device, DWORD property);

}  // namespace kiv
