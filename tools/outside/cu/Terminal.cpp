#include "tools/outside/cu/Terminal.h"

#include <wincon.h>

#include <algorithm>
#include <cstdio>

#include "tools/outside/script/TextFile.h"

namespace kiv::terminal {
namespace {

/// Names come from the network: none of their characters is to steer the terminal.
std::string printable(std::string text) {
  std::ranges::replace_if(
      text, [](unsigned char c) { return c < ' ' || c > '~'; }, '?');
  return text.empty() ? "-" : text;
}

}  // namespace

bool isThere() {
  DWORD mode;
  return GetConsoleMode(GetStdHandle(STD_INPUT_HANDLE), &mode);
}

void say(const std::string& line) {
  puts(line.c_str());
  fflush(stdout);
}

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

std::vector<std::string> ask() {
  fputs("> ", stdout);
  fflush(stdout);
  char line[4096];
  DWORD size;
  if (!ReadConsoleA(GetStdHandle(STD_INPUT_HANDLE), line, sizeof line, &size, nullptr) || size == 0)
    return {"close"};
  return splitWords(std::string(line, size));
}

}  // namespace kiv::terminal
