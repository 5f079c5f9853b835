#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Inner.h"
#include "platform/gui/raster/Shapes.h"

namespace platform {
class Message;
class MessageReader;
}  // namespace platform

namespace platform::screen {

/// A window or control as a person sees it, with all that lies in it. Areas lie on the computer's screen.
struct PLATFORM_INNER Seen {
  enum State : uint32_t {
    kVisible = 1,
    kEnabled = 2,
    kActive = 4,
    kFocused = 8,
    kChecked = 0x10,
    kDefault = 0x20,  // pressed by Enter
    kCut = 0x40,      // it has no room for its whole text
    kGround = 0x80,   // others may lie on it: the box around a group, a frame, tabs
  };
  /// Of a list, a combo box or a tab control.
  struct Row {
    std::string text;  // columns with " | " between them
    raster::Rect area;
    uint32_t isChosen;
  };

  uint64_t window = 0;  // its handle
  uint32_t id = 0;
  uint32_t states = 0;
  std::string className, text;
  raster::Rect area;
  raster::Rect inside;  // without the frame
  std::vector<Row> rows;
  std::vector<Seen> children;  // the topmost first

  bool is(State state) const { return states & state; }

  // How it travels from process to process. What comes may be from anybody: damaged texts give less, never trouble.
  static void write(Message& message, const std::vector<Seen>& windows);
  static std::vector<Seen> read(MessageReader& message);
};

}  // namespace platform::screen
