/*
 * Keeps what an earlier scan left on its way apart from the next one. A canceled scan or a late
 * answer sets isExpected; part() then repeats an abort that could not be written and asks for the
 * version, and take() claims the frames until the version or a new picture clears the state.
 */
#include "core/scanning/CpdLeftovers.h"

#include "protocols/esc/EscCommands.h"

namespace kiv {

int CpdLeftovers::abort(Connection& bidi) {
  HScanAbortEscCommand command;
  const int code = bidi.write(command);
  state_.change([=](State& state) { state.isAborted = code == ERROR_SUCCESS; });
  return code;
}

void CpdLeftovers::expectAfterScan(bool hasEnded) {
  state_.change([=](State& state) {
    state.isExpected = true;
    state.hasPicture = !hasEnded;
  });
}

void CpdLeftovers::expectAnswer() {
  state_.change([](State& state) { state.isExpected = true; });
}

int CpdLeftovers::part(Connection& bidi) {
  const State state = state_.get();
  if (!state.isExpected) return ERROR_SUCCESS;
  if (!state.isAborted)
    if (int code = abort(bidi)) return code;
  HScanVersionEscCommand question;
  return bidi.write(question);
}

bool CpdLeftovers::take(const Data& frame) {
  return state_.change([&](State& state) {
    if (!state.isExpected) return false;
    const bool isPicture = PScanDataEscCommand().isA(frame);
    // The old picture's end: from here on, a picture belongs to the new scan.
    if (PStatusEscCommand().isA(frame)) state.hasPicture = false;
    const bool isNew = isPicture && !state.hasPicture;  // some scanners may not know the question
    if (isNew || PScanVersionEscCommand().isA(frame)) state = {};
    return !isNew;
  });
}

}  // namespace kiv
