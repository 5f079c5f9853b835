#pragma once
// Where the windows of a process are seen, and from where a person moves the mouse and presses keys:
//
//   none        nobody sees them; tests drive them through Desk
//   png:FOLDER  a picture of them in that folder, under the title of the one in front
//   x11         the display; in a library of its own, for programs that show nothing start faster without
//
// WINSCREEN chooses. Without it the display is taken when there is one (DISPLAY). A screen knows neither windows nor
// messages: Stage.h stands between.

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/gui/raster/Pixels.h"
#include "platform/gui/raster/Region.h"

namespace platform::screen {

/// One thing that a person does. Points lie on the computer's screen.
struct Input {
  enum Kind : uint32_t {
    kMove,
    kPress,  // a button of the mouse
    kRelease,
    kWheel,
    kKeyDown,  // also when it is held and repeats
    kKeyUp,
    kFront,   // this process's windows come before those of all others
    kBehind,  // and no longer
    kMoved,   // all windows together; `point` is the way
    kEnd = kMoved
  };

  Kind kind;
  raster::Point point = {};
  /// VK_LBUTTON, VK_RBUTTON, VK_MBUTTON, or a key's code.
  uint32_t key = 0;
  /// What the keyboard's layout makes of the key and those held with it, in code page 1252; 0 when nothing. Control
  /// with a letter gives 1 to 26.
  uint8_t character = 0;
  /// 120 for each notch away from the person.
  int wheel = 0;
  /// In milliseconds from any moment: two presses shortly after each other are a double click, however late a program
  /// takes them.
  uint32_t time = 0;
};

enum class Pointer : uint32_t {
  kNone,
  kArrow,
  kText,
  kHand,
  kCross,
  kWait,
  kMove,
  kLeftRight,
  kUpDown,
  kFalling,  // from the upper left to the lower right
  kRising,
  kHelp
};

/// A part of the computer's screen. The first one begins at (0, 0), others lie on any side of it.
struct Monitor {
  raster::Rect area;
  raster::Rect free;  // of the desktop's panels, which lie above all windows
};

inline raster::Rect around(std::span<const Monitor> monitors) {
  raster::Rect all = monitors.front().area;
  for (const auto& [area, free] : monitors)
    all = {std::min(all.left, area.left), std::min(all.top, area.top), std::max(all.right, area.right),
           std::max(all.bottom, area.bottom)};
  return all;
}

/// Of a picture of 32 bits. The part must lie in it.
inline raster::Pixels cut(const raster::Pixels& pixels, const raster::Rect& part) {
  return {pixels.row(part.top) + ptrdiff_t{part.left} * 4, pixels.pitch, {part.width(), part.height()}};
}

/// What has changed in a window's picture, and can be seen.
struct Piece {
  raster::Point corner;  // on the computer's screen
  raster::Pixels pixels;
};

/// All windows of the process together.
struct Scene {
  std::span<const Piece> pieces;
  const raster::Region& outline;  // where windows are
  std::string title;              // of the one in front
};

class Screen {
public:
  virtual ~Screen() = default;

  virtual std::vector<Monitor> monitors() const = 0;
  virtual void show(const Scene& scene) = 0;
  virtual void setPointer(Pointer pointer) = 0;
  /// Other programs' windows lie below from now on, and keep the keys.
  virtual void rise() {}
  /// The keys come here, too.
  virtual void takeKeys() {}
  /// Whether somebody may sit there.
  virtual bool hasPerson() const = 0;
  /// What that one does next. Waits for it, on a thread of its own. Nothing: the screen has gone.
  virtual std::optional<Input> next() = 0;
};

}  // namespace platform::screen
