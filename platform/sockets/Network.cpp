/*
 * Answers whether a network name such as \\office belongs to a known computer, and returns it in
 * the caller's buffer.
 */
#include <cstring>
#include <string_view>

#include "platform/base/Root.h"
#include "platform/include/winnetwk.h"
#include "platform/sockets/Hosts.h"

using namespace platform;

DWORD WINAPI WNetGetResourceInformationA(LPNETRESOURCEA resource, LPVOID buffer, LPDWORD size,
                                         LPSTR* system) {
  std::string_view name = resource && resource->lpRemoteName ? resource->lpRemoteName : "";
  if (!size || !system) return ERROR_INVALID_PARAMETER;
  if (computerSetting("network", "") == "none") return ERROR_NO_NETWORK;
  // For "\\office\share" the next backslash is at 8, so 6 characters from 2 on are looked up:
  // "office". Without one, the rest is taken.
  if (!name.starts_with("\\\\") || findHost(name.substr(2, name.find('\\', 2) - 2)).empty())
    return ERROR_BAD_NET_NAME;
  // The name lies right behind the structure that points to it. The needed size is told even when
  // the room is too small.
  auto needed = static_cast<DWORD>(sizeof(NETRESOURCEA) + name.size() + 1), room = *size;
  *size = needed;
  if (!buffer || room < needed) return ERROR_MORE_DATA;
  auto* found = static_cast<NETRESOURCEA*>(buffer);
  auto* text = reinterpret_cast<char*>(found + 1);
  std::memcpy(text, name.data(), name.size() + 1);
  *found = {RESOURCE_GLOBALNET, RESOURCETYPE_ANY, 0, 0, nullptr, text, nullptr, nullptr};
  *system = nullptr;
  return ERROR_SUCCESS;
}
