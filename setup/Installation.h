#pragma once
#include <windows.h>

#include <optional>
#include <stdexcept>
#include <string>

#include "platform/computer/Computer.h"

namespace kiv {

/// Delivers the product "vr__" to a computer, as an installer does.
inline void installProduct(platform::Computer& computer = platform::Computer::own()) {
  for (const char* name : {"VR__duze.exe", "VR__dude.dll", "VR__vevo.dll", "VR__usb1.dll", "VR__vud3.dll",
                           "VR__zivo.dll", "vr__.loc"})
    computer.install(name, name);
  computer.install("QN__prox.dll", "vr__prox.dll");
}

/// Runs a program to its end, which has to be a good one.
inline void run(const std::string& commandLine) {
  platform::Program program = platform::Computer::own().start(commandLine);
  if (program.wait() != 0) throw std::runtime_error(commandLine + " failed: " + program.output());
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

/// Registers the host and the monitor, and puts the printer Office on the first USB port.
inline platform::Program startPrinting() {
  run("regedit /s /i C:\\WINDOWS\\system32\\vr__.loc");
  run("VR__duze.exe -resume");
  // The installation waits for 5 seconds here and there.
  platform::Computer::own().setClockSpeed(100);
  run("VR__duze.exe -addmonitor");
  platform::Program spooler = startSpooler();
  platform::Computer::own().setClockSpeed(1);
  run("spool printer add Office --port USB001 --monitor \"Vorn X100 Series Port\"");
  return spooler;
}

}  // namespace kiv
