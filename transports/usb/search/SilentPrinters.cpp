/*
 * Keeps in one guarded map when a printer last left a question unanswered, under the device name
 * that nameOf() finds for an interface path.
 */
#include "transports/usb/search/SilentPrinters.h"

#include "transports/usb/search/UsbInterfaceSet.h"

namespace kiv {

static constexpr DWORD kRest = 60'000;

std::string SilentPrinters::nameOf(const std::string& path) {
  for (const GUID& interfaceClass : {GUID_DEVINTERFACE_USBPRINT, GUID_DEVINTERFACE_USB_DEVICE}) {
    UsbInterfaceSet plugged(interfaceClass);
    std::string found;
    for (DWORD index = 0; plugged && plugged.selectDevice(index); ++index)
      if (plugged.selectFirstInterfaceOfDevice() && plugged.getPath(found) == 0 && found == path)
        return plugged.getObjectName();
  }
  return "";
}

void SilentPrinters::add(const std::string& name) {
  silences_.change([&](Silences& all) { all[name] = GetTickCount(); });
}

bool SilentPrinters::has(const std::string& name) {
  return silences_.change([&](Silences& all) {
    // The unsigned difference stays right when the tick count wraps to 0 after about 49.7 days: 5
    // - 0xFFFFFFFB is 10.
    std::erase_if(all, [](const auto& silence) { return GetTickCount() - silence.second >= kRest; });
    return all.contains(name);
  });
}

}  // namespace kiv
