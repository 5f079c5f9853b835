#include "platform/sockets/Hosts.h"

#include <filesystem>

#include "platform/laws/Root.h"
#include "platform/text/CodePage.h"

namespace platform {

std::string findHost(std::string_view name) {
  std::error_code error;
  std::filesystem::directory_iterator host(root() + "/hosts", error), end;
  for (; !error && host != end; host.increment(error))
    if (foldCase(fromUtf8(host->path().filename().string())) == foldCase(name))
      return std::filesystem::canonical(host->path(), error);
  return "";
}

}  // namespace platform
