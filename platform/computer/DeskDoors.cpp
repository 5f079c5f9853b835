#include "platform/computer/DeskDoors.h"

#include <poll.h>

#include <algorithm>
#include <chrono>
#include <cstring>

#include "platform/gui/windows/Foreign.h"
#include "platform/sockets/Message.h"

namespace platform::doors {
namespace {

using screen::Question;
using screen::Seen;
using screen::State;

/// Empty when the process has gone, or does not trust this one.
std::string ask(DWORD process, const Message& question) {
  auto door = Conversation::with(doorOf(process));
  if (!door.isOpen() || !door.send(question.bytes())) return "";
  // A window's thread may begin to work just when its controls are asked. Real time: tests stop the computer's.
  constexpr int kPatience = 2000;
  pollfd wait{door.file(), POLLIN, 0};
  if (poll(&wait, 1, kPatience) == 0) return Message(static_cast<uint32_t>(State::kWorks)).bytes();
  return door.receive().value_or("");
}

DWORD processOf(uint64_t window) {
  return static_cast<DWORD>(window >> 16);
}

/// Ends when something has happened since it was made.
class Watch {
public:
  Watch() {
    for (DWORD process : processesWithWindows())
      if (auto door = Conversation::with(doorOf(process));
          door.isOpen() && door.send(Message(static_cast<uint32_t>(Question::kWatch)).bytes()))
        doors_.push_back(std::move(door));
  }
  void wait(std::chrono::milliseconds longest) {
    const auto end = std::chrono::steady_clock::now() + longest;
    for (auto left = longest; left.count() > 0;
         left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now())) {
      std::vector<pollfd> files;
      for (auto& door : doors_) files.push_back({door.file(), POLLIN, 0});
      if (poll(files.data(), files.size(), static_cast<int>(left.count())) <= 0) return;
      for (size_t i = files.size(); i-- > 0;) {
        if (!files[i].revents) continue;
        if (doors_[i].receive()) return;
        // It hangs up on strangers.
        doors_.erase(doors_.begin() + static_cast<ptrdiff_t>(i));
      }
    }
  }

private:
  std::vector<Conversation> doors_;
};

}  // namespace

std::vector<Seen> windows() {
  std::vector<Seen> all;
  for (DWORD process : processesWithWindows()) {
    const std::string bytes = ask(process, Message(static_cast<uint32_t>(Question::kWindows)));
    MessageReader answer(bytes);
    const bool isInFront = answer.number();
    auto own = Seen::read(answer);
    all.insert(isInFront ? all.begin() : all.end(), own.begin(), own.end());
  }
  return all;
}

Look look(uint64_t window) {
  const std::string bytes = ask(processOf(window), Message(static_cast<uint32_t>(Question::kLook), window));
  MessageReader answer(bytes);
  Look look{static_cast<State>(answer.number()), answer.longNumber(), answer.number(), {}};
  auto seen = Seen::read(answer);
  if (!seen.empty()) look.window = std::move(seen[0]);
  return look;
}

std::optional<raster::Picture> picture(uint64_t window) {
  const std::string bytes =
      ask(processOf(window), Message(static_cast<uint32_t>(Question::kPicture), window));
  MessageReader answer(bytes);
  if (static_cast<State>(answer.number()) != State::kRests) return std::nullopt;
  constexpr uint32_t kLargest = 1 << 14;
  const uint32_t width = answer.number(), height = answer.number();
  if (width > kLargest || height > kLargest) return std::nullopt;
  raster::Picture picture({static_cast<int>(width), static_cast<int>(height)});
  for (int y = 0; y < static_cast<int>(height); ++y) {
    auto row = answer.bytes();
    std::memcpy(picture.pixels().row(y), row.data(), std::min<size_t>(row.size(), size_t{width} * 4));
  }
  return picture;
}

void act(uint64_t window, const std::vector<screen::Input>& inputs) {
  Message message(static_cast<uint32_t>(Question::kDo));
  for (auto& input : inputs)
    for (uint32_t part :
         {uint32_t{input.kind}, static_cast<uint32_t>(input.point.x), static_cast<uint32_t>(input.point.y),
          input.key, uint32_t{input.character}, static_cast<uint32_t>(input.wheel), input.time})
      message.add(part);
  ask(processOf(window), message);
}

bool waitUntil(const std::function<bool()>& condition) {
  using namespace std::chrono;
  const auto end = steady_clock::now() + seconds(30);
  if (condition()) return true;
  do {
    // Made before the look, so nothing is missed between the two. What happens outside of windows tells nobody.
    Watch watch;
    if (condition()) return true;
    watch.wait(milliseconds(20));
  } while (steady_clock::now() < end);
  return condition();
}

}  // namespace platform::doors
