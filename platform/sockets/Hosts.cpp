/*
 * Finds the folder that stands for a computer's name.
 */
#include "platform/sockets/Hosts.h"

#include <filesystem>

#include "platform/base/Root.h"
#include "platform/include/winbase.h"
#include "platform/text/CodePage.h"

namespace platform {

// Compares the entries instead of opening the name as a path, so ".." finds nothing. For a link
// that leads nowhere canonical() fails and gives an empty path.
std::string findHost(std::string_view name) {
  std::error_code error;
  std::filesystem::directory_iterator host(root() + "/hosts", error), end;
  for (; !error && host != end; host.increment(error))
    if (foldCase(fromUtf8(host->path().filename().string())) == foldCase(name))
      return std::filesystem::canonical(host->path(), error);
  return "";
}

std::string findComputer(std::string_view name) {
  if (name.starts_with("\\\\")) name.remove_prefix(2);
  char own[MAX_COMPUTERNAME_LENGTH + 1] = "";
  DWORD size = sizeof own;
  // Should this fail, own stays empty and matches no other name.
  GetComputerNameA(own, &size);
  return name.empty() || foldCase(name) == foldCase(own) ? root() : findHost(name);
}

}  // namespace platform
