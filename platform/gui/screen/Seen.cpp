#include "platform/gui/screen/Seen.h"

#include "platform/sockets/Message.h"

namespace platform::screen {
namespace {

// Both ends go through the same list of members.
template <class Way, class Window>
void travel(Way& way, Window& seen) requires std::is_same_v<std::remove_const_t<Window>, Seen> {
  way(seen.window, seen.id, seen.states, seen.className, seen.text, seen.area, seen.inside, seen.rows,
      seen.children);
}
template <class Way, class Line>
void travel(Way& way, Line& row) requires std::is_same_v<std::remove_const_t<Line>, Seen::Row> {
  way(row.text, row.area, row.isChosen);
}

struct Writer {
  Message& message;

  template <class... Members>
  void operator()(const Members&... members) {
    (add(members), ...);
  }
  void add(uint32_t number) { message.add(number); }
  void add(uint64_t number) { message.add(number); }
  void add(const std::string& text) { message.add(std::string_view(text)); }
  void add(const raster::Rect& rect) {
    for (int side : {rect.left, rect.top, rect.right, rect.bottom}) message.add(static_cast<uint32_t>(side));
  }
  template <class Item>
  void add(const std::vector<Item>& items) {
    message.add(static_cast<uint32_t>(items.size()));
    for (auto& item : items) travel(*this, item);
  }
};

struct Reader {
  // Controls lie in dialogs in pages in sheets: nobody's go deeper.
  static constexpr int kDeepest = 50;

  MessageReader& message;
  int depth = 0;

  template <class... Members>
  void operator()(Members&... members) {
    (take(members), ...);
  }
  void take(uint32_t& number) { number = message.number(); }
  void take(uint64_t& number) { number = message.longNumber(); }
  void take(std::string& text) { text = message.text(); }
  void take(raster::Rect& rect) {
    for (int* side : {&rect.left, &rect.top, &rect.right, &rect.bottom})
      *side = static_cast<int>(message.number());
  }
  template <class Item>
  void take(std::vector<Item>& items) {
    ++depth;
    for (uint32_t count = message.number(); count > 0 && depth <= kDeepest && !message.isAtEnd(); --count)
      travel(*this, items.emplace_back());
    --depth;
  }
};

}  // namespace

void Seen::write(Message& message, const std::vector<Seen>& windows) {
  Writer{message}.add(windows);
}

std::vector<Seen> Seen::read(MessageReader& message) {
  std::vector<Seen> windows;
  Reader{message}.take(windows);
  return windows;
}

}  // namespace platform::screen
