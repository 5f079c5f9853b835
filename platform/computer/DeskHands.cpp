// What a person does in a window.

#include <algorithm>
#include <atomic>
#include <random>

#include "platform/computer/DeskDoors.h"
#include "platform/computer/DeskFailure.h"
#include "platform/computer/DeskKeys.h"
#include "platform/computer/DeskWindow.h"
#include "platform/include/commctrl.h"
#include "platform/include/winuser.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

using raster::Point;
using raster::Rect;
using screen::Input;
using screen::Seen;

/// Far from that of any click before, also of another program's: two clicks are never taken for a double one.
uint32_t newMoment() {
  // The random start keeps processes apart, the atomic step threads. A call returns a time 10,000
  // later than the call before it; the unsigned sum may wrap.
  static std::atomic<uint32_t> last = std::random_device()();
  return last += 10'000;
}

// The presses and releases of one call bear the same time. With times = 2 that makes a move and
// two pairs of press and release with no time between them, which is a double click; separate
// calls lie 10,000 apart.
std::vector<Input> clickInputs(Point at, int button, int times) {
  std::vector<Input> inputs = {{.kind = Input::kMove, .point = at}};
  const uint32_t moment = newMoment();
  for (; times > 0; --times)
    for (auto kind : {Input::kPress, Input::kRelease})
      inputs.push_back({.kind = kind, .point = at, .key = static_cast<uint32_t>(button), .time = moment});
  return inputs;
}

Point middle(const Rect& area) {
  return {(area.left + area.right) / 2, (area.top + area.bottom) / 2};
}

std::string firstColumn(const std::string& row) {
  return row.substr(0, row.find(" | "));
}

}  // namespace

// The place that is checked is the control's middle, the point at which click and hover then aim.
// The result is a snapshot and does not follow a control that moves later.
Seen DeskWindow::findToTouch(const ControlName& control) const {
  Seen found = find(control);
  expectInSight(middle(found.area));
  if (!found.is(Seen::kVisible))
    failAtDesk("nobody can reach what \"" + name_ + "\" hides: " + found.text + " (" +
               std::to_string(static_cast<int>(found.id)) + ")");
  return found;
}

// Whoever lies above it would be clicked instead.
void DeskWindow::expectInSight(Point at) const {
  // The windows come front first, so the walk ends at this window and does not examine what lies
  // behind it. Those whose handles differ above the low 16 bits do not count, nor does a tooltip.
  for (auto& window : doors::windows()) {
    if (window.window == handle_) return;
    const bool isOfSameProcess = window.window >> 16 == handle_ >> 16;
    if (isOfSameProcess && window.area.contains(at) && foldCase(window.className) != TOOLTIPS_CLASSA)
      failAtDesk("\"" + window.text + "\" hides that place of \"" + name_ + "\"");
  }
}

// Settling after the inputs lets the next call find the window as they have left it. A window that
// closes because of them is no failure here, since settle accepts that.
void DeskWindow::act(const std::vector<Input>& inputs) {
  doors::act(handle_, inputs);
  settle();
}

Point DeskWindow::onScreen(int x, int y) const {
  return look().area.corner() + Point{x, y};
}

DeskWindow& DeskWindow::click(const ControlName& control) {
  act(clickInputs(middle(findToTouch(control).area), VK_LBUTTON, 1));
  return *this;
}

DeskWindow& DeskWindow::doubleClick(const ControlName& control) {
  act(clickInputs(middle(findToTouch(control).area), VK_LBUTTON, 2));
  return *this;
}

DeskWindow& DeskWindow::rightClick(const ControlName& control) {
  act(clickInputs(middle(findToTouch(control).area), VK_RBUTTON, 1));
  return *this;
}

// Goes to doors directly, because look, findToTouch and act would wait for a thread that is still
// busy. Nothing checks here whether the control is visible or covered; a missing one still fails.
DeskWindow& DeskWindow::clickNow(const ControlName& control) {
  const Seen found = find(doors::look(handle_).window, control);
  doors::act(handle_, clickInputs(middle(found.area), VK_LBUTTON, 1));
  return *this;
}

DeskWindow& DeskWindow::clickAt(int x, int y) {
  act(clickInputs(onScreen(x, y), VK_LBUTTON, 1));
  return *this;
}

DeskWindow& DeskWindow::press(int x, int y) {
  const Point at = onScreen(x, y);
  act({{.kind = Input::kMove, .point = at},
       {.kind = Input::kPress, .point = at, .key = VK_LBUTTON, .time = newMoment()}});
  return *this;
}

