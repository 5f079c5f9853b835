#pragma once
#include <chrono>
#include <memory>
#include <string>

namespace platform {

/// A program started on a computer. The destructor kills what still runs.
class Program {
public:
  /// See Computer::start. Throws when there is no such program.
  Program(const std::string& commandLine, const std::string& root, const std::string& settings,
          bool atTerminal = false);
  ~Program();
  Program(Program&&) noexcept;

  /// Of its process.
  uint32_t id() const;
  bool isRunning();
  /// What all its threads have used until now; while it runs.
  std::chrono::nanoseconds processorTime() const;
  /// Its full 32-bit exit code; throws when it has not ended by then.
  uint32_t wait(std::chrono::milliseconds limit = std::chrono::seconds(60));
  /// kill -9: nothing of the program runs any more.
  void kill();
  /// As when the computer is switched off: the program is told, and may do a last thing. Answers its exit code.
  uint32_t end();
  /// All its threads stand still until it goes on. A stopped program can be killed, too.
  void halt();
  void goOn();
  /// What it has written on standard output until now.
  std::string output();
  /// Returns once it has written that text; throws when it ends without, or takes longer.
  void waitForOutput(const std::string& text, std::chrono::milliseconds limit = std::chrono::seconds(60));
  /// A line for its standard input.
  void tell(const std::string& line);
  /// The same for simulated devices: when this returns, it has been done. Throws when they cannot do it.
  void order(const std::string& line);

private:
  void waitForOutput(const std::string& text, size_t begin, std::chrono::milliseconds limit);

  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace platform
