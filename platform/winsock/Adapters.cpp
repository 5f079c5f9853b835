/*
 * Answers GetAdaptersInfo from the computer's network interfaces without the loopback ones. The
 * records go into the caller's array and are chained there, numbered from 1.
 */
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/include/iphlpapi.h"
#include "platform/winsock/Network.h"

using namespace platform;

namespace {

void tell(IP_ADDR_STRING& place, const std::string& address, const std::string& mask) {
  strcpy(place.IpAddress.String, address.c_str());
  strcpy(place.IpMask.String, mask.c_str());
}

IP_ADAPTER_INFO recordOf(const NetworkInterface& interface, DWORD number) {
  // Zeroed, so that Next is null and the last record ends the chain.
  IP_ADAPTER_INFO record{};
  record.Index = record.ComboIndex = number;
  strcpy(record.AdapterName, ("adapter" + std::to_string(number)).c_str());
  strcpy(record.Description, "Network adapter");
  record.AddressLength = static_cast<UINT>(interface.hardware.size());
  memcpy(record.Address, interface.hardware.data(), interface.hardware.size());
  record.Type = MIB_IF_TYPE_ETHERNET;
  tell(record.IpAddressList, textOfAddress(interface.address), textOfAddress(interface.mask));
  for (auto* none :
       {&record.GatewayList, &record.DhcpServer, &record.PrimaryWinsServer, &record.SecondaryWinsServer})
    tell(*none, "0.0.0.0", "0.0.0.0");
  return record;
}

}  // namespace

DWORD WINAPI GetAdaptersInfo(IP_ADAPTER_INFO* adapters, ULONG* size) {
  if (!size) return ERROR_INVALID_PARAMETER;
  auto interfaces = networkInterfaces();
  std::erase_if(interfaces, [](auto& one) { return one.isLoopback; });
  if (interfaces.empty()) return ERROR_NO_DATA;
  auto needed = static_cast<ULONG>(interfaces.size() * sizeof *adapters);
  // A caller may come first with null or too little room, learn the size and come again; nothing
  // is written to the array until it fits.
  if (*size < needed || !adapters) return *size = needed, ERROR_BUFFER_OVERFLOW;
  *size = needed;
  for (size_t i = 0; i < interfaces.size(); ++i) {
    adapters[i] = recordOf(interfaces[i], static_cast<DWORD>(i + 1));
    // Linked only after record i is written, and the record before it is not overwritten any more.
    if (i > 0) adapters[i - 1].Next = &adapters[i];
  }
  return NO_ERROR;
}
