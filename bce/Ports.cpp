#include "bce/Ports.h"

#include <algorithm>
#include <cstring>

#include "bce/Frame.h"
#include "framework/base/Lowercase.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv::bce {
namespace {

constexpr struct {
  const char* transport;
  DWORD portType;
} kTransports[] = {{"zez1", kNetworkPort},
                   {"vud3", kNetworkPort},
                   {"usb1", kUsbPort},
                   {"par1", kParallelPort},
                   {"ipv4", kIpv4Port}};

constexpr Device kRange = 0x7800;
constexpr struct {
  DWORD portType;
  Device range;
} kRanges[] = {{kNetworkPort, 0x4000}, {kNetworkPort, 0x4800},  {kNetworkPort, 0x1000},
               {kNetworkPort, 0x6000}, {kParallelPort, 0x1000}, {kParallelPort, 0x6000},
               {kIpv4Port, 0x6000}};

bool isWanted(DWORD portType, DWORD wanted, const char* name) {
  constexpr DWORD kEvenUnknown = 0x10;  // kAnyPort has it
  if (wanted & kEvenUnknown) return true;
  switch (portType) {
    case kUsbPort:
      return wanted == kUsbPort || wanted == kParallelPort;
    case kParallelPort:
      return strstr(name, "LPT");
    case kNetworkPort:
    case kIpv4Port:
      return wanted == portType;
    default:
      return false;
  }
}

/// Answers a Win32 code.
int fill(PortRecord& record, KivClient& client, Device device, DWORD portType) {
  record.device = device;
  record.portType = portType;
  record.isNetwork = portType == kNetworkPort;
  LONG length = sizeof record.macAddress;
  if (record.isNetwork)
    if (int code =
            client.getByteArrayPrinter(device, property::kMacAddress, record.macAddress, length, &length))
      return code;
  if (int code = client.getStringPrinter(device, property::kPortname, record.name, LONG{sizeof record.name},
                                         &length))
    return code;
  char kind[11] = "";
  client.getStringPrinter(device, property::kDevice, kind, LONG{sizeof kind}, &length);
  record.kind = toLower(kind) == "cpdprinter" ? 8 : 3;
  return ERROR_SUCCESS;
}

}  // namespace

DWORD getPortType(KivClient& client, Device device) {
  char transport[256] = "";
  LONG length = 0;
  if (client.getStringPrinter(device, property::kTransport, transport, LONG{sizeof transport}, &length))
    return kUsbPort;
  for (const auto& known : kTransports)
    if (toLower(transport) == known.transport) return known.portType;
  return 0;
}

bool fitsPort(Device device, DWORD portType) {
  if (portType == 0 || portType == kUsbPort || portType == kAnyPort) return true;
  return std::any_of(std::begin(kRanges), std::end(kRanges), [&](const auto& known) {
    return known.portType == portType && known.range == (device & kRange);
  });
}

DWORD enumSpecificPort(Reserved, DWORD wanted, const char* name, PortCallback* callback) {
  TraceScope trace(category::kLegacyClient,
                   [=] { return StringBuilder("BceEnumSpecificPort() port=") << name; });
  PortRecord record{};
  bool isFound = false;
  LONG answer = withSession(trace, [&](Session& session) {
    DWORD handle = 0;
    if (int code = session.client.enumSpecificPrinter(name, &handle)) {
      trace.setResult("0" + std::to_string(code));
      return 0;
    }
    auto device = static_cast<Device>(handle);
    DWORD portType = getPortType(session.client, device);
    trace.setResult("realNetType=" + std::to_string(portType));
    if (!isWanted(portType, wanted, name)) return 0;
    if (int code = fill(record, session.client, device, portType)) {
      trace.log([=] { return StringBuilder(" getByteArrayPrinter, errorCode=") << code; });
      finish(trace, kOkay);
      return 0;
    }
    isFound = true;
    return static_cast<int>(portType);
  });
  // The session is not held here: the program may well unregister.
  if (isFound) callback(&record);
  return answer;
}

DWORD enumByUNC(Reserved reserved, DWORD wanted, const char* name, PortCallback* callback) {
  TraceScope trace(category::kLegacyClient, [=] { return StringBuilder("BceEnumByUnc()  name=") << name; });
  return trace.result(enumSpecificPort(reserved, wanted, name, callback));
}

}  // namespace kiv::bce
