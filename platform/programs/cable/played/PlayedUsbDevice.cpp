// In place of UsbDevice.cpp: what plays a device is on a cable of the machine instead of the emulated bus.

#include <cstdio>

#include "platform/devices/usb/UsbDevice.h"
#include "platform/programs/cable/played/PlayedCable.h"

namespace platform {
namespace {

std::string hex(std::initializer_list<int> bytes) {
  std::string text;
  char digits[3];
  for (int byte : bytes) {
    snprintf(digits, sizeof digits, "%02X", byte & 0xFF);
    text += digits;
  }
  return text;
}

}  // namespace

struct UsbState {
  PlayedCable cable;
  UsbDescription description;

  /// On a cable each pipe has its own.
  uint8_t endpoint(UsbPipeName pipe) const {
    const UsbInterface& interface = description.interfaces.at(pipe.interface);
    return interface.kind == UsbClass::kPanel ? 0x84 : interface.pipes.at(pipe.pipe).address;
  }
  PlayedCable::Device device() const {
    PlayedCable::Device device{"", {}, {"", description.serialNumber, ""}};
    std::string interfaces;
    int count = 0, size = 9;
    for (const UsbInterface& interface : description.interfaces) {
      if (interface.kind == UsbClass::kWholeDevice) continue;
      const bool isPrinter = interface.kind == UsbClass::kPrinter,
                 isPanel = interface.kind == UsbClass::kPanel;
      if (isPrinter) device.ids[count] = interface.text;
      if (interface.kind == UsbClass::kScanner) device.texts[2] = interface.text;
      interfaces += hex({9, 4, count, 0, static_cast<int>(interface.pipes.size()),
                         isPrinter ? 7
                         : isPanel ? 3
                                   : 0xFF,
                         isPrinter, isPrinter ? 2 : 0, 0});
      for (size_t pipe = 0; pipe < interface.pipes.size(); ++pipe) {
        const auto& [address, packetSize, isInterrupt] = interface.pipes[pipe];
        interfaces += hex({7, 5, endpoint({static_cast<size_t>(count), pipe}), isInterrupt ? 3 : 2,
                           packetSize, packetSize >> 8, 0});
      }
      size += 9 + 7 * static_cast<int>(interface.pipes.size());
      ++count;
    }
    const auto& [vendor, product] = std::pair(description.vendor, description.product);
    device.descriptors = hex({18, 1, 0, 2, 0, 0, 0, 64, vendor, vendor >> 8, product, product >> 8, 0, 1, 0,
                              0, !description.serialNumber.empty(), 1}) +
                         hex({9, 2, size, size >> 8, count, 1, device.texts[2].empty() ? 0 : 2, 0xC0, 0}) +
                         interfaces;
    return device;
  }
};

UsbDevice::UsbDevice() : state_(std::make_shared<UsbState>()) {}
UsbDevice::~UsbDevice() {
  unplug();
}

void UsbDevice::plug(const UsbDescription& description) {
  unplug();
  state_->description = completed(description);
  state_->cable.plug(state_->device());
}
void UsbDevice::unplug() {
  state_->cable.pull();
}
void UsbDevice::send(UsbPipeName pipe, std::string transfer) {
  state_->cable.send(state_->endpoint(pipe), std::move(transfer));
}
bool UsbDevice::waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) {
  return state_->cable.waitForReader(state_->endpoint(pipe), limit);
}
std::optional<UsbData> UsbDevice::take(UsbPipeName pipe, std::chrono::milliseconds limit, size_t) {
  auto bytes = state_->cable.take(state_->endpoint(pipe), limit);
  return bytes ? std::optional(UsbData{std::move(*bytes), true, 0}) : std::nullopt;
}
void UsbDevice::hold(UsbPipeName pipe, bool isHeld) {
  state_->cable.hold(state_->endpoint(pipe), isHeld);
}

}  // namespace platform
