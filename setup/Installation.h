#pragma once
#include <windows.h>

#include <algorithm>
#include <cctype>
#include <fstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "platform/computer/Computer.h"
#include "setup/Product.h"

namespace kiv {

/// Runs a program to its end, which has to be a good one.
inline void run(const std::string& commandLine, platform::Computer& computer = platform::Computer::own()) {
  platform::Program program = computer.start(commandLine);
  if (program.wait() != 0) throw std::runtime_error(commandLine + " failed: " + program.output());
}

/// Enters the product in the registry, or makes good what was changed there.
inline void registerProduct(platform::Computer& computer = platform::Computer::own(),
                            const std::string& brand = PRODUCT_PREFIX) {
  computer.install(brand + ".loc", brand + ".loc");
  run("regedit /s /i C:\\WINDOWS\\system32\\" + brand + ".loc", computer);
}

/// Delivers parts of the product to a computer and registers it, as an installer does. What goes where says
/// house_deliver in each room. A test program takes what it wants, and NEEDS product:
///
///   system    host, libraries and programs that every printer needs
///   windows   what people see of it: status, preferences, help, and the system's programs that these start
///   driver    the graphics driver
///   scan      the program that tries the scanner, with its scan core
///   office    the options of an office, in place of those at home; behind the other parts
///
/// Another brand is the same files under other names, with a registration of its own: setup/qn__.loc.
inline void installProduct(const std::vector<std::string>& parts = {"system"},
                           platform::Computer& computer = platform::Computer::own(),
                           const std::string& brand = PRODUCT_PREFIX) {
  auto nameOf = [&](std::string place) {
    constexpr std::string_view kPrefix = PRODUCT_PREFIX;
    const size_t name = place.rfind('/') + 1;
    std::string prefix = place.substr(name, kPrefix.size());
    std::ranges::transform(prefix, prefix.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return prefix == kPrefix && brand != kPrefix ? place.replace(name, kPrefix.size(), brand) : place;
  };
  for (const std::string& wanted : parts) {
    bool isThere = false;
    std::ifstream list(platform::Computer::built("product"));
    for (std::string part, file, place; list >> part >> file && std::getline(list >> std::ws, place);) {
      if (part != wanted) continue;
      computer.deliver(file, nameOf(place));
      isThere = true;
    }
    if (!isThere) throw std::runtime_error("the product has no part " + wanted);
  }
  registerProduct(computer, brand);
}

/// What the shell tool of the spooler says; with its exit code when that is not 0.
inline std::string spool(const std::string& command,
                         std::chrono::milliseconds limit = std::chrono::seconds(100)) {
  platform::Program program = platform::Computer::own().start("spool " + command);
  uint32_t code = program.wait(limit);
  return program.output() + (code ? "exit " + std::to_string(code) : "");
}

/// A spooler in which the product's monitor works.
inline platform::Program startSpooler() {
  platform::Program spooler = platform::Computer::own().start("spoolsv");
  spooler.waitForOutput("ready");
  while (spool("monitors").find("vr__zivo.dll     works") == std::string::npos) Sleep(50);
  return spooler;
}

/// Starts the host and the monitor, and puts the printer Office on the first USB port.
inline platform::Program startPrinting() {
  run("VR__duze.exe -resume");
  // The installation waits for 5 seconds here and there.
  platform::Computer::own().setClockSpeed(100);
  run("VR__duze.exe -addmonitor");
  platform::Program spooler = startSpooler();
  platform::Computer::own().setClockSpeed(1);
  run("spool printer add Office --port USB001 --monitor \"" PRODUCT_PORT_MONITOR "\"");
  return spooler;
}

}  // namespace kiv
