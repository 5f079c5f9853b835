#pragma once
#include <string>
#include <vector>

#include "platform/devices/functions/Printer.h"
#include "platform/devices/usb/UsbDescription.h"

namespace platform {

/// What the command line says about the device.
struct Options : Identity {
  uint16_t vendor = 0x12AB;
  uint16_t product = 0x0042;
  DWORD port = 1;
  std::string path = {};  // behind prn, scan and hid; the port's number when empty
  std::string id = {};    // IEEE 1284; the family's usual one when empty
  std::string folder = "C:\\allinone";
  std::string glass = {};  // a file; empty for the device's own picture
  bool recordsBytes = true;

  /// Throws std::invalid_argument, with a sentence for whoever has typed them.
  static Options parse(const std::vector<std::string>& words);
  /// A paragraph for --help.
  static std::string help();

  UsbDescription description() const;
};

}  // namespace platform
