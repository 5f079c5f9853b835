// VR__ihlp, the helper that an installation runs for the network part of setting a printer up.
//
//   /name [/port PORT]     the name and the PIN by which network printers know this computer
//   /install [/n FILE]     finds a printer on the network, or one that another computer shares; FILE gets its port
//   /sharing               opens this computer to those that want to use its printer (from Windows XP on)
//
// The switches are looked for anywhere in the line, in this order, and the first one counts; the exit code is 0.
// Without any, it is the number of network printers that have no port yet.

#include <algorithm>

#include "client/loader/KivClient.h"
#include "framework/base/OsVersion.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/settings/LocalizedSettings.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "tools/VR__ihlp/Collected.h"
#include "tools/VR__ihlp/InstallGui.h"

using namespace kiv;

namespace {

int collectPrinterHandle(LONG, DWORD handle) {
  return Collected<DWORD>::add(handle);
}

int countUnconfiguredPrinters() {
  KivClient client(HMODULE{}, "", false);
  std::string transport;
  LocalizedSettings().getNetworkTransport(transport);
  Collected<DWORD> printers;
  client.enumPrinters(transport.c_str(), "", collectPrinterHandle);
  return static_cast<int>(std::ranges::count_if(printers.items, [&](DWORD printer) {
    char port[256] = "";
    LONG length = 0;
    return client.getStringPrinter(printer, property::kPortname, port, LONG{sizeof port}, &length) ==
               ERROR_SUCCESS &&
           !*port;
  }));
}

int run(const CommandLine& line) {
  log(category::kInstallHelper, kLogDetail,
      [&] { return StringBuilder("InstallHelper::WinMain()") << " command line = " << line.getText(); });
  if (line.has("/name"))
    InstallGui(line).pinNumberScreen();
  else if (line.has("/install"))
    InstallGui(line).startInstallScreens();
  else if (!line.has("/sharing"))
    return countUnconfiguredPrinters();
  else if (OsVersion::getInstance().isWinXPOrLater())
    InstallGui(line).printerSharingScreen();
  return 0;
}

}  // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int) {
  int count = 0;  // also after a failure: its code would be taken for a number of printers
  guard([&] {
    Localize::createInstance(nullptr);
    BasicLogger::createInstance();
    count = run(CommandLine(GetCommandLineA()));
  });
  BasicLogger::destroyInstance();
  return count;
}
