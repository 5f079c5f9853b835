/*
 * Lists the HID interfaces that are plugged in and keeps those that match the search and pass the
 * filter. enumerate() walks the interface set, Wanted holds the ids and serial number taken from
 * the parameters, and examine() turns a path into a panel or nothing. A panel that is refused does
 * not stop the search.
 */
#include "transports/usb/search/Usb1HidDiscoverer.h"

#include <hidsdi.h>

#include <optional>

#include "framework/log/Logger.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/search/Usb1AuthorizationManager.h"
#include "transports/usb/search/UsbHid.h"
#include "transports/usb/search/UsbInterfaceSet.h"

namespace kiv {
namespace {

/// What a search asks for.
struct Wanted {
  DWORD vid = 0;
  DWORD pid = 0;
  std::string serialNumber;

  explicit Wanted(const std::string& parameters) {
    getLongProperty(parameters, property::kVid, vid);
    getLongProperty(parameters, property::kPid, pid);
    getStringProperty(parameters, property::kSerialNumber, serialNumber);
  }
  // The ids count only as a pair: a search with a vid and no pid matches every panel here.
  bool hasIdsOf(const UsbDevice& panel) const {
    return vid == 0 || pid == 0 || (vid == panel.getVid() && pid == panel.getPid());
  }
};

// Goes by ids first, then serial number, then filter, and reads each further value only if the
// steps before let the panel pass.
std::optional<UsbHid> examine(const std::string& path, const Wanted& wanted) {
  UsbHid panel;
  panel.setDevicePath(path);
  panel.setPid(UsbHid::readProductId(path));
  panel.setVid(UsbHid::readVendorId(path));
  if (!wanted.hasIdsOf(panel) || (panel.getVid() == 0 && panel.getPid() == 0)) return std::nullopt;
  panel.setSerialNumber(UsbHid::readSerialNumber(path));
  if (!wanted.serialNumber.empty() && wanted.serialNumber != panel.getSerialNumber()) return std::nullopt;
  if (!Usb1AuthorizationManager::getInstance().doAuthorize(panel)) return std::nullopt;
  panel.setReadPacketSize(UsbHid::readInputReportLength(path));
  if (panel.getReadPacketSize() == 0) return std::nullopt;  // it never reports anything
  return panel;
}

}  // namespace

Usb1HidDiscoverer::Usb1HidDiscoverer() : UsbDiscoverer("Usb1HidDiscoverer", {"CpdHid", "BpdHid"}) {}

std::vector<UsbDevice> Usb1HidDiscoverer::enumerate(const std::string& parameters) {
  TraceScope trace(category::kUsb1TransportDiscovery, "Usb1HidDiscoverer::enumerate: ");
  auto logFailure = [&](const char* call, DWORD index) {
    trace.log([&] {
      return StringBuilder(call) << " rc=FALSE lastError=" << GetLastError() << ", idx=" << index << ".";
    });
  };
  std::vector<UsbDevice> panels;
  const Wanted wanted(parameters);
  GUID hidClass;
  HidD_GetHidGuid(&hidClass);
  UsbInterfaceSet found(hidClass);
  if (!found) {
    trace.log([] { return StringBuilder("SetupDiGetClassDevs failed lastErr=") << GetLastError() << "."; });
    return panels;
  }
  // Looks at indexes 0 to 126 at most, even if the set has more.
  for (DWORD index = 0; index < 127; ++index) {
    if (!found.selectInterface(index)) {
      // ERROR_NO_MORE_ITEMS is the regular end of the set; other errors are logged, but end the
      // search as well.
      if (GetLastError() != ERROR_NO_MORE_ITEMS) logFailure("SetupDiEnumDeviceInterfaces", index);
      break;
    }
    std::string path;
    // A path that cannot be had costs only this interface; the nonzero value tells which of the
    // two calls failed.
    if (int call = found.getPath(path))
      logFailure(
          call == 1 ? "SetupDiGetDeviceInterfaceDetail 1st call" : "SetupDiGetDeviceInterfaceDetail 2nd call",
          index);
    else if (auto panel = examine(path, wanted))
      panels.push_back(*panel);
  }
  return panels;
}

}  // namespace kiv
