#include "client/loader/RemoteHost.h"

#include <winnetwk.h>

#include "framework/base/Lowercase.h"

namespace kiv {
namespace {

std::string getComputerName() {
  char name[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof name;
  return GetComputerNameA(name, &size) ? name : "";
}

int askNetwork(std::string host) {
  HMODULE library = LoadLibraryA("mpr.dll");
  if (!library) return static_cast<int>(GetLastError());
  int code;
  if (auto ask = reinterpret_cast<decltype(&WNetGetResourceInformationA)>(
          GetProcAddress(library, "WNetGetResourceInformationA"))) {
    NETRESOURCEA computer{};
    computer.dwScope = RESOURCE_GLOBALNET;
    computer.dwType = RESOURCETYPE_ANY;
    computer.lpRemoteName = host.data();
    char found[MAX_PATH + 1];
    DWORD size = sizeof found;
    LPSTR rest;
    code = static_cast<int>(ask(&computer, found, &size, &rest));
  } else {
    code = static_cast<int>(GetLastError());
  }
  FreeLibrary(library);
  return code;
}

}  // namespace

int checkRemoteHost(const std::string& host) {
  if (host.empty()) return ERROR_SUCCESS;
  std::string network = host.substr(0, 2).find('\\') == host.npos ? "\\\\" + host : host;
  std::string own = getComputerName();
  bool isOwn = !own.empty() && toLower(network) == "\\\\" + toLower(own);
  return isOwn ? ERROR_SUCCESS : askNetwork(network);
}

}  // namespace kiv
