#pragma once
#include <string>

#include "framework/base/Handle.h"

namespace kiv {

/// Another program, started as a child without this one's console. It goes on when the object is gone.
class Application {
public:
  explicit Application(std::string commandLine) : commandLine_(std::move(commandLine)) {}
  virtual ~Application() = default;

  /// Launches the program and waits until it runs.
  void run();
  /// Raises a Win32Exception when there is no such program.
  void launch();
  /// Waits until the program runs. One that has ended by then is waited for about 5 seconds, in vain.
  void start();

  /// Starts the program and waits for its end, however long that takes. What it answers does not matter.
  void startAndWait();
  bool waitForExit(DWORD milliseconds);
  bool isRunning();
  /// False before the launch, and while the program runs.
  bool getExitCode(DWORD& code);
  /// For the launch to come, or at once for a running program; whether the system has taken it.
  bool setPriority(DWORD priorityClass);

private:
  std::string commandLine_;
  DWORD priorityClass_ = NORMAL_PRIORITY_CLASS;
  Handle process_;
};

}  // namespace kiv
