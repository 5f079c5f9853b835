#pragma once
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// The record of a printer.
class UsbPrinter : public UsbDevice {
public:
  UsbPrinter() { setUsbName("UsbPrinter"); }
  explicit UsbPrinter(const std::string& properties) : UsbDevice(properties) { setUsbName("UsbPrinter"); }

  /// All that are plugged in, with what Windows alone knows: ids, port and serial number. No printer notices.
  static std::vector<UsbPrinter> listPlugged();

  static DWORD makeHandle(DWORD portNumber) { return 0x2000 | (portNumber & 0x7FF); }

  /// The IEEE 1284 id with its two bytes of length; empty when the printer does not tell.
  static std::string readDeviceId(const std::string& path);
  /// The id without its length, which mostly begins with a zero byte.
  static std::string getDeviceIdText(const std::string& deviceId);
  static bool isCpdDeviceId(const std::string& deviceId);
  /// "CpdPrinter" or "BpdPrinter".
  static std::string getFamily(const std::string& deviceId);

  // Out of an instance id, "USB\VID_12AB&PID_3456\AB12", also that of a scanner; 0 when it is not there.

  static WORD parseVid(const std::string& instanceId);
  static WORD parsePid(const std::string& instanceId);
  /// Empty when Windows has made up that part.
  static std::string parseSerialNumber(const std::string& instanceId);

  /// Takes the port, and with it the handle, out of the interface's key, which it closes.
  void readPort(HKEY opened);

  /// The one that the device store has under the record's handle, whatever device that was.
  std::string getStoredSerialNumber() const;
};

}  // namespace kiv
