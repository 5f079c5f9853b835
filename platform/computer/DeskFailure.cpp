/*
 * Turns the windows that doors reports into text and into one picture, and ends a failing step
 * with both. listWindows goes through the top-level windows from front to back and has list print
 * them with their controls, indented by depth; savePicture paints the windows in the opposite
 * order. failAtDesk calls both and then throws Desk::Missing, whose message holds the caller's
 * sentence, the picture's path and the listing.
 */
#include "platform/computer/DeskFailure.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <ranges>
#include <sstream>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"
#include "platform/computer/DeskDoors.h"
#include "platform/gui/raster/Draw.h"
#include "platform/gui/raster/Png.h"
#include "platform/include/winuser.h"

namespace platform {
namespace {

using screen::Seen;

// A word is printed when the presence of the state equals isSet: a control without kEnabled gets
// "disabled", one that has it gets no word for it.
constexpr struct {
  Seen::State state;
  bool isSet;
  const char* word;
} kWords[] = {{Seen::kVisible, false, "hidden"}, {Seen::kEnabled, false, "disabled"},
              {Seen::kActive, true, "active"},   {Seen::kFocused, true, "focused"},
              {Seen::kChecked, true, "checked"}, {Seen::kDefault, true, "default"},
              {Seen::kCut, true, "cut off"}};

constexpr struct {
  uint32_t number;
  const char* name;
} kMessages[] = {
#define MESSAGE(number, name, parameters) {number, #name},
#include "platform/include/winuser/messages.def"
};

// Searches depth first, the window itself included. The result points into the argument and lives
// no longer than that.
const Seen* findIn(const Seen& window, uint64_t handle) {
  if (window.window == handle) return &window;
  for (auto& child : window.children)
    if (const Seen* found = findIn(child, handle)) return found;
  return nullptr;
}

/// " on WM_COMMAND for 1103 #32770"
std::string workOf(const doors::Look& look) {
  if (!look.message) return "";
  std::ostringstream out;
  auto known = std::ranges::find(kMessages, look.message, [](auto& message) { return message.number; });
  out << " on ";
  if (known != std::end(kMessages))
    out << known->name;
  else
    out << "message " << std::hex << std::showbase << look.message << std::dec;
  if (const Seen* receiver = findIn(look.window, look.receiver))
    out << " for " << static_cast<int>(receiver->id) << " " << receiver->className;
  return out.str();
}

void list(std::ostream& out, const Seen& seen, raster::Point corner, const std::string& indent) {
  out << indent;
  if (!indent.empty()) out << static_cast<int>(seen.id) << " " << seen.className << " ";
  // The corner of the top-level window is passed down unchanged, so a control at (110, 150) on the
  // screen, in a window at (100, 100), is listed at (10, 50).
  const raster::Rect area = seen.area + (raster::Point{} - corner);
  out << '"' << seen.text << "\" " << Area{area.left, area.top, area.width(), area.height()};
  for (auto& word : kWords)
    if (seen.is(word.state) == word.isSet) out << ", " << word.word;
  out << "\n";
  // A page that does not show has nothing to tell.
  if (!seen.is(Seen::kVisible)) return;
  for (auto& row : seen.rows) out << indent << (row.isChosen ? "  > " : "  - ") << row.text << "\n";
  for (auto& child : seen.children) list(out, child, corner, indent + "  ");
}

}  // namespace

std::string listWindows() {
  std::ostringstream out;
  for (auto& window : doors::windows()) {
    auto look = doors::look(window.window);
    if (look.state == screen::State::kGone) continue;
    // A look may come back without a window in it. The entry from windows() then takes its place,
    // so that the line still has an area and states.
    if (!look.window.window) look.window = window;
    look.window.text = window.text;
    list(out, look.window, look.window.area.corner(), "");
    if (look.state == screen::State::kWorks) out << "  its thread works" << workOf(look) << "\n";
  }
  return out.str();
}

void savePicture(const std::string& file) {
  raster::Picture all({GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)});
  const auto& pixels = all.pixels();
  const raster::Region everywhere(pixels.area());
  constexpr raster::Colour kBehindWindows = 0x3A6EA5;
  raster::fill({pixels, everywhere}, pixels.area(), kBehindWindows);
  // From back to front, so that a window paints over those it covers. One without a picture is
  // left out.
  for (auto& window : doors::windows() | std::views::reverse)
    if (auto picture = doors::picture(window.window))
      raster::copy({pixels, everywhere}, window.area, picture->pixels());
  if (!raster::savePng(pixels, file)) throw std::runtime_error("cannot write " + file);
}

void failAtDesk(const std::string& sentence) {
  const std::string windows = listWindows(), program = std::filesystem::read_symlink("/proc/self/exe").stem();
  // The name depends on the program alone, so a later failure of the same program replaces the
  // picture.
  const auto file = Computer::built("pictures/missing in " + program + ".png");
  std::filesystem::create_directories(file.parent_path());
  savePicture(file);
  throw Desk::Missing(sentence + "; there " +
                      (windows.empty() ? "is none.\n" : "are, as in " + file.string() + ":\n") + windows);
}

}  // namespace platform
