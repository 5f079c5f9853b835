/*
 * Answers the questions that another process asks about this one's windows. answer() reads the
 * question's number and then its arguments from the same bytes, and sends what the matching helper
 * returns over the conversation that asked. Two questions differ: a watching conversation is kept
 * in a list under a lock until tellOfRest() empties it, and the news that another process is in
 * front gets no reply.
 */
#include "platform/gui/screen/Door.h"

#include <atomic>
#include <vector>

#include "platform/base/Immortal.h"
#include "platform/base/Lock.h"
#include "platform/gui/screen/Front.h"
#include "platform/gui/screen/Look.h"
#include "platform/gui/screen/Stage.h"
#include "platform/sockets/Message.h"

namespace platform::screen {
namespace {

/// Callers who wait for something to happen. Each is told once, and asks again if it wants more: so nothing ever waits
/// for a slow one.
struct Watchers {
  Lock lock;
  std::vector<Conversation> callers GUARDED_BY(lock);
  // Written under the lock but read without it, so that tellOfRest() costs next to nothing while
  // nobody watches.
  std::atomic<bool> isAny = false;
};

void watch(Conversation caller) {
  auto& watchers = immortal<Watchers>();
  LockHold hold(watchers.lock);
  watchers.callers.push_back(std::move(caller));
  watchers.isAny = true;
}

Message windows() {
  Message message(uint32_t{isInFront()});
  std::vector<Seen> seen;
  for (auto& shown : shownWindows()) {
    // kAlone asks no window's thread and so leaves the text empty; the title comes from the list
    // of shown windows instead.
    seen.push_back(look(shown.window, Detail::kAlone));
    seen.back().text = shown.title;
  }
  Seen::write(message, seen);
  return message;
}

State stateOf(HWND window) {
  return !IsWindow(window) ? State::kGone : isAtRest(window) ? State::kRests : State::kWorks;
}

Message look(HWND window) {
  // Taken once, so that the state sent and the detail chosen by it agree. A window that is gone
  // gets the three numbers and no description.
  const State state = stateOf(window);
  const Work work = workOf(window);
  Message message(static_cast<uint32_t>(state),
                  static_cast<uint64_t>(reinterpret_cast<uintptr_t>(work.window)), uint32_t{work.message});
  if (state != State::kGone)
    Seen::write(message, {look(window, state == State::kRests ? Detail::kContents : Detail::kPlaces)});
  return message;
}

Message picture(HWND window) {
  for (auto& shown : shownWindows()) {
    if (shown.window != window) continue;
    // Does not wait for whoever holds the picture: the caller hears kWorks and can ask again.
    std::unique_lock lock(shown.picture->busy, std::try_to_lock);
    if (!lock) return Message(static_cast<uint32_t>(State::kWorks));
    const auto& pixels = shown.picture->surface->picture();
    Message message(static_cast<uint32_t>(State::kRests), static_cast<uint32_t>(pixels.size.width),
                    static_cast<uint32_t>(pixels.size.height));
    // Row by row, since a row may take more memory than its pixels: 300 pixels send 1200 bytes,
    // whatever the pitch.
    for (int y = 0; y < pixels.size.height; ++y)
      message.add(std::string_view(reinterpret_cast<const char*>(pixels.row(y)),
                                   static_cast<size_t>(pixels.size.width) * 4));
    return message;
  }
  return Message(static_cast<uint32_t>(State::kGone));
}

void act(MessageReader& request) {
  bringToFront();
  while (!request.isAtEnd()) {
    Input input;
    const uint32_t kind = request.number();
    input.point.x = static_cast<int>(request.number());
    input.point.y = static_cast<int>(request.number());
    input.key = request.number();
    input.character = static_cast<uint8_t>(request.number());
    input.wheel = static_cast<int>(request.number());
    input.time = request.number();
    // Checked before the cast to Kind. An input that is cut short or of an unknown kind, such as
    // 9, ends the request; those before it have been taken already.
    if (!request.isWhole() || kind > Input::kEnd) return;
    input.kind = static_cast<Input::Kind>(kind);
    takeInput(input);
  }
}

}  // namespace

void tellOfRest() {
  auto& watchers = immortal<Watchers>();
  if (!watchers.isAny) return;
  std::vector<Conversation> callers;
  {
    LockHold hold(watchers.lock);
    // The list is emptied and the flag cleared in one hold, and the sending comes after it, so
    // watch() can add callers meanwhile. These wait for the next rest.
    callers.swap(watchers.callers);
    watchers.isAny = false;
  }
  for (auto& caller : callers) caller.send("");
}

bool answer(Conversation& caller, std::string_view bytes) {
  MessageReader request(bytes);
  const auto question = static_cast<Question>(request.number());
  // Reads on in the request when it is called, so it must run once, and for questions that name a
  // window.
  auto window = [&] { return reinterpret_cast<HWND>(static_cast<uintptr_t>(request.longNumber())); };
  switch (question) {
    case Question::kWatch:
      watch(std::move(caller));
      return true;
    case Question::kWindows:
      // The result of sending is dropped: true says that the question was known, not that the
      // answer arrived.
      return caller.send(windows().bytes()), true;
    case Question::kLook:
      return caller.send(look(window()).bytes()), true;
    case Question::kPicture:
      return caller.send(picture(window()).bytes()), true;
    case Question::kDo:
      act(request);
      return caller.send(""), true;
    case Question::kBehind:
      goBehind(static_cast<int64_t>(request.longNumber()));
      return true;
  }
  return false;
}

}  // namespace platform::screen
