#include "platform/spooler/PrintKey.h"

#include <algorithm>

#include "platform/text/CodePage.h"

namespace platform {

std::string printPath(const std::string& name) {
  return "SYSTEM\\CurrentControlSet\\Control\\Print\\" + name;
}

static PrinterSettings settingsOf(const std::string& name) {
  MachineKey key(printPath("Printers\\" + name));
  return {name, key.text("Port"), key.text("Monitor"), key.text("Share Name")};
}

std::vector<PrinterSettings> allPrinters() {
  std::vector<PrinterSettings> printers;
  for (auto& name : MachineKey(printPath("Printers")).keys()) printers.push_back(settingsOf(name));
  return printers;
}

PrinterSettings findPrinter(const std::string& wanted) {
  auto names = MachineKey(printPath("Printers")).keys();
  auto found = std::ranges::find(names, foldCase(wanted), [](auto& name) { return foldCase(name); });
  return found == names.end() ? PrinterSettings() : settingsOf(*found);
}

}  // namespace platform
