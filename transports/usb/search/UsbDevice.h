#pragma once
#include <string>
#include <vector>

#include "transports/usb/search/UsbEndpoint.h"

namespace kiv {

/// Where the transport has its own settings, below the product's key.
inline constexpr char kUsbSettings[] = "Usb1\\Settings\\";

/// What the transport knows of one USB interface: of a printer, a scanner or a panel of buttons. One physical
/// device has a record for each of them, with the same ids and serial number, and a handle of its own.
///
/// A plain value, used by one thread at a time. Records travel as property texts, to the system library and
/// back, and whoever gets such a text makes a record of it.
class UsbDevice {
public:
  /// Of no device. The packet sizes are the settings "Usb1ReadSize" and "Usb1WriteSize" of this moment.
  UsbDevice();
  /// What the text does not have, or has as another type, stays as in a new record.
  explicit UsbDevice(const std::string& properties);
  UsbDevice(const UsbDevice&) = default;
  UsbDevice& operator=(const UsbDevice&) = default;
  virtual ~UsbDevice() = default;

  /// All but the 1284 device id, the pipes' addresses and pipes after the third.
  virtual std::string getProperties() const;

  DWORD getVid() const { return vid_; }
  void setVid(DWORD vid) { vid_ = vid; }
  DWORD getPid() const { return pid_; }
  void setPid(DWORD pid) { pid_ = pid; }
  std::string getSerialNumber() const { return serialNumber_; }
  void setSerialNumber(const std::string& number) { serialNumber_ = number; }
  /// By which the system library knows the device. 0: it cannot be used yet.
  DWORD getHandle() const { return handle_; }
  void setHandle(DWORD handle) { handle_ = handle; }
  /// Opens the interface. Windows makes a new one when the device moves to another port.
  std::string getDevicePath() const { return devicePath_; }
  void setDevicePath(const std::string& path) { devicePath_ = path; }
  /// Of a printer: its IEEE 1284 id behind two bytes of length, as the printer's driver answers it.
  std::string getDeviceId() const { return deviceId_; }
  void setDeviceId(const std::string& id) { deviceId_ = id; }
  /// The family: "BpdPrinter", "CpdPrinter", "BpdScanner", "CpdScanner" or "CpdHid".
  std::string getDevice() const { return device_; }
  void setDevice(const std::string& family) { device_ = family; }

  // Of the device's printer, also in the records of its scanner and its buttons.

  std::string getPortname() const { return portname_; }
  void setPortname(const std::string& name) { portname_ = name; }
  /// "USB007"; from 128 on there are no names, and nothing changes.
  void setPortnameFromNumber(DWORD number);
  DWORD getPortNumber() const { return portNumber_; }
  void setPortNumber(DWORD number) { portNumber_ = number; }

  DWORD getReadPacketSize() const { return readPacketSize_; }
  void setReadPacketSize(DWORD size) { readPacketSize_ = usablePacketSize(size); }
  /// Of the second pipe that Bpd scanners send on.
  DWORD getReadPacketSize2() const { return readPacketSize2_; }
  void setReadPacketSize2(DWORD size) { readPacketSize2_ = usablePacketSize(size); }
  DWORD getWritePacketSize() const { return writePacketSize_; }
  void setWritePacketSize(DWORD size) { writePacketSize_ = usablePacketSize(size); }

  /// The name of the record's class.
  std::string getUsbName() const { return usbName_; }
  void setUsbName(const std::string& name) { usbName_ = name; }

  const std::vector<UsbEndpoint>& endpoints() const { return endpoints_; }
  /// Does nothing when the record has that pipe.
  void addEndpoint(const UsbEndpoint& endpoint);
  void clearEndpoints() { endpoints_.clear(); }

  /// The same ids, serial number and handle, wherever it is plugged in now.
  bool isSameDevice(const UsbDevice& other) const;

private:
  /// Visits each property that a text has, with its descriptor.
  template <class Device, class Visit>
  static void forEachProperty(Device& device, Visit visit);

  std::string usbName_ = "UsbDevice";
  DWORD vid_ = 0;
  DWORD pid_ = 0;
  std::string serialNumber_;
  DWORD handle_ = 0;
  std::string devicePath_;
  std::string deviceId_;
  std::string device_;
  std::string portname_ = "USB000";
  DWORD portNumber_ = 0;
  DWORD readPacketSize_;
  DWORD readPacketSize2_;
  DWORD writePacketSize_;
  std::vector<UsbEndpoint> endpoints_;
};

/// Stands for a device that is not there: its handle, port and packet sizes are 0 and its texts empty.
class UsbNullDevice : public UsbDevice {
public:
  UsbNullDevice() {
    setUsbName("UsbNullDevice");
    setPortname("");
    setReadPacketSize(0);
    setWritePacketSize(0);
  }
  std::string getProperties() const override { return ""; }
};

}  // namespace kiv
