// VR__duze, the host: all programs of all users share the devices through it. COM starts it with "-embedding", the
// system with "-service"; the installation runs it for one action each.
//
// The options are looked for anywhere in the line, in this order, and the first one counts.

#include <imm.h>

#include "framework/base/Exception.h"
#include "framework/base/Lowercase.h"
#include "framework/settings/Localize.h"
#include "host/ServerProcess.h"
#include "host/Service.h"
#include "host/ServicePorts.h"
#include "host/Setup.h"

using namespace kiv;

namespace {

constexpr struct {
  const char* name;
  void (*run)();
} kActions[] = {{"install", install},
                {"uninstall", uninstall},
                {"resume", resume},
                {"suspend", suspend},
                {"addtransport", nullptr},
                {"addmonitor", addMonitor},
                {"deletemonitor", deleteMonitor}};

/// What stands behind the word, without its blanks.
std::string argumentOf(const std::string& line, const std::string& word) {
  std::string argument = line.substr(line.find(word) + word.size());
  std::erase(argument, ' ');
  return argument;
}

int run(const std::string& line) {
  auto has = [&](const std::string& option) { return line.find(option) != line.npos; };
  if (has("-embedding")) return static_cast<int>(serverMain());
  if (has("-service")) {
    guard(openServicePorts);
    return runService();
  }
  for (const auto& [name, run] : kActions) {
    if (!has(std::string("-") + name) && !has(std::string("/") + name)) continue;
    run ? run() : addTransport(argumentOf(line, name));
    break;
  }
  return ERROR_SUCCESS;
}

}  // namespace

/// The whole command line counts, with the program's own path.
int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int) {
  ImmDisableIME(static_cast<DWORD>(-1));
  return guard([] {
    Localize::createInstance(nullptr);
    return run(toLower(GetCommandLineA()));
  });
}
