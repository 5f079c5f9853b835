#include "outside/cu/Terminal.h"

#include <cstdio>

#include "outside/script/Console.h"

namespace kiv::terminal {

using console::printable;
using console::say;

void showSteps() {
  say("  refresh                  search again\n"
      "  address HANDLE A.B.C.D   give a printer an address\n"
      "  subnets A.B.C.D ...      search these networks too, from the next refresh on\n"
      "  install HANDLE           choose the printer to install, and close\n"
      "  close");
}

void show(std::span<const GuiPrinterRecord> printers, std::span<const GuiSubnet> subnets) {
  if (printers.empty())
    say("no printer found");
  else
    printf("%-6s  %-15s  %-12s  %-31s  %s\n", "handle", "address", "MAC", "port", "model");
  for (const GuiPrinterRecord& printer : printers)
    printf("%-6u  %-15s  %-12s  %-31s  %s%s\n", printer.handle, getField(printer.ipAddress).c_str(),
           getField(printer.macAddress).c_str(), printable(getField(printer.portName)).c_str(),
           printable(getField(printer.modelName)).c_str(),
           printer.isConfigured ? "" : "  (needs an address)");
  for (const GuiSubnet& subnet : subnets) say("also searched: " + printable(getField(subnet.address)));
  fflush(stdout);
}

void showAnswer(LONG addressAnswer) {
  say(addressAnswer == kAddressSet       ? "done: refresh shows the printer at its new address"
      : addressAnswer == kAddressRefused ? "the printer cannot have this address"
      : addressAnswer == kAddressBusy    ? "the printer is busy: try again later"
                                         : "the address could not be set");
}

}  // namespace kiv::terminal
