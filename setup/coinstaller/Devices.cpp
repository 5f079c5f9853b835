/*
 * Walks the devices that SetupAPI lists and tells whether one with a given hardware id answers a
 * status query. isConnected hands a callback to enumerateDeviceInstances, which filters out root
 * devices unless asked for them and passes on the rest one by one. The device set is destroyed
 * when the enumeration ends, so a callback must not keep its arguments.
 */
#include "setup/coinstaller/Devices.h"

#include <cfgmgr32.h>

#include "framework/base/Lowercase.h"
#include "setup/coinstaller/Trace.h"

namespace kiv {
namespace {

bool isRootDevice(HDEVINFO set, PSP_DEVINFO_DATA device) {
  auto enumerator = getDeviceRegistryProperty(set, device, SPDRP_ENUMERATOR_NAME);
  if (!enumerator) trace(kFlow, "Failed to determine enumerator, not skipping");
  // The property still holds its closing zero, and c_str() cuts the text there; compared whole, it
  // would differ from "root".
  return enumerator && toLower(enumerator->c_str()) == "root";
}

}  // namespace

bool isConnected(bool includeRootDevices, const std::string& pnpId) {
  TraceFunction function("isConnected");
  bool isThere = false;
  enumerateDeviceInstances(kPresentDevicesOnly | (includeRootDevices ? kRootDevicesToo : 0),
                           [&, id = toLower(pnpId)](HDEVINFO set, PSP_DEVINFO_DATA device) {
                             ULONG status = 0, problem = 0;
                             // A match ends the enumeration, so no later device can overwrite a
                             // true result.
                             isThere =
                                 doesPnPIdMatch(set, device, id) &&
                                 CM_Get_DevNode_Status(&status, &problem, device->DevInst, 0) == CR_SUCCESS;
                             return !isThere;
                           });
  return isThere;
}

void enumerateDeviceInstances(DWORD flags, const DeviceCallback& callback) {
  TraceFunction function("enumerateDeviceInstances");
  HDEVINFO set = SetupDiGetClassDevsA(nullptr, nullptr, nullptr,
                                      DIGCF_ALLCLASSES | (flags & kPresentDevicesOnly ? DIGCF_PRESENT : 0));
  if (set == INVALID_HANDLE_VALUE) {
    trace(kCallFailure, "What the !? SetupDiGetClassDevs failed");
    return;
  }
  SP_DEVINFO_DATA device{sizeof device, {}, 0, 0};
  for (DWORD i = 0; SetupDiEnumDeviceInfo(set, i, &device); ++i) {
    if (!(flags & kRootDevicesToo) && isRootDevice(set, &device)) {
      trace(kLibrary, "Encountered root device, skipping...");
      continue;
    }
    if (!callback(set, &device)) break;
  }
  SetupDiDestroyDeviceInfoList(set);
}

bool doesPnPIdMatch(HDEVINFO set, PSP_DEVINFO_DATA device, const std::string& lowerCaseId) {
  TraceFunction function("doesPnPIdMatch");
  std::string ids = getDeviceRegistryProperty(set, device, SPDRP_HARDWAREID).value_or("");
  // The ids follow one another, each closed by a zero, with an empty one last. For "A\B" and "C\D"
  // the second begins at 3 + 1 = 4, and the zero at 8 ends the loop.
  for (size_t begin = 0; begin < ids.size() && ids[begin];) {
    std::string id = ids.c_str() + begin;
    if (toLower(id) == lowerCaseId) return true;
    begin += id.size() + 1;
  }
  return false;
}

std::optional<std::string> getDeviceRegistryProperty(HDEVINFO set, PSP_DEVINFO_DATA device, DWORD property) {
  TraceFunction function("getDeviceRegistryProperty");
  std::string bytes;
  DWORD size = 0;
  // The first round offers no room and learns the size. Each retry needs a larger size than the
  // last, or the loop could run forever.
  while (!SetupDiGetDeviceRegistryPropertyA(set, device, property, nullptr,
                                            reinterpret_cast<BYTE*>(bytes.data()),
                                            static_cast<DWORD>(bytes.size()), &size)) {
    if (GetLastError() != ERROR_INSUFFICIENT_BUFFER) return std::nullopt;
    if (size <= bytes.size()) {
      trace(kCallFailure, "Received an invalid buffer length, moving on...");
      return std::nullopt;
    }
    bytes.resize(size);
  }
  bytes.resize(size);
  return bytes;
}

}  // namespace kiv
