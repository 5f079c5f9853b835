#pragma once
// One text log per product, written by all its processes at once. The calling pattern everywhere:
//
//   int open(DWORD handle) {
//     TraceScope trace(category::kServer, [&] { return StringBuilder("System::open(") << handle << ")"; });
//     log(category::kServer, kLogDetail, [&] { return StringBuilder("state=") << state; });
//     return trace.result(code);
//   }
//
// A text is a callable or a constant, and is built only when its line is written: a line that is off costs
// its test and no more. Nothing that goes wrong in the logger reaches its caller; the line is lost.

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "framework/log/LogCategories.h"

namespace kiv {

template <class Text>
concept LogText = std::invocable<const Text&> || std::convertible_to<Text, const char*>;

bool shouldLog(const LogCategory& category, DWORD level) noexcept;
/// Writes without asking whether the line is on.
void writeLog(const LogCategory& category, DWORD level, const std::string& text) noexcept;

template <LogText Text>
std::string buildText(const Text& text) {
  if constexpr (std::invocable<const Text&>) {
    return StringBuilder(text()).str();
  } else {
    return text;
  }
}

template <LogText Text>
void log(const LogCategory& category, DWORD level, Text text) {
  if (shouldLog(category, level)) guard([&] { writeLog(category, level, buildText(text)); });
}

/// What traces of all texts have in common; functions that go on with a caller's trace take this.
class Trace {
public:
  Trace(const Trace&) = delete;
  Trace& operator=(const Trace&) = delete;

  /// The result to report at the end.
  void setResult(int code);
  void setResult(const std::string& text);
  /// Whether a result will be read by anybody.
  bool isActive() const { return active_; }
  /// Hands it through as well: return trace.result(code).
  int result(int code);

protected:
  Trace(const LogCategory& category, DWORD level) : category_(category), level_(level) {}
  ~Trace();

  bool isOn(DWORD level) const noexcept;
  void begin(std::string text);
  void write(const std::string& text) noexcept { writeLog(category_, level_, text); }

  const LogCategory& category_;
  const DWORD level_;
  bool active_ = false;
  std::string text_;  // when active

private:
  std::string result_;
};

/// Traces a scope: "+" and its text at the start, "-", the text and " rc=" with the result at the end; the
/// calling thread's lines in between are indented. Without a logger it does nothing.
///
/// What the text is built from has to live as long as the scope.
template <LogText Text>
class TraceScope : public Trace {
public:
  TraceScope(const LogCategory& category, Text text, DWORD level = kLogTrace, bool enabled = true)
      : Trace(category, level), build_(std::move(text)) {
    if (enabled && isOn(level)) guard([this] { begin(buildText(build_)); });
  }

  /// A detail line: the scope's text, directly followed by this one. It is written when details are on, also
  /// in a scope that is not traced itself.
  template <LogText Detail>
  void log(Detail detail) {
    if (isOn(kLogDetail)) guard([&] { write((active_ ? text_ : buildText(build_)) + buildText(detail)); });
  }

private:
  const Text build_;
};

}  // namespace kiv
