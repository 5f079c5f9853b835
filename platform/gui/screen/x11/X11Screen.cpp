#include "platform/gui/screen/x11/X11Screen.h"

#include <xcb/shape.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <vector>

#include "platform/include/winuser.h"

namespace platform::screen {
namespace {

using raster::Point;
using raster::Rect;

struct Freed {
  void operator()(void* answer) const { std::free(answer); }
};
template <class T>
using Answer = std::unique_ptr<T, Freed>;

xcb_screen_t* screenOf(xcb_connection_t* display, int number) {
  auto screens = xcb_setup_roots_iterator(xcb_get_setup(display));
  for (; number > 0 && screens.rem > 1; --number) xcb_screen_next(&screens);
  return screens.data;
}

// The order in which the raster core keeps pictures, which goes to the server as it is.
bool hasOurColours(xcb_connection_t* display, const xcb_screen_t& screen) {
  if (screen.root_depth != 24 || xcb_get_setup(display)->image_byte_order != XCB_IMAGE_ORDER_LSB_FIRST)
    return false;
  for (auto depth = xcb_screen_allowed_depths_iterator(&screen); depth.rem; xcb_depth_next(&depth))
    for (auto visual = xcb_depth_visuals_iterator(depth.data); visual.rem; xcb_visualtype_next(&visual))
      if (visual.data->visual_id == screen.root_visual)
        return visual.data->red_mask == 0xFF0000 && visual.data->blue_mask == 0xFF;
  return false;
}

xcb_atom_t atom(xcb_connection_t* display, const char* name) {
  auto request = xcb_intern_atom(display, 0, static_cast<uint16_t>(std::strlen(name)), name);
  Answer<xcb_intern_atom_reply_t> answer(xcb_intern_atom_reply(display, request, nullptr));
  return answer ? answer->atom : xcb_atom_t{XCB_ATOM_NONE};
}

}  // namespace

X11Screen::X11Screen(raster::Size size) : display_(xcb_connect(nullptr, &number_)), size_(size) {
  if (xcb_connection_has_error(display_)) return;
  screen_ = screenOf(display_, number_);
  if (!hasOurColours(display_, *screen_)) return;
  auto* shapes = xcb_get_extension_data(display_, &xcb_shape_id);
  if (!shapes || !shapes->present) return;
  origin_ = {(screen_->width_in_pixels - size_.width) / 2, (screen_->height_in_pixels - size_.height) / 2};
  keyboard_.emplace(display_);
  makeWindow();
  describeWindow();
  xcb_flush(display_);
}

X11Screen::~X11Screen() {
  xcb_disconnect(display_);
}

void X11Screen::makeWindow() {
  window_ = xcb_generate_id(display_);
  const uint32_t events = XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY |
                          XCB_EVENT_MASK_FOCUS_CHANGE | XCB_EVENT_MASK_POINTER_MOTION |
                          XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
                          XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE;
  const uint32_t values[] = {XCB_GRAVITY_NORTH_WEST, events};
  xcb_create_window(display_, XCB_COPY_FROM_PARENT, window_, screen_->root, 0, 0, 1, 1, 0,
                    XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                    XCB_CW_BIT_GRAVITY | XCB_CW_EVENT_MASK, values);
  picture_ = xcb_generate_id(display_);
  xcb_create_pixmap(display_, screen_->root_depth, picture_, window_, static_cast<uint16_t>(size_.width),
                    static_cast<uint16_t>(size_.height));
  brush_ = xcb_generate_id(display_);
  const uint32_t kNoEvents = 0;
  xcb_create_gc(display_, brush_, window_, XCB_GC_GRAPHICS_EXPOSURES, &kNoEvents);
}

// For the window manager.
void X11Screen::describeWindow() {
  auto set = [&](xcb_atom_t name, xcb_atom_t type, std::initializer_list<uint32_t> values) {
    xcb_change_property(display_, XCB_PROP_MODE_REPLACE, window_, name, type, 32,
                        static_cast<uint32_t>(values.size()), values.begin());
  };
  closing_ = atom(display_, "WM_DELETE_WINDOW");
  set(atom(display_, "WM_PROTOCOLS"), XCB_ATOM_ATOM, {closing_});
  const xcb_atom_t hints = atom(display_, "_MOTIF_WM_HINTS");
  constexpr uint32_t kDecorations = 2;
  set(hints, hints, {kDecorations, 0, 0, 0, 0});
  // The place and size are the person's own wish: no manager shall find better ones.
  constexpr uint32_t kPlaceAndSize = 3;
  set(XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS,
      {kPlaceAndSize, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0});
}

void X11Screen::show(const Scene& scene) {
  for (auto& piece : scene.pieces) store(piece);
  LockHold hold(lock_);
  if (scene.title != title_) {
    title_ = scene.title;
    for (const char* name : {"_NET_WM_NAME", "WM_NAME"})
      xcb_change_property(display_, XCB_PROP_MODE_REPLACE, window_, atom(display_, name),
                          atom(display_, "UTF8_STRING"), 8, static_cast<uint32_t>(title_.size()),
                          title_.data());
  }
  if (scene.outline != outline_) {
    place(scene.outline);
    copyToWindow(outline_.bounds());
  }
  for (auto& piece : scene.pieces)
    copyToWindow(Rect{0, 0, piece.pixels.size.width, piece.pixels.size.height} + piece.corner);
  xcb_flush(display_);
}

void X11Screen::store(const Piece& piece) {
  const auto& pixels = piece.pixels;
  const size_t row = static_cast<size_t>(pixels.size.width) * 4;
  // The header of the request counts, too.
  const size_t room = size_t{xcb_get_maximum_request_length(display_)} * 4 - 64;
  const int rowsAtOnce = static_cast<int>(std::clamp<size_t>(room / row, 1, 1 << 14));
  std::vector<std::byte> rows;
  for (int y = 0; y < pixels.size.height; y += rowsAtOnce) {
    const int count = std::min(rowsAtOnce, pixels.size.height - y);
    rows.clear();
    for (int i = y; i < y + count; ++i) rows.insert(rows.end(), pixels.row(i), pixels.row(i) + row);
    xcb_put_image(display_, XCB_IMAGE_FORMAT_Z_PIXMAP, picture_, brush_,
                  static_cast<uint16_t>(pixels.size.width), static_cast<uint16_t>(count),
                  static_cast<int16_t>(piece.corner.x), static_cast<int16_t>(piece.corner.y + y), 0,
                  screen_->root_depth, static_cast<uint32_t>(rows.size()),
                  reinterpret_cast<const uint8_t*>(rows.data()));
  }
}

void X11Screen::place(const raster::Region& outline) {
  const bool wasThere = !outline_.isEmpty();
  const Rect before = outline_.bounds(), now = outline.bounds();
  outline_ = outline;
  if (outline.isEmpty()) {
    xcb_unmap_window(display_, window_);
    return;
  }
  std::vector<xcb_rectangle_t> parts;
  for (const Rect& part : outline.rects())
    parts.push_back({static_cast<int16_t>(part.left - now.left), static_cast<int16_t>(part.top - now.top),
                     static_cast<uint16_t>(part.width()), static_cast<uint16_t>(part.height())});
  xcb_shape_rectangles(display_, XCB_SHAPE_SO_SET, XCB_SHAPE_SK_BOUNDING, XCB_CLIP_ORDERING_YX_BANDED,
                       window_, 0, 0, static_cast<uint32_t>(parts.size()), parts.data());
  if (!wasThere || before != now) {
    const Point corner = origin_ + now.corner();
    const uint32_t values[] = {static_cast<uint32_t>(corner.x), static_cast<uint32_t>(corner.y),
                               static_cast<uint32_t>(now.width()), static_cast<uint32_t>(now.height())};
    lastMove_ = xcb_configure_window(display_, window_,
                                     XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH |
                                         XCB_CONFIG_WINDOW_HEIGHT,
                                     values)
                    .sequence;
  }
  if (!wasThere) xcb_map_window(display_, window_);
}

void X11Screen::copyToWindow(const Rect& area) {
  const Point corner = outline_.bounds().corner();
  xcb_copy_area(display_, picture_, window_, brush_, static_cast<int16_t>(area.left),
                static_cast<int16_t>(area.top), static_cast<int16_t>(area.left - corner.x),
                static_cast<int16_t>(area.top - corner.y), static_cast<uint16_t>(area.width()),
                static_cast<uint16_t>(area.height()));
}

void X11Screen::setPointer(Pointer pointer) {
  // Their places in the font that every server has.
  constexpr uint16_t kGlyphs[] = {0, 68, 152, 60, 34, 150, 52, 108, 116, 14, 12, 92};
  const auto glyph = kGlyphs[static_cast<uint32_t>(pointer)];
  const xcb_cursor_t cursor = xcb_generate_id(display_);
  if (pointer == Pointer::kNone) {
    const xcb_pixmap_t empty = xcb_generate_id(display_);
    xcb_create_pixmap(display_, 1, empty, window_, 1, 1);
    const xcb_gcontext_t eraser = xcb_generate_id(display_);
    const uint32_t kNothing = 0;
    xcb_create_gc(display_, eraser, empty, XCB_GC_FOREGROUND, &kNothing);
    const xcb_rectangle_t all{0, 0, 1, 1};
    xcb_poly_fill_rectangle(display_, empty, eraser, 1, &all);
    xcb_create_cursor(display_, cursor, empty, empty, 0, 0, 0, 0, 0, 0, 0, 0);
    xcb_free_gc(display_, eraser);
    xcb_free_pixmap(display_, empty);
  } else {
    const xcb_font_t font = xcb_generate_id(display_);
    xcb_open_font(display_, font, 6, "cursor");
    constexpr uint16_t kWhite = 0xFFFF;
    // Behind each shape stands its mask.
    xcb_create_glyph_cursor(display_, cursor, font, font, glyph, glyph + 1, 0, 0, 0, kWhite, kWhite, kWhite);
    xcb_close_font(display_, font);
  }
  xcb_change_window_attributes(display_, window_, XCB_CW_CURSOR, &cursor);
  xcb_free_cursor(display_, cursor);
  xcb_flush(display_);
}

std::optional<Input> X11Screen::next() {
  while (inputs_.empty()) {
    Answer<xcb_generic_event_t> event(xcb_wait_for_event(display_));
    if (!event) return std::nullopt;
    take(*event);
  }
  Input input = inputs_.front();
  inputs_.pop_front();
  return input;
}

}  // namespace platform::screen

extern "C" __attribute__((visibility("default"))) platform::screen::Screen* openScreen(
    platform::raster::Size size) {
  auto screen = std::make_unique<platform::screen::X11Screen>(size);
  return screen->isOpen() ? screen.release() : nullptr;
}
