#pragma once
// What the calls have in common: their trace, the way to the session, and what a Win32 code becomes for old programs.

#include <initializer_list>

#include "bce/Session.h"
#include "framework/log/Logger.h"

namespace kiv::bce {

/// The edge of exports and callbacks: whatever is raised inside is a failure outside.
template <class Work>
auto answer(Work work) {
  using Answer = std::invoke_result_t<Work>;
  if constexpr (std::is_void_v<Answer>) {
    guard(work);
  } else {
    Answer result = kFail;
    guard([&] { result = work(); });
    return result;
  }
}

/// The trace of a call for a device: "BceOpen() handle=8193".
inline auto traceCall(const char* name, Device device) {
  return TraceScope(category::kLegacyClient, [=] { return StringBuilder(name) << device; });
}

/// Reports a result by its name: return finish(trace, kOkay).
Result finish(Trace& trace, Result result);

struct Translation {
  int code;
  Result result;
};
/// What the call does not list is kFail.
Result translate(int code, std::initializer_list<Translation> known = {});

/// Does a call's work on the session, or fails without one.
template <class Work>
LONG withSession(Trace& trace, Work work, const char* complaint = "kivClient=NULL.") {
  if (auto session = getSession()) return work(*session);
  log(category::kLegacyClient, kLogError, complaint);
  return finish(trace, kFail);
}

}  // namespace kiv::bce
