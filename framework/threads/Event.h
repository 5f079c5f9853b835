#pragma once
#include <atomic>
#include <string>

#include "framework/base/Handle.h"

namespace kiv {

/// A signal that threads wait for; with a name, threads of all processes. Every operation raises a
/// Win32Exception when the system refuses it.
///
/// Whoever is woken may destroy the event at once, also while the thread that set it is still in set().
class Event {
public:
  /// A named one is shared by all users when `everyone` is set.
  explicit Event(bool manualReset = true, bool signalled = false, const std::string& name = "",
                 bool everyone = false);

  /// Opens one that another process has made.
  struct Existing {};
  Event(Existing, const std::string& name);

  void set();
  /// Wakes a waiter without what it waited for: its wait answers false, and the code says why.
  void set(int code);
  void reset();
  /// False when the time is over, and once after a set with a code.
  bool wait(DWORD milliseconds);

  int getCode() const { return code_; }
  const std::string& getName() const { return name_; }
  /// For waits on several objects.
  HANDLE getHandle() const { return handle_.get(); }

private:
  void signal();
  [[noreturn]] void fail(const char* message);

  std::string name_;
  Handle handle_;
  std::atomic<bool> setWithCode_ = false;
  std::atomic<int> code_ = 0;
};

}  // namespace kiv
