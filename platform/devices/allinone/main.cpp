// allinone [OPTION VALUE]...     an emulated printer, scanner and button panel on this computer's USB
//
// It plays the device, writes what it gets into files, says what happens, and does what its standard input
// says. When that ends it goes on, until "quit" or a signal.

#include <cstdio>

#include "platform/devices/allinone/AllInOne.h"
#include "platform/devices/functions/Commands.h"

using platform::AllInOne;
using platform::Options;

namespace {

void help() {
  printf(
      "allinone [OPTION VALUE]...\n"
      "A printer, scanner and button panel to try things with, on the emulated USB of this computer.\n"
      "Each document it gets is in a file of its own, and every byte of its pipes in bytes.txt beside "
      "them.\n\n"
      "%s\nWhile it runs, type\n%s",
      Options::help().c_str(), AllInOne::help().c_str());
}

}  // namespace

int main(int count, char** words) try {
  std::vector<std::string> given(words + 1, words + count);
  if (!given.empty() && (given[0] == "--help" || given[0] == "-h")) return help(), 0;
  // Its threads use it to the end of the process.
  static AllInOne device(Options::parse(given));
  platform::takeCommands([](const std::string& line) { device.obey(line); });
  device.obey("unplug");
  return device.hasFailures();
} catch (const std::exception& error) {
  fprintf(stderr, "allinone: %s. See allinone --help\n", error.what());
  return 2;
}
