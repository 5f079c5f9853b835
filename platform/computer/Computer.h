#pragma once
// Sets up a computer: what installers, tests and ./print do before anything of the product runs. A test
// program's own process lives on a fresh computer, Computer::own(); more of them stand beside it as needed.
//
// This is the one header of the layer that programs outside platform/ use without Windows having it; for
// tests there is also TestProgram.h.

#include <filesystem>
#include <map>
#include <memory>

#include "platform/computer/Program.h"

namespace platform {

class Computer {
public:
  /// A fresh one in a temporary folder that goes with the object, as does all that still runs on it.
  Computer();
  ~Computer();
  Computer(const Computer&) = delete;
  /// The one this process runs on.
  static Computer& own();

  /// The Linux folder that is the computer.
  const std::filesystem::path& root() const { return root_; }
  /// Where a Windows path lies: file("C:\\vr__.log").
  std::filesystem::path file(const std::string& windowsPath) const;
  /// All that is in it; empty when there is no such file.
  std::string read(const std::string& windowsPath) const;

  /// Copies a module or program that the build has made into the system directory under its delivered name:
  /// install("dude.dll", "VR__dude.dll"). A real copy, since a link would be the same module to the loader.
  void install(const std::string& built, const std::string& deliveredName);
  /// The same for anything in the build's folder, to a place seen from the system directory: deliver("files/vr__.loc",
  /// "../vr__.loc"). Folders on the way are made; a file that is the same already stays.
  void deliver(const std::string& built, const std::string& place);
  /// A file of the build, such as "product".
  static std::filesystem::path built(const std::string& name);
  /// A line of computer.conf, for the programs that start from now on: set("version", "98").
  void set(const std::string& name, const std::string& value);
  /// One more of those that may be there several times: add("alive", address(99)).
  void add(const std::string& name, const std::string& value);

  /// On the network that a fresh computer has to itself, "127.12.34.20" for 20: the computer is 1, and 255 reaches all.
  /// Devices can be played on every other one. A neighbour joins it with set("interface", first.address(2) +
  /// "/255.255.255.0").
  std::string address(int last) const;
  /// REGEDIT4 text, through the program regedit like any installation. Throws when it is refused.
  void importRegistry(const std::string& text);

  /// Moves the clock of all its processes, runs it faster, or stops the tick (speed 0). Only a fresh computer
  /// has a clock that can be set.
  void jumpClock(std::chrono::milliseconds by);
  void setClockSpeed(double speed);

  /// Starts a program as its command line says: start("vr__duze -install"). `settings` are for it alone, like
  /// "version=98;name=OLD".
  Program start(const std::string& commandLine, const std::string& settings = "");
  /// The same with a terminal for its input, as when a person starts it.
  Program startAtTerminal(const std::string& commandLine);
  /// What runs on it beside this process, whoever has started it: the ids with the names of the programs' files.
  std::map<uint32_t, std::string> getProcesses() const;
  /// kill -9: when this returns, nothing of the process runs any more.
  static void kill(uint32_t process);

private:
  explicit Computer(std::filesystem::path existing) : root_(std::move(existing)) {}

  std::filesystem::path root_;
  bool isTemporary_ = false;
  std::shared_ptr<void> network_;  // is this computer's as long as it is held
};

}  // namespace platform
