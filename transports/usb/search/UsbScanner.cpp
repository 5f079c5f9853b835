#include "transports/usb/search/UsbScanner.h"

#include <usbscan.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "framework/base/StringBuilder.h"
#include "transports/usb/search/UsbInterfaceFile.h"

namespace kiv {
namespace {

enum DescriptorType : UCHAR { kDeviceDescriptor = 1, kConfigurationDescriptor, kStringDescriptor };
constexpr USHORT kEnglish = 0x0409;

/// A descriptor's bytes, from the scanner: those that it did not send are 0.
template <size_t kSize>
struct Descriptor {
  std::array<BYTE, kSize> bytes{};

  Descriptor(const UsbInterfaceFile& scanner, USBSCAN_GET_DESCRIPTOR which) {
    if (scanner.ask(IOCTL_GET_USB_DESCRIPTOR, which, bytes) == 0) bytes = {};
  }
  WORD word(size_t at) const { return static_cast<WORD>(bytes[at] | bytes[at + 1] << 8); }
};

using DeviceDescriptor = Descriptor<18>;
DeviceDescriptor readDevice(const UsbInterfaceFile& scanner) {
  return {scanner, {kDeviceDescriptor, 0, 0}};
}

std::string readStringDescriptor(const UsbInterfaceFile& scanner, BYTE index) {
  if (index == 0) return "";  // the scanner has no such text
  Descriptor<259> descriptor(scanner, {kStringDescriptor, index, kEnglish});
  char16_t text[127] = {};
  size_t length = std::max<size_t>(descriptor.bytes[0], 2) - 2;
  std::memcpy(text, &descriptor.bytes[2], length);
  return toNarrowString(text, length / 2);
}

UsbEndpoint::Type typeOf(const USBSCAN_PIPE_INFORMATION& pipe) {
  bool isIn = pipe.EndpointAddress & 0x80;
  switch (pipe.PipeType) {
    case USBSCAN_PIPE_CONTROL:
      return UsbEndpoint::kControl;
    case USBSCAN_PIPE_ISOCHRONOUS:
      return isIn ? UsbEndpoint::kIsochronousIn : UsbEndpoint::kIsochronousOut;
    case USBSCAN_PIPE_BULK:
      return isIn ? UsbEndpoint::kBulkIn : UsbEndpoint::kBulkOut;
    case USBSCAN_PIPE_INTERRUPT:
      return UsbEndpoint::kInterrupt;
  }
  return UsbEndpoint::kBulkIn;
}

using SetSize = void (UsbDevice::*)(DWORD);

void takeOverSizes(UsbDevice& scanner, std::initializer_list<SetSize> setters) {
  size_t pipe = 0;
  for (SetSize set : setters) {
    std::string suffix = "\\" + std::to_string(pipe++);
    for (const UsbEndpoint& endpoint : scanner.endpoints())
      if (endpoint.devicePathSuffix == suffix) (scanner.*set)(endpoint.maxPacketSize);
  }
}

}  // namespace

DWORD UsbScanner::readVendorId(const std::string& path) {
  return readDevice(UsbInterfaceFile(path)).word(8);
}

DWORD UsbScanner::readProductId(const std::string& path) {
  return readDevice(UsbInterfaceFile(path)).word(10);
}

std::string UsbScanner::getSerialNumber(const std::string& path) {
  UsbInterfaceFile scanner(path);
  return readStringDescriptor(scanner, readDevice(scanner).bytes[16]);
}

std::string UsbScanner::getConfigurationText(const std::string& path) {
  UsbInterfaceFile scanner(path);
  return readStringDescriptor(scanner, Descriptor<9>(scanner, {kConfigurationDescriptor, 0, 0}).bytes[6]);
}

void UsbScanner::readPipes(const std::string& path) {
  USBSCAN_PIPE_CONFIGURATION pipes{};
  if (UsbInterfaceFile(path).ask(IOCTL_GET_PIPE_CONFIGURATION, pipes) == 0) return;
  for (DWORD i = 0; i < std::min<DWORD>(pipes.NumberOfPipes, MAX_NUM_PIPES); ++i)
    addEndpoint({typeOf(pipes.PipeInfo[i]), pipes.PipeInfo[i].MaximumPacketSize, "\\" + std::to_string(i),
                 pipes.PipeInfo[i].EndpointAddress});
}

void UsbBpdScanner::assignEndpoints(const std::string& path) {
  readPipes(path);
  takeOverSizes(
      *this, {&UsbDevice::setWritePacketSize, &UsbDevice::setReadPacketSize, &UsbDevice::setReadPacketSize2});
}

void UsbCpdScanner::assignEndpoints(const std::string& path) {
  readPipes(path);
  takeOverSizes(*this, {&UsbDevice::setWritePacketSize, &UsbDevice::setReadPacketSize});
}

}  // namespace kiv
