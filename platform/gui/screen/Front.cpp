/*
 * Keeps the time since which this process is in front, in one atomic number that threads change by
 * compare and exchange. Coming to the front without a display's word is told to the other
 * processes, whose goBehind() compares times.
 */
#include "platform/gui/screen/Front.h"

#include <atomic>

#include "platform/base/ClockPage.h"
#include "platform/gui/screen/Door.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Foreign.h"
#include "platform/sockets/Message.h"

namespace platform::screen {
namespace {

std::atomic<int64_t> inFrontSince = 0;  // real time; 0 when it is behind

// True for the one caller that turns 0 into a time; others change nothing.
bool arrive() {
  int64_t behind = 0;
  return inFrontSince.compare_exchange_strong(behind, realTime().count());
}

void tellOthers() {
  tellOtherProcesses(
      Message(static_cast<uint32_t>(Question::kBehind), static_cast<uint64_t>(inFrontSince.load())).bytes());
}

}  // namespace

bool isInFront() {
  return inFrontSince != 0;
}

void noteFront(const Input& input) {
  if (input.kind == Input::kFront) arrive();
  if (input.kind == Input::kBehind) inFrontSince = 0;
}

void comeToFront() {
  if (!isInFront() && !hasDisplay() && arrive()) tellOthers();
}

void bringToFront() {
  if (!arrive()) return;
  tellOthers();
  takeInput({.kind = Input::kFront});
}

void goBehind(int64_t time) {
  int64_t since = inFrontSince;
  // With a start at 500, news from 400 is ignored.
  if (since && since < time && inFrontSince.compare_exchange_strong(since, 0))
    takeInput({.kind = Input::kBehind});
}

}  // namespace platform::screen
