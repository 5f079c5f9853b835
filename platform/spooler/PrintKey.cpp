/*
 * Reads the settings of printers from the registry and finds a printer by name or by share. Both
 * findPrinter and allPrinters list the keys below "Printers" and leave each printer to settingsOf.
 * Nothing is kept between calls, so a change in the registry shows in the next answer.
 */
#include "platform/spooler/PrintKey.h"

#include <algorithm>

#include "platform/text/CodePage.h"

namespace platform {

std::string printPath(const std::string& name) {
  return "SYSTEM\\CurrentControlSet\\Control\\Print\\" + name;
}

static PrinterSettings settingsOf(const std::string& name) {
  MachineKey key(printerPath(name));
  auto text = [&](const char* value, const char* otherwise) {
    std::string found = key.text(value);
    return found.empty() ? otherwise : found;
  };
  return {.name = name,
          .port = key.text("Port"),
          .monitor = key.text("Monitor"),
          .share = key.text("Share Name"),
          .driver = key.text("Printer Driver"),
          .processor = text("Print Processor", kNoProcessor),
          .datatype = text("Datatype", "RAW")};
}

std::string processorOf(const PrinterSettings& printer) {
  if (printer.driver.empty()) return {};
  std::string key = "Environments\\Windows NT x86\\Print Processors\\" + printer.processor;
  std::string library = MachineKey(printPath(key)).text("Driver");
  return library.empty() ? library : kDriverFolder + library;
}

std::vector<PrinterSettings> allPrinters() {
  std::vector<PrinterSettings> printers;
  for (auto& name : MachineKey(printPath("Printers")).keys()) printers.push_back(settingsOf(name));
  return printers;
}

PrinterSettings findPrinter(const std::string& wanted) {
  auto names = MachineKey(printPath("Printers")).keys();
  // Case does not count, but the settings are read under the name found: "office" gives a printer
  // called "Office" if the registry spells it so.
  auto found = std::ranges::find(names, foldCase(wanted), [](auto& name) { return foldCase(name); });
  return found == names.end() ? PrinterSettings() : settingsOf(*found);
}

PrinterSettings findSharedPrinter(const std::string& share) {
  // A printer that is not shared has an empty share name, so an empty question must match none.
  for (auto& printer : allPrinters())
    if (!share.empty() && foldCase(printer.share) == foldCase(share)) return printer;
  return {};
}

SharePort::SharePort(const std::string& port) {
  auto isName = [](const std::string& name) {
    // As a signed char, a byte above 0x7F would be negative and pass for a control character.
    return !name.empty() && std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == '\\'; });
  };
  // In "\\PC\Laser" the search from place 2 finds the backslash at 4, which gives "PC" and
  // "Laser".
  size_t separator = port.starts_with("\\\\") ? port.find('\\', 2) : port.npos;
  if (separator == port.npos) return;
  computer = port.substr(2, separator - 2);
  share = port.substr(separator + 1);
  if (!isName(computer) || !isName(share)) computer.clear();
}

}  // namespace platform
