// All that the simulated all-in-one is tested for must be the same on a cable of the machine.

#include "platform/computer/Computer.h"
#include "platform/devices/usb/TestDevice.h"
#include "platform/usb/Plugged.h"

namespace platform {
namespace {

constexpr std::pair<const char*, UsbClass> kNames[] = {{"\\\\?\\prn", UsbClass::kPrinter},
                                                       {"\\\\?\\scan", UsbClass::kScanner},
                                                       {"\\\\?\\hid", UsbClass::kPanel}};

std::string findName(const std::string& path) {
  const size_t pipe = path.find('\\', 4);
  for (const auto& [begin, kind] : kNames)
    for (const auto& device : pluggedDevices())
      for (const BusEntry& entry : device->interfaces)
        if (path.starts_with(begin) && entry.deviceClass == guidOf(kind))
          return entry.path + (pipe == path.npos ? "" : path.substr(pipe));
  return path;
}

class PlayedCables : public testing::Environment {
  void SetUp() override {
    Computer::own().install("allinone_played.exe", "allinone.exe");
    Computer::own().set("usb", "12ab:0042");  // also when it says that it is a bpd
    nameOf = findName;
  }
};
const auto* const kCables = testing::AddGlobalTestEnvironment(new PlayedCables);  // Google Test owns it

}  // namespace
}  // namespace platform
