#pragma once
#include <map>
#include <memory>

#include "framework/base/CriticalSection.h"
#include "framework/log/LogCategories.h"
#include "framework/settings/SecurityEveryone.h"
#include "framework/threads/OpenMutex.h"

namespace kiv {

/// Writes lines into one text file that many processes share, each line under a named mutex:
///
///   2004/03/01-09:05:07.123 pid=0a1c tid=0b20 Server                     +KivOpenPrinter(7)
///                                             category, to its width     ^ a blank more for each open trace
///
/// The three parts of the header have switches. Callers log through Logger.h, which asks first whether a line
/// is on; the operations here write whatever they are given. None of those that write raises anything. A text may hold
/// what a stranger has chosen: it never looks like more than one line. While somebody keeps the mutex, lines are lost.
class BasicLogger {
public:
  // The module's logger, made after its Localize and destroyed before it.
  static void createInstance();
  static BasicLogger& getInstance();
  /// Waits for threads that are writing a line.
  static void destroyInstance();
  /// The time as lines begin with it, with the blank behind it.
  static std::string getClockTime();
  /// Switches the module's logger off for as long as the module stays loaded.
  static void disable();

  /// A name without "\" means the root of the Windows drive.
  explicit BasicLogger(const std::string& fileName);
  virtual ~BasicLogger() = default;
  BasicLogger(const BasicLogger&) = delete;
  BasicLogger& operator=(const BasicLogger&) = delete;

  virtual void log(const LogCategory& category, DWORD level, const std::string& text);
  virtual void writeLine(const LogCategory& category, DWORD level, const char* text);
  virtual void deleteLogFile();
  /// The value of a switch; it stays as it is when there is no way to tell.
  virtual void getSetting(const std::string& name, DWORD& value, DWORD otherwise);
  /// The next line makes the file.
  virtual void onNewFile() {}
  /// What stands at the very start of the line, and behind the text.
  virtual std::string linePrefix(const LogCategory&, DWORD, const char*) { return ""; }
  virtual std::string lineSuffix(const LogCategory&, DWORD, const char*) { return ""; }

  bool isEnabled(const LogCategory& category, DWORD level);
  /// Answers 87 for a width of 0.
  int setCategoryWidth(int width);

  // How many traces a thread has open.
  void increaseIndent() { indent(1); }
  void decreaseIndent() { indent(-1); }
  int getIndent(DWORD threadId);

protected:
  static bool isDisabled();

private:
  void append(const std::string& line);
  void indent(int by);

  std::unique_ptr<OpenMutex> mutex_;  // null when it could not be made: then nothing is written
  std::string path_;
  size_t categoryWidth_ = 25;
  SecurityEveryone fileSecurity_{false};
  CriticalSection indentLock_;
  std::map<DWORD, int> indents_;  // guarded by indentLock_; threads with no open trace are left out
};

}  // namespace kiv
