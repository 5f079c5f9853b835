#pragma once
// One text log per product, written by all its processes at once. The calling pattern everywhere:
//
//   int open(DWORD handle) {
//     TraceScope trace(category::kServer, [&] { return StringBuilder("System::open(") << handle << ")"; });
//     log(category::kServer, kLogDetail, [&] { return StringBuilder("state=") << state; });
//     return trace.result(code);
//   }
//
// The texts are built only when their line is written: a line that is off costs its test and no more. Nothing
// that goes wrong in the logger reaches its caller; the line is lost.

#include <concepts>
#include <memory>

#include "framework/LogCategories.h"
#include "framework/StringBuilder.h"

namespace kiv {

class BasicLogger;

/// Traces a scope: "+" and its text at the start, "-", the text and " rc=" with the result at the end; the
/// calling thread's lines in between are indented. Without a logger it does nothing.
class TraceScope {
public:
  template <std::invocable Name>
  TraceScope(const LogCategory& category, Name name, DWORD level = kLogTrace)
      : category_(category), level_(level) {
    if (isOn()) begin(StringBuilder(name()).str());
  }
  ~TraceScope();
  TraceScope(const TraceScope&) = delete;
  TraceScope& operator=(const TraceScope&) = delete;

  /// Sets the result to report, and hands it through: return trace.result(code).
  int result(int code);
  void setResult(const std::string& text);

  /// A detail line: the scope's text, directly followed by this one.
  template <std::invocable Text>
  void log(Text text) {
    if (active_ && isDetailOn()) writeDetail(StringBuilder(text()).str());
  }

private:
  bool isOn() const noexcept;
  bool isDetailOn() const noexcept;
  void begin(std::string name) noexcept;
  void writeDetail(const std::string& text) noexcept;

  const LogCategory& category_;
  DWORD level_;
  std::string name_;
  std::string result_;
  bool active_ = false;
};

bool shouldLog(const LogCategory& category, DWORD level) noexcept;
void writeLog(const LogCategory& category, DWORD level, const std::string& text) noexcept;

template <std::invocable Text>
void log(const LogCategory& category, DWORD level, Text text) {
  if (shouldLog(category, level)) writeLog(category, level, StringBuilder(text()).str());
}

}  // namespace kiv
