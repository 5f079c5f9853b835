#include "transports/usb/search/SilentPrinters.h"

#include <usbprint.h>

#include <array>

namespace kiv {

static constexpr DWORD kRest = 60'000;

SilentPrinters::File SilentPrinters::open(const std::string& path) {
  return std::make_shared<const UsbInterfaceFile>(path, GENERIC_WRITE, FILE_SHARE_WRITE);
}

void SilentPrinters::add(const std::string& path, File printer) {
  silences_.change([&](Silences& all) { all[path] = {std::move(printer), GetTickCount()}; });
}

bool SilentPrinters::has(const std::string& path) {
  const File printer = silences_.change([&](Silences& all) {
    std::erase_if(all, [](const auto& entry) { return GetTickCount() - entry.second.since >= kRest; });
    auto entry = all.find(path);
    return entry == all.end() ? nullptr : entry->second.printer;
  });
  // Windows answers this one, even for a printer that says nothing.
  std::array<char, 1024> id;
  return printer && printer->ask(IOCTL_USBPRINT_GET_1284_ID, std::array<char, 16>{}, id) > 0;
}

}  // namespace kiv
