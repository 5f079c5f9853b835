#include "platform/devices/usb/UsbDescription.h"

#include <hidsdi.h>
#include <setupapi.h>
#include <usbprint.h>
#include <usbscan.h>

#include <algorithm>
#include <cstdio>

namespace platform {
namespace {

enum TextIndex : uint8_t { kNoText, kSerialNumber, kConfiguration };

constexpr size_t kLongestText = 126;  // a descriptor has one byte for its length

template <class... Arguments>
std::string format(const char* text, Arguments... arguments) {
  char result[256];
  snprintf(result, sizeof result, text, arguments...);
  return result;
}

char low(int value) {
  return static_cast<char>(value & 0xFF);
}
char high(int value) {
  return static_cast<char>(value >> 8 & 0xFF);
}

GUID panelGuid() {
  GUID guid;
  HidD_GetHidGuid(&guid);
  return guid;
}

struct Usual {
  GUID guid;
  const char* pipeSuffix;
  std::vector<UsbPipe> pipes;
};

const Usual& usual(UsbClass kind) {
  static const Usual kUsual[] = {
      {GUID_DEVINTERFACE_USBPRINT, "\\PIPE%02zu", {{.address = 0x01}, {.address = 0x82}}},
      {GUID_DEVINTERFACE_IMAGE, "\\%zu", {{.address = 0x02}, {.address = 0x81}}},
      {panelGuid(), "", {{.address = 0x81, .packetSize = 8, .isInterrupt = true}}},
      {GUID_DEVINTERFACE_USB_DEVICE, "", {}},
  };
  return kUsual[static_cast<size_t>(kind)];
}

// Windows 9x knows its scanners by number.
bool hasNumberedScanners() {
  OSVERSIONINFOA version{};
  version.dwOSVersionInfoSize = sizeof version;
  return GetVersionExA(&version) && version.dwPlatformId == VER_PLATFORM_WIN32_WINDOWS;
}

std::string usualPath(const UsbDescription& device, UsbClass kind, size_t number) {
  if (kind == UsbClass::kScanner && hasNumberedScanners())
    return "\\\\.\\Usbscan" + std::to_string(device.port);
  const GUID& guid = guidOf(kind);
  const BYTE* end = guid.Data4;
  return format("\\\\?\\usb#vid_%04x&pid_%04x&mi_%02zx#%s&%u#", device.vendor, device.product, number,
                device.serialNumber.c_str(), device.port) +
         format("{%08x-%04x-%04x-%02x%02x-%02x%02x%02x%02x%02x%02x}", guid.Data1, guid.Data2, guid.Data3,
                end[0], end[1], end[2], end[3], end[4], end[5], end[6], end[7]);
}

std::string textDescriptor(std::string_view text) {
  text = text.substr(0, kLongestText);
  std::string descriptor{low(2 + 2 * static_cast<int>(text.size())), 3};
  for (char c : text) descriptor += {c, '\0'};
  return descriptor;
}

std::optional<std::string> descriptor(const UsbDescription& device, const UsbInterface& interface, int type,
                                      int index) {
  char serialNumber = device.serialNumber.empty() ? kNoText : kSerialNumber;
  bool isConfigured = interface.kind == UsbClass::kScanner && !interface.text.empty();
  if (type == 1)
    return std::string{18,
                       1,
                       0,
                       2,
                       0,
                       0,
                       0,
                       64,
                       low(device.vendor),
                       high(device.vendor),
                       low(device.product),
                       high(device.product),
                       0,
                       1,
                       kNoText,
                       kNoText,
                       serialNumber,
                       1};
  if (type == 2)
    return std::string{9, 2, 9, 0, 1, 1, isConfigured ? char{kConfiguration} : char{kNoText}, low(0xC0), 0};
  if (type != 3) return std::nullopt;
  if (index == kSerialNumber && serialNumber) return textDescriptor(device.serialNumber);
  if (index == kConfiguration && isConfigured) return textDescriptor(interface.text);
  return std::nullopt;
}

std::string pipeConfiguration(const UsbInterface& interface) {
  USBSCAN_PIPE_CONFIGURATION pipes{};
  for (const UsbPipe& pipe : interface.pipes) {
    if (pipes.NumberOfPipes == MAX_NUM_PIPES) break;
    pipes.PipeInfo[pipes.NumberOfPipes++] = {pipe.packetSize, pipe.address, 0,
                                             pipe.isInterrupt ? USBSCAN_PIPE_INTERRUPT : USBSCAN_PIPE_BULK};
  }
  return {reinterpret_cast<const char*>(&pipes), sizeof pipes};
}

}  // namespace

UsbDescription completed(UsbDescription device) {
  device.interfaces.push_back({.kind = UsbClass::kWholeDevice});
  for (size_t i = 0; i < device.interfaces.size(); ++i) {
    UsbInterface& interface = device.interfaces[i];
    if (interface.path.empty()) interface.path = usualPath(device, interface.kind, i);
    if (interface.pipes.empty()) interface.pipes = usual(interface.kind).pipes;
  }
  return device;
}

const GUID& guidOf(UsbClass kind) {
  return usual(kind).guid;
}

// What has no serial number is told apart by its port.
std::string instanceId(const UsbDescription& device) {
  std::string last = device.serialNumber.empty() ? format("5&%u", device.port) : device.serialNumber;
  return format("USB\\VID_%04X&PID_%04X\\%s", device.vendor, device.product, last.c_str());
}

std::string pipeSuffix(UsbClass kind, size_t pipe) {
  return format(usual(kind).pipeSuffix, pipe);
}

std::optional<std::string> answerControl(const UsbDescription& device, const UsbInterface& interface,
                                         DWORD code, std::string_view input) {
  switch (code) {
    case IOCTL_USBPRINT_GET_1284_ID: {
      if (interface.kind != UsbClass::kPrinter) return std::nullopt;
      int size = static_cast<int>(interface.text.size()) + 2;
      return std::string{high(size), low(size)} + interface.text;
    }
    case IOCTL_GET_USB_DESCRIPTOR:
      if (input.size() < sizeof(USBSCAN_GET_DESCRIPTOR)) return std::nullopt;
      return descriptor(device, interface, input[0], input[1]);
    case IOCTL_GET_PIPE_CONFIGURATION:
      return pipeConfiguration(interface);
    default:
      return std::nullopt;
  }
}

}  // namespace platform
