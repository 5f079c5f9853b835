// The printer status program: opens the windows of the status centre for a printer, and does for them what has to do
// with the printer itself.

#include <algorithm>
#include <optional>

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "outside/rlqx/CommandLine.h"
#include "outside/rlqx/StatusHost.h"
#include "setup/Product.h"

using namespace kiv;

namespace {

/// Those that the system can say something about.
std::vector<SpoolerPrinter> listKnown(std::vector<SpoolerPrinter> printers) {
  KivClient client(PRODUCT_PREFIX "vevo.dll", "", false);
  std::erase_if(printers, [&](const SpoolerPrinter& printer) {
    DWORD device = 0;
    return client.enumSpecificPrinter(printer.port.c_str(), &device) != ERROR_SUCCESS;
  });
  return printers;
}

std::vector<SpoolerPrinter> listWanted(const CommandLine& line) {
  const std::vector<SpoolerPrinter> all = listPrinters();
  std::vector<SpoolerPrinter> wanted;
  auto isSame = [](const std::string& a, const std::string& b) { return toLower(a) == toLower(b); };
  std::ranges::copy_if(all, std::back_inserter(wanted), [&](const SpoolerPrinter& printer) {
    if (line.printer.empty()) return isSame(printer.driver, line.model);
    return isSame(printer.name, line.printer) || isSame(printer.lastName(), line.printer);
  });
  return wanted.empty() && line.printer.empty() ? listKnown(all) : wanted;
}

std::optional<SpoolerPrinter> choose(const std::vector<SpoolerPrinter>& printers, const Centre& centre) {
  if (printers.size() == 1) return printers.front();
  std::string names;
  for (const SpoolerPrinter& printer : printers) names += printer.name + '\0';
  // Also without any: then a person is told so.
  const int offset = centre.choosePrinter(names.data());
  if (printers.empty() || offset < 0) return {};
  const std::string chosen = names.substr(std::min(static_cast<size_t>(offset), names.size()));
  auto found = std::ranges::find(printers, std::string(chosen.c_str()), &SpoolerPrinter::name);
  return found == printers.end() ? std::nullopt : std::optional(*found);
}

}  // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR arguments, int) {
  bool isChosen = false;
  const int code = guard([&] {
    // The end of the process is theirs, too: a thread may still wait for the printer.
    static const Centre centre;
    const CommandLine line = CommandLine::parse(arguments);
    const auto printer = choose(listWanted(line), centre);
    if (!printer) return;
    isChosen = true;
    static StatusHost host(*printer, centre);
    host.run(line.topic);
  });
  return code != ERROR_SUCCESS ? code : !isChosen;
}
