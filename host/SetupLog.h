#pragma once
#include <windows.h>

#include <concepts>

#include "framework/base/Exception.h"
#include "host/CriticalLog.h"

namespace kiv {

/// Writes the text and the code behind it, in decimal.
inline void logCode(const char* text, int code) {
  criticalLog(text + std::to_string(static_cast<DWORD>(code)));
}

/// For a step that answers a code: notes a failure.
inline void checkStep(const char* text, int code) {
  if (code != ERROR_SUCCESS) logCode(text, code);
}

/// Runs an action, or one that may fail without ending the whole: notes what it raises.
template <std::invocable Work>
void guardStep(const char* text, Work work) {
  if (int code = guard([&] { work(); })) guard([&] { logCode(text, code); });
}

}  // namespace kiv
