#include "tools/VR__ihlp/PeerScreen.h"

#include <winspool.h>

#include <algorithm>
#include <memory>

#include "client/loader/KivClient.h"
#include "framework/base/OsVersion.h"
#include "framework/libraries/BasicDll.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tools/common/InstallToPort.h"
#include "ui/install/InstallDialogs.h"

namespace kiv {
namespace {

template <class... Parts>
void note(const Parts&... parts) {
  log(category::kInstallHelper, kLogDetail, [&] { return (StringBuilder("CBp2p()") << ... << parts); });
}

/// Empty for what is not a shared printer's name. Without a computer the question would go to this one, and the name
/// could become a port that is a file; a line break would add entries of its own to the installer's file.
std::string getComputerOf(const std::string& name) {
  size_t end = name.starts_with("\\\\") ? name.find('\\', 2) : name.npos;
  bool isPlain = std::ranges::none_of(name, [](unsigned char c) { return c < ' '; });
  return end != name.npos && isPlain ? name.substr(2, end - 2) : "";
}

/// Answers a code. A printer that lacks one of the numbers has 0 there.
int readModelId(KivClient& client, DWORD printer, DWORD& model) {
  auto read = [&](const char* what, const char* key) {
    LONG value = 0;
    int code = client.getLongPrinter(printer, key, &value);
    if (code != ERROR_SUCCESS) note(" KivGetLongPrinter(", what, ") error=", code);
    model = model << 16 | (code == ERROR_SUCCESS ? static_cast<DWORD>(value) : 0);
    return code == ERROR_NOT_FOUND ? 0 : code;
  };
  model = 0;
  int vendor = read("vid", property::kVid), product = read("pid", property::kPid);
  return vendor ? vendor : product;
}

/// What the monitor says does not matter: most often, that the port is there from an earlier installation.
void addLocalPort(const std::string& name) {
  char monitor[] = ",XcvMonitor Local Port";
  PRINTER_DEFAULTSA defaults{nullptr, nullptr, SERVER_ACCESS_ADMINISTER};
  HANDLE opened;
  if (!OpenPrinterA(monitor, &opened, &defaults)) return note("OpenPrinter() error=", GetLastError());
  std::unique_ptr<void, decltype(&ClosePrinter)> owner(opened, ClosePrinter);
  int failure = guard([&] {
    BasicDll<> spooler("winspool.drv");  // older systems have it without this function
    std::u16string port = toWideString(name);
    DWORD needed = 0, status = 0;
    return !spooler.getFunction<decltype(XcvDataW)>("XcvDataW")(
        opened, u"AddPort", reinterpret_cast<BYTE*>(port.data()),
        static_cast<DWORD>((port.size() + 1) * sizeof(WCHAR)), nullptr, 0, &needed, &status);
  });
  if (failure) note(" xcvDataCall() could not add port to local machine");
}

}  // namespace

int chooseSharedPrinter(const std::string& name, const std::string& installersFile) {
  DWORD model = Localize::getInstance().getDefaultModelId();
  std::string computer = getComputerOf(name);
  if (computer.empty()) return dialog::kNoSuchComputer;
  KivClient client(HMODULE{}, computer, false);
  DWORD printer = 0;
  int code = client.enumSpecificPrinter(name.c_str(), &printer);
  note(" KivEnumSpecificPrinter() portName=", name, " error=", code);
  if (code == ERROR_NO_NETWORK) return dialog::kNoNetwork;
  // Only the other computer knows that there is no such printer. While it is silent, the name may well be right.
  if (code == ERROR_UNKNOWN_PORT) return dialog::kNoSuchPrinter;
  DWORD found = 0;
  if (code != ERROR_SUCCESS || readModelId(client, printer, found) != ERROR_SUCCESS)
    return dialog::kNoSuchComputer;
  if (found != model) {
    note(" found a mis-match between the enumerated printer and the one being installed ");
    return dialog::kOtherModel;
  }
  recordInstallToPort(name);
  if (!installersFile.empty() &&
      !WritePrivateProfileStringA("PORTS", "1", name.c_str(), installersFile.c_str()))
    note(" WritePrivateProfileString() error=", GetLastError());
  if (int version = OsVersion::getInstance().getVersion();
      version >= 5 && version <= 7)  // 2000, XP, Server 2003
    addLocalPort(name);
  return dialog::kAccepted;
}

}  // namespace kiv