// The move comes before the release, so that after a press elsewhere the pointer travels with the
// button down, as in dragging.
DeskWindow& DeskWindow::release(int x, int y) {
  const Point at = onScreen(x, y);
  act({{.kind = Input::kMove, .point = at}, {.kind = Input::kRelease, .point = at, .key = VK_LBUTTON}});
  return *this;
}

DeskWindow& DeskWindow::hover(const ControlName& control) {
  act({{.kind = Input::kMove, .point = middle(findToTouch(control).area)}});
  return *this;
}

DeskWindow& DeskWindow::hoverAt(int x, int y) {
  act({{.kind = Input::kMove, .point = onScreen(x, y)}});
  return *this;
}

DeskWindow& DeskWindow::type(const ControlName& control, const std::string& text) {
  const Seen field = findToTouch(control);
  if (!field.is(Seen::kEnabled)) failAtDesk("nobody can type into what \"" + name_ + "\" has disabled");
  // Near its beginning, where an address has its first part.
  constexpr int kInside = 8;
  // A field with left 60, top 40 and bottom 60 is clicked at (68, 50). The click has to come
  // first, as the keys go where the focus is.
  act(clickInputs({field.area.left + kInside, middle(field.area).y}, VK_LBUTTON, 1));
  key("Home").key("Shift+End");
  // Typing nothing would leave the selected text in place, so an empty text needs Delete.
  return text.empty() ? key("Delete") : type(text);
}

DeskWindow& DeskWindow::type(const std::string& text) {
  for (char character : text) doors::act(handle_, typeCharacter(character));
  settle();
  return *this;
}

DeskWindow& DeskWindow::key(const std::string& name) {
  const auto inputs = pressKeys(name);
  if (inputs.empty()) failAtDesk("no key is called " + name);
  act(inputs);
  return *this;
}

DeskWindow& DeskWindow::choose(const ControlName& control, const std::string& row) {
  Seen list = findToTouch(control);
  if (foldCase(list.className) == "combobox") {
    constexpr int kArrow = 8;
    // The click falls on the arrow, eight pixels in from the right and top edges. From here on the
    // rows are those of the window that opens, not those of the combo box.
    act(clickInputs({list.area.right - kArrow, list.area.top + kArrow}, VK_LBUTTON, 1));
    list = openList();
  }
  // "a.txt" matches the row "a.txt | 12 KB" as well as a row that is just "a.txt".
  auto isWanted = [&](const Seen::Row& candidate) {
    return candidate.text == row || firstColumn(candidate.text) == row;
  };
  for (int turns = 0;; ++turns) {
    auto found = std::ranges::find_if(list.rows, isWanted);
    if (found == list.rows.end()) failAtDesk("there is no row \"" + row + "\" to choose");
    // A row that the list's edge cuts loses height in the intersection, so it is scrolled further
    // before it is clicked.
    const Rect seen = found->area & list.inside;
    if (seen.height() == found->area.height()) {
      act(clickInputs(middle(seen), VK_LBUTTON, 1));
      return *this;
    }
    // Ends the loop for a list that does not scroll: with five rows the wheel turns six times,
    // then the choice fails.
    if (turns > static_cast<int>(list.rows.size()))
      failAtDesk("the row \"" + row + "\" does not come into sight");
    const int wheel = found->area.top < list.inside.top ? WHEEL_DELTA : -WHEEL_DELTA;
    act({{.kind = Input::kWheel, .point = middle(list.inside), .wheel = wheel}});
    // Scrolling moves the rows, so their areas must be read anew before the next comparison.
    list = DeskWindow(list.window, "the list").look();
  }
}

// An opened list is a top-level window of its own, so it is sought among windows() and not among
// the children. It may take a moment to appear, hence the wait.
Seen DeskWindow::openList() const {
  uint64_t list = 0;
  const bool isOpen = doors::waitUntil([&] {
    for (auto& window : doors::windows())
      if (foldCase(window.className) == "combolbox") list = window.window;
    return list != 0;
  });
  if (!isOpen) failAtDesk("the list does not open");
  return DeskWindow(list, "the list").look();
}

// With the window's right edge at 300 and its top at 100, the click falls at (287, 112). The
// window may still refuse to close; isGone tells.
DeskWindow& DeskWindow::close() {
  const Seen window = look();
  // In the caption's upper right corner.
  const Point box{window.area.right - 3 - 2 - 8, window.area.top + 3 + 2 + 7};
  act(clickInputs(box, VK_LBUTTON, 1));
  return *this;
}

}  // namespace platform
