#pragma once
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// The record of a scanner, as it is found. Which family it is of shows at the device's printer.
class UsbScanner : public UsbDevice {
public:
  UsbScanner() {
    setUsbName("UsbScanner");
    setDevice("BpdScanner");
  }

  /// The handle that belongs to the port of the device's printer.
  static DWORD makeHandle(DWORD portNumber) { return 0x2000 | ((portNumber + 400) & 0x7FF); }

  // What the scanner at a path tells: 0 or an empty text when it does not.

  static DWORD readVendorId(const std::string& path);
  static DWORD readProductId(const std::string& path);
  using UsbDevice::getSerialNumber;
  static std::string getSerialNumber(const std::string& path);
  /// Where a Cpd scanner names the pipes that it scans through.
  static std::string getConfigurationText(const std::string& path);

  /// Adds the pipes of the scanner at that path.
  void readPipes(const std::string& path);
};

/// Sends its data on one pipe and what it says itself on another.
class UsbBpdScanner : public UsbScanner {
public:
  /// Reads the pipes and takes over their packet sizes.
  void assignEndpoints(const std::string& path);
};

class UsbCpdScanner : public UsbScanner {
public:
  UsbCpdScanner() { setDevice("CpdScanner"); }
  /// Reads the pipes and takes over their packet sizes.
  void assignEndpoints(const std::string& path);
};

}  // namespace kiv
