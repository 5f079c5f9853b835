#include "platform/gui/screen/x11/X11Screen.h"

#include <signal.h>
#include <xcb/shape.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/gui/screen/x11/Answer.h"
#include "platform/gui/screen/x11/Monitors.h"
#include "platform/include/winuser.h"

namespace platform::screen {
namespace {

using raster::Point;
using raster::Rect;

xcb_screen_t* screenOf(xcb_connection_t* display, int number) {
  auto screens = xcb_setup_roots_iterator(xcb_get_setup(display));
  for (; number > 0 && screens.rem > 1; --number) xcb_screen_next(&screens);
  return screens.data;
}

/// Else a server that goes would end the program with its next request, the one to connect, too. Ignored, the signal
/// would be ignored by all programs that this one starts.
void outliveServer() {
  struct sigaction nothing {};
  nothing.sa_handler = [](int) {};
  nothing.sa_flags = SA_RESTART;
  sigaction(SIGPIPE, &nothing, nullptr);
}

}  // namespace

X11Screen::X11Screen(const raster::Size* wanted)
    : display_(xcb_connect(nullptr, &number_)), isOfWantedSize_(wanted) {
  if (xcb_connection_has_error(display_)) return;
  screen_ = screenOf(display_, number_);
  colours_ = Colours::of(display_, *screen_);
  auto* shapes = xcb_get_extension_data(display_, &xcb_shape_id);
  if (!colours_ || !shapes || !shapes->present) return;
  keyboard_.emplace(display_);
  // New panels, another size, and a focus that nobody has.
  const uint32_t changes =
      XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE;
  xcb_change_window_attributes(display_, screen_->root, XCB_CW_EVENT_MASK, &changes);
  panels_ = atom(display_, "_NET_WORKAREA");
  LockHold hold(lock_);
  if (wanted) {
    const Rect all{0, 0, wanted->width, wanted->height};
    monitors_ = {{all, all}};
    home_ = {(screen_->width_in_pixels - wanted->width) / 2,
             (screen_->height_in_pixels - wanted->height) / 2};
  } else {
    home_ = monitorsOf(display_, screen_->root).front().area.corner();
    findMonitors();
  }
  makeWindow();
  describeWindow();
  makePicture();
  xcb_flush(display_);
}

X11Screen::~X11Screen() {
  xcb_disconnect(display_);
}

void X11Screen::makeWindow() {
  window_ = xcb_generate_id(display_);
  const uint32_t events = XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY |
                          XCB_EVENT_MASK_FOCUS_CHANGE | XCB_EVENT_MASK_POINTER_MOTION |
                          XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW |
                          XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
                          XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE;
  const uint32_t values[] = {XCB_GRAVITY_NORTH_WEST, events};
  xcb_create_window(display_, XCB_COPY_FROM_PARENT, window_, screen_->root, 0, 0, 1, 1, 0,
                    XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                    XCB_CW_BIT_GRAVITY | XCB_CW_EVENT_MASK, values);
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
}

// The place and size are the person's own wish: no manager shall find better ones, nor offer to maximise the window.
void X11Screen::describeSize(uint32_t width, uint32_t height) {
  constexpr uint32_t kPlaceAndSize = 3, kSmallest = 16, kLargest = 32;
  const uint32_t hints[18] = {kPlaceAndSize | kSmallest | kLargest, 0, 0, 0, 0, width, height, width, height};
  xcb_change_property(display_, XCB_PROP_MODE_REPLACE, window_, XCB_ATOM_WM_NORMAL_HINTS,
                      XCB_ATOM_WM_SIZE_HINTS, 32, std::size(hints), hints);
}

std::vector<Monitor> X11Screen::monitors() const {
  LockHold hold(lock_);
  return monitors_;
}

void X11Screen::findMonitors() {
  monitors_ = monitorsOf(display_, screen_->root);
  for (auto& [area, free] : monitors_) {
    area = area + (Point{} - home_);
    free = free + (Point{} - home_);
  }
}

/// When the display has another size, with what is there already.
void X11Screen::makePicture() {
  const Rect area = around(monitors_);
  if (area == pictured_) return;
  const xcb_pixmap_t old = std::exchange(picture_, xcb_generate_id(display_));
  const Rect before = std::exchange(pictured_, area);
  xcb_create_pixmap(display_, screen_->root_depth, picture_, window_, static_cast<uint16_t>(area.width()),
                    static_cast<uint16_t>(area.height()));
  if (!old) return;
  const Point way = before.corner() - area.corner();
  xcb_copy_area(display_, old, picture_, brush_, 0, 0, static_cast<int16_t>(way.x),
                static_cast<int16_t>(way.y), static_cast<uint16_t>(before.width()),
                static_cast<uint16_t>(before.height()));
  xcb_free_pixmap(display_, old);
}

void X11Screen::show(const Scene& scene) {
  LockHold hold(lock_);
  for (auto& piece : scene.pieces) store(piece);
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
  const auto& [width, height] = piece.pixels.size;
  const Point corner = piece.corner - pictured_.corner();
  // The header of the request counts, too.
  const size_t room = size_t{xcb_get_maximum_request_length(display_)} * 4 - 64;
  const int rowsAtOnce = static_cast<int>(std::clamp<size_t>(room / colours_->rowBytes(width), 1, 1 << 14));
  std::vector<std::byte> rows;
  for (int y = 0; y < height; y += rowsAtOnce) {
    const int count = std::min(rowsAtOnce, height - y);
    rows.clear();
    for (int i = y; i < y + count; ++i) colours_->addRow(piece.pixels.row(i), width, rows);
    xcb_put_image(display_, XCB_IMAGE_FORMAT_Z_PIXMAP, picture_, brush_, static_cast<uint16_t>(width),
                  static_cast<uint16_t>(count), static_cast<int16_t>(corner.x),
                  static_cast<int16_t>(corner.y + y), 0, screen_->root_depth,
                  static_cast<uint32_t>(rows.size()), reinterpret_cast<const uint8_t*>(rows.data()));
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
    const Point corner = home_ + now.corner();
    const uint32_t values[] = {static_cast<uint32_t>(corner.x), static_cast<uint32_t>(corner.y),
                               static_cast<uint32_t>(now.width()), static_cast<uint32_t>(now.height())};
    describeSize(values[2], values[3]);
    lastMove_ = xcb_configure_window(display_, window_,
                                     XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH |
                                         XCB_CONFIG_WINDOW_HEIGHT,
                                     values)
                    .sequence;
    patience_ = kMostWhiles;
  }
  if (!wasThere) xcb_map_window(display_, window_);
}

void X11Screen::copyToWindow(const Rect& area) {
  const Point from = area.corner() - pictured_.corner(), to = area.corner() - outline_.bounds().corner();
  xcb_copy_area(display_, picture_, window_, brush_, static_cast<int16_t>(from.x),
                static_cast<int16_t>(from.y), static_cast<int16_t>(to.x), static_cast<int16_t>(to.y),
                static_cast<uint16_t>(area.width()), static_cast<uint16_t>(area.height()));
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
    Answer<xcb_generic_event_t> event(mayHaveMoved_ ? waitAWhile() : xcb_wait_for_event(display_));
    if (event)
      take(*event);
    else if (!mayHaveMoved_)
      return std::nullopt;
    else if (!isOnItsWay())
      follow();
  }
  Input input = inputs_.front();
  inputs_.pop_front();
  return input;
}

}  // namespace platform::screen

extern "C" __attribute__((visibility("default"))) platform::screen::Screen* openScreen(
    const platform::raster::Size* wanted) {
  platform::screen::outliveServer();
  auto screen = std::make_unique<platform::screen::X11Screen>(wanted);
  return screen->isOpen() ? screen.release() : nullptr;
}
