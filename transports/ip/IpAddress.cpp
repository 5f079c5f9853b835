#include "transports/ip/IpAddress.h"

#include "transports/ip/IpLibrary.h"

namespace kiv {

DWORD parseIpAddress(const std::string& text) {
  IpLibrary& library = IpLibrary::getInstance();
  return library.ntohl(library.inet_addr(text.c_str()));
}

std::string formatIpAddress(DWORD address) {
  std::string text;
  for (int shift = 24; shift >= 0; shift -= 8)
    text += std::to_string(address >> shift & 0xFF) + (shift ? "." : "");
  return text;
}

DWORD classfulNetmask(DWORD address) {
  if (address >> 31 == 0b0) return 0xFF000000;
  if (address >> 30 == 0b10) return 0xFFFF0000;
  if (address >> 29 == 0b110) return 0xFFFFFF00;
  return 0;
}

}  // namespace kiv
