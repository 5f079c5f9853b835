#pragma once
// Sets up a computer: what installers, tests and ./print do before anything of the product runs. A test
// program's own process lives on a fresh computer, Computer::own(); more of them stand beside it as needed.
//
// This is the one header of the layer that programs outside platform/ use without Windows having it.

#include <chrono>
#include <filesystem>
#include <memory>
#include <string>

namespace platform {

/// A program started on a computer. The destructor kills what still runs.
class Program {
public:
  Program(const std::string& commandLine, const std::string& root, const std::string& settings);
  ~Program();
  Program(Program&&) noexcept;

  bool isRunning();
  /// Its full 32-bit exit code; throws when it has not ended by then.
  uint32_t wait(std::chrono::milliseconds limit = std::chrono::seconds(30));
  /// kill -9: nothing of the program runs any more.
  void kill();
  /// What it wrote on standard output until now.
  std::string output();
  /// A line for its standard input.
  void tell(const std::string& line);

private:
  struct State;
  std::unique_ptr<State> state_;
};

class Computer {
public:
  /// A fresh one in a temporary folder that goes with the object.
  Computer();
  ~Computer();
  /// The one this process runs on.
  static Computer& own();

  /// The Linux folder that is the computer.
  const std::filesystem::path& root() const { return root_; }
  /// Where a Windows path lies: file("C:\\vr__.log").
  std::filesystem::path file(const std::string& windowsPath) const;

  /// Copies a module or program that the build has made into the system directory under its delivered name:
  /// install("dude.dll", "VR__dude.dll"). A real copy, since a link would be the same module to the loader.
  void install(const std::string& built, const std::string& deliveredName);
  /// A line of computer.conf, for the programs that start from now on: set("version", "98").
  void set(const std::string& name, const std::string& value);
  /// REGEDIT4 text, through the program regedit like any installation.
  void importRegistry(const std::string& text);

  /// Moves the clock of all its processes, runs it faster, or stops the tick (speed 0).
  void jumpClock(std::chrono::milliseconds by);
  void setClockSpeed(double speed);

  /// Starts a program as its command line says: start("vr__duze -install"). `settings` are for it alone, like
  /// "version=98".
  Program start(const std::string& commandLine, const std::string& settings = "");

private:
  explicit Computer(std::filesystem::path existing);

  std::filesystem::path root_;
  bool temporary_ = false;
};

}  // namespace platform
