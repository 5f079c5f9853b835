#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// Where the settings of a device say this address (192.0.2.1), it is to ask a DHCP server for one. Nobody
/// may be called there: it can be another machine's.
constexpr DWORD kDhcpAddress = 0xC0000201;

/// 255.255.255.255 for a text that is no dotted address; names are not looked up.
DWORD parseIpAddress(const std::string& text);
std::string formatIpAddress(DWORD address);
/// The mask of its class A, B or C network; 0 for other addresses.
DWORD classfulNetmask(DWORD address);

}  // namespace kiv
