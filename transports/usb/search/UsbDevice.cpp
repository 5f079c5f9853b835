#include "transports/usb/search/UsbDevice.h"

#include <algorithm>

#include "framework/settings/Setting.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

void read(const std::string& properties, const char* descriptor, DWORD& value) {
  getLongProperty(properties, descriptor, value);
}
void read(const std::string& properties, const char* descriptor, std::string& value) {
  getStringProperty(properties, descriptor, value);
}
void write(std::string& properties, const char* descriptor, DWORD value) {
  setLongProperty(properties, descriptor, value);
}
void write(std::string& properties, const char* descriptor, const std::string& value) {
  setStringProperty(properties, descriptor, value);
}

/// Every account can write the setting. With a byte in each packet a photo would take hours.
DWORD readWriteSize() {
  constexpr DWORD kUsual = 4096, kLeast = 64;
  return std::max(readSetting("Usb1WriteSize", kUsual, kUsbSettings), kLeast);
}

}  // namespace

UsbDevice::UsbDevice()
    : readPacketSize_(usablePacketSize(readSetting("Usb1ReadSize", 0, kUsbSettings))),
      readPacketSize2_(readPacketSize_),
      writePacketSize_(readWriteSize()) {}

UsbDevice::UsbDevice(const std::string& properties) : UsbDevice() {
  forEachProperty(*this, [&](const char* descriptor, auto& field) { read(properties, descriptor, field); });
  for (DWORD* size : {&readPacketSize_, &readPacketSize2_, &writePacketSize_})
    *size = usablePacketSize(*size);
  for (size_t place = 0; place < UsbEndpoint::kPlaces; ++place)
    if (UsbEndpoint::isListed(place, properties)) addEndpoint(UsbEndpoint(place, properties));
}

template <class Device, class Visit>
void UsbDevice::forEachProperty(Device& device, Visit visit) {
  visit(property::kUsbName, device.usbName_);
  visit(property::kPortname, device.portname_);
  visit(property::kPortNumber, device.portNumber_);
  visit(property::kDevice, device.device_);
  visit(property::kHandle, device.handle_);
  visit(property::kVid, device.vid_);
  visit(property::kPid, device.pid_);
  visit(property::kSerialNumber, device.serialNumber_);
  visit(property::kDevicePath, device.devicePath_);
  visit(property::kReadPacketSize, device.readPacketSize_);
  visit(property::kReadPacketSize2, device.readPacketSize2_);
  visit(property::kWritePacketSize, device.writePacketSize_);
}

std::string UsbDevice::getProperties() const {
  std::string properties;
  setStringProperty(properties, property::kTransport, "USB1");
  forEachProperty(*this, [&](const char* descriptor, const auto& field) {
    if (descriptor != property::kReadPacketSize2 || device_ == "BpdScanner")
      write(properties, descriptor, field);
  });
  for (size_t place = 0; place < endpoints_.size(); ++place)
    properties += endpoints_[place].getProperties(place);
  return properties;
}

void UsbDevice::setPortnameFromNumber(DWORD number) {
  if (number > 127) return;
  std::string digits = std::to_string(number);
  portname_ = "USB" + std::string(3 - digits.size(), '0') + digits;
}

void UsbDevice::addEndpoint(const UsbEndpoint& endpoint) {
  if (std::find(endpoints_.begin(), endpoints_.end(), endpoint) == endpoints_.end())
    endpoints_.push_back(endpoint);
}

bool UsbDevice::isSameDevice(const UsbDevice& other) const {
  return vid_ == other.vid_ && pid_ == other.pid_ && serialNumber_ == other.serialNumber_ &&
         handle_ == other.handle_;
}

}  // namespace kiv
