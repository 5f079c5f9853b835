#include "platform/gui/screen/x11/Colours.h"

#include <bit>
#include <cstring>

namespace platform::screen {

Colours::Part Colours::partOf(uint32_t mask) {
  return {std::countr_zero(mask), std::popcount(mask)};
}

std::optional<Colours> Colours::of(xcb_connection_t* display, const xcb_screen_t& screen) {
  const xcb_setup_t* setup = xcb_get_setup(display);
  Colours colours{};
  for (auto format = xcb_setup_pixmap_formats_iterator(setup); format.rem; xcb_format_next(&format))
    if (format.data->depth == screen.root_depth) colours.bytes_ = format.data->bits_per_pixel / 8;
  const xcb_visualtype_t* visual = nullptr;
  for (auto depth = xcb_screen_allowed_depths_iterator(&screen); depth.rem; xcb_depth_next(&depth))
    for (auto next = xcb_depth_visuals_iterator(depth.data); next.rem; xcb_visualtype_next(&next))
      if (next.data->visual_id == screen.root_visual) visual = next.data;
  if (!visual || visual->_class != XCB_VISUAL_CLASS_TRUE_COLOR || colours.bytes_ < 2) return {};
  colours.red_ = partOf(visual->red_mask);
  colours.green_ = partOf(visual->green_mask);
  colours.blue_ = partOf(visual->blue_mask);
  colours.isHighestFirst_ = setup->image_byte_order == XCB_IMAGE_ORDER_MSB_FIRST;
  colours.isOurs_ = colours.bytes_ == 4 && !colours.isHighestFirst_ && visual->red_mask == 0xFF0000 &&
                    visual->green_mask == 0xFF00 && visual->blue_mask == 0xFF;
  return colours;
}

void Colours::addRow(const std::byte* row, int width, std::vector<std::byte>& to) const {
  const size_t begin = to.size();
  to.resize(begin + rowBytes(width));
  if (isOurs_) {
    std::memcpy(&to[begin], row, rowBytes(width));
    return;
  }
  const auto as = [](uint32_t value, Part part) {
    // White is all ones, however many there are.
    return (part.bits <= 8 ? value >> (8 - part.bits) : value << (part.bits - 8) | value >> (16 - part.bits))
           << part.shift;
  };
  for (int x = 0; x < width; ++x) {
    raster::Colour colour;
    std::memcpy(&colour, row + size_t{4} * x, sizeof colour);
    const uint32_t pixel =
        as(colour >> 16 & 0xFF, red_) | as(colour >> 8 & 0xFF, green_) | as(colour & 0xFF, blue_);
    for (size_t i = 0; i < bytes_; ++i)
      to[begin + x * bytes_ + i] =
          static_cast<std::byte>(pixel >> 8 * (isHighestFirst_ ? bytes_ - 1 - i : i));
  }
}

}  // namespace platform::screen
