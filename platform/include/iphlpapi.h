#pragma once
// The computer's network adapters, from "iphlpapi.dll".

#include "winbase.h"

struct IP_ADDRESS_STRING {
  char String[16];
};
struct IP_ADDR_STRING {
  IP_ADDR_STRING* Next;
  IP_ADDRESS_STRING IpAddress;
  IP_ADDRESS_STRING IpMask;
  DWORD Context;
};

constexpr UINT MIB_IF_TYPE_ETHERNET = 6;

struct IP_ADAPTER_INFO {
  IP_ADAPTER_INFO* Next;
  DWORD ComboIndex;
  char AdapterName[260];
  char Description[132];
  UINT AddressLength;
  BYTE Address[8];
  DWORD Index;
  UINT Type;
  UINT DhcpEnabled;
  IP_ADDR_STRING* CurrentIpAddress;
  IP_ADDR_STRING IpAddressList;
  IP_ADDR_STRING GatewayList;
  IP_ADDR_STRING DhcpServer;
  BOOL HaveWins;
  IP_ADDR_STRING PrimaryWinsServer;
  IP_ADDR_STRING SecondaryWinsServer;
  int64_t LeaseObtained;
  int64_t LeaseExpires;
};
static_assert(sizeof(IP_ADAPTER_INFO) == 704);

/// Returns a code: 111 and the size needed when the buffer is too short, 232 when there is no adapter.
PLATFORM_API DWORD WINAPI GetAdaptersInfo(IP_ADAPTER_INFO* adapters, ULONG* size);
