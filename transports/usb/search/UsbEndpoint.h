#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// The size that counts for a given one: no device has packets of more than 1 MB, and nobody gets the memory for them.
constexpr DWORD usablePacketSize(DWORD size) {
  constexpr DWORD kMost = 1 << 20, kUsual = 4096;
  return size > kMost ? kUsual : size;
}

/// One pipe of a USB interface. In a property text it stands under its place among the interface's pipes,
/// without its address:
///
///   <Endpoint1DevicePathSuffix>\0</...><Endpoint1MaxPacketSize>64</...><Endpoint1Type>BULK_OUT</...>
struct UsbEndpoint {
  enum Type { kBulkIn, kBulkOut, kControl, kInterrupt, kIsochronousIn, kIsochronousOut };
  /// More places than these have no names.
  static constexpr size_t kPlaces = 3;

  UsbEndpoint() = default;
  UsbEndpoint(Type type, DWORD maxPacketSize, std::string devicePathSuffix, DWORD address)
      : type(type),
        maxPacketSize(maxPacketSize),
        devicePathSuffix(std::move(devicePathSuffix)),
        address(address) {}
  /// The one at that place, from 0, of a device's property text; what is missing there has its default.
  UsbEndpoint(size_t place, const std::string& properties);

  /// Empty when there is no such place.
  std::string getProperties(size_t place) const;
  static bool isListed(size_t place, const std::string& properties);

  /// Empty for what is none of the types.
  std::string getTypeName() const;
  /// A name that does not exist changes nothing.
  void setTypeFromName(const std::string& name);

  /// The same pipe, whatever its packet size.
  bool operator==(const UsbEndpoint& other) const { return address == other.address && type == other.type; }

  Type type = kControl;
  DWORD maxPacketSize = 32;
  /// Opens the pipe, behind the interface's path.
  std::string devicePathSuffix;
  /// Bit 7: from the device to the host.
  DWORD address = 0;
};

}  // namespace kiv
