#pragma once
// What a device on the emulated USB tells about itself.

#include <windows.h>

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class UsbClass { kPrinter, kScanner, kPanel, kWholeDevice };

struct UsbPipe {
  uint8_t address;  // bit 7: from the device to the host
  uint16_t packetSize = 64;
  bool isInterrupt = false;  // else bulk

  bool isIn() const { return address & 0x80; }
};

struct UsbInterface {
  UsbClass kind;
  /// By which programs open it, "\\?\prn1"; a usual one when empty. Unless a pipe is named behind it, a read
  /// goes to the last pipe that leads in, a write to the first that leads out.
  std::string path = {};
  /// A printer's IEEE 1284 id without its length, a scanner's configuration text.
  std::string text = {};
  /// When empty, the usual ones: printer and scanner have one out and one in; a panel has one in, whose
  /// packet size is the length of its reports.
  std::vector<UsbPipe> pipes = {};
  /// For devices that behave oddly: answers control requests in place of the usual answers, or refuses them
  /// with nothing; answerControl has the usual ones. Called on the USB thread: it must not use the device.
  std::function<std::optional<std::string>(DWORD code, std::string_view input)> control = {};
};

struct UsbDescription {
  uint16_t vendor;
  uint16_t product;
  std::string serialNumber;  // may be empty
  DWORD port;                // "Port Number" of its printers; 0: none
  std::vector<UsbInterface> interfaces;
};

/// Fills in what is usual, and adds the device as a whole behind the other interfaces.
UsbDescription completed(UsbDescription device);

const GUID& guidOf(UsbClass kind);
/// "USB\VID_12AB&PID_3456\AB12"
std::string instanceId(const UsbDescription& device);
/// What stands behind the interface's path when a program opens that pipe only: "\PIPE00", "\0".
std::string pipeSuffix(UsbClass kind, size_t pipe);

/// IEEE 1284 id, descriptors and pipes, as usbprint.h and usbscan.h have them. Nothing: no such request.
std::optional<std::string> answerControl(const UsbDescription& device, const UsbInterface& interface,
                                         DWORD code, std::string_view input);

}  // namespace platform
