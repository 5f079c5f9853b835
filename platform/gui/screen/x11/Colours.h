#pragma once
#include <xcb/xcb.h>

#include <optional>
#include <vector>

#include "platform/gui/raster/Pixels.h"

namespace platform::screen {

/// How a display keeps its pixels: some have 16 bits for one, others 10 for each colour.
class Colours {
public:
  /// Nothing for one with a table of colours.
  static std::optional<Colours> of(xcb_connection_t* display, const xcb_screen_t& screen);

  size_t rowBytes(int width) const { return (static_cast<size_t>(width) * bytes_ + 3) / 4 * 4; }
  /// The picture's pixels have 32 bits.
  void addRow(const std::byte* row, int width, std::vector<std::byte>& to) const;

private:
  struct Part {
    int shift, bits;
  };
  static Part partOf(uint32_t mask);

  Part red_, green_, blue_;
  size_t bytes_;
  bool isHighestFirst_;
  bool isOurs_;  // as the raster core keeps pictures, which goes to the server as it is
};

}  // namespace platform::screen
