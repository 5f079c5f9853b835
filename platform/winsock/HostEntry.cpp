/*
 * Looks up host names and addresses and gives them out as a HOSTENT. The entry points into storage
 * of the calling thread, so it holds until that thread's next successful lookup.
 */
#include "platform/winsock/HostEntry.h"

#include <cstring>

#include "platform/base/LastError.h"
#include "platform/text/ComputerName.h"
#include "platform/winsock/HostNames.h"

namespace platform {
namespace {

/// What a thread was told last.
class Answer {
public:
  HOSTENT* give(std::string name, const std::vector<uint32_t>& addresses) {
    if (addresses.empty()) return fail<HOSTENT*>(WSAHOST_NOT_FOUND);
    name_ = std::move(name);
    bytes_.clear();
    list_.clear();
    for (uint32_t address : addresses)
      for (int shift = 24; shift >= 0; shift -= 8) bytes_ += static_cast<char>(address >> shift);
    // Pointers are taken only when bytes_ is complete, because growing could move it. Address
    // 0xC0A8010A lies there as C0 A8 01 0A, and a second one starts at offset 4.
    for (size_t i = 0; i < addresses.size(); ++i) list_.push_back(bytes_.data() + 4 * i);
    list_.push_back(nullptr);
    entry_ = {name_.data(), &noAlias_, AF_INET, 4, list_.data()};
    return &entry_;
  }

private:
  HOSTENT entry_{};
  std::string name_, bytes_;
  std::vector<char*> list_;
  char* noAlias_ = nullptr;
};

thread_local Answer answer;

}  // namespace

int ownHostName(char* buffer, int size) {
  std::string name = computerName();
  // The terminator needs room too: a name of 8 characters takes a size of 9.
  if (!buffer || size <= static_cast<int>(name.size())) return fail(WSAEFAULT, SOCKET_ERROR);
  memcpy(buffer, name.c_str(), name.size() + 1);
  return 0;
}

HOSTENT* findHostEntry(const char* name) {
  std::string host = name && *name ? name : computerName();
  return answer.give(host, addressesOfHost(host));
}

HOSTENT* findHostEntryByAddress(const char* bytes, int size, int family) {
  if (!bytes || size != 4 || family != AF_INET) return fail<HOSTENT*>(WSAEINVAL);
  uint32_t address = 0;
  // Without the cast, a byte from 0x80 up could be negative and would set all the higher bits.
  for (int i = 0; i < 4; ++i) address = address << 8 | static_cast<uint8_t>(bytes[i]);
  std::string host = hostAt(address);
  return answer.give(host, host.empty() ? std::vector<uint32_t>() : std::vector{address});
}

}  // namespace platform
