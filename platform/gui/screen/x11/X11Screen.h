#pragma once
#include <xcb/xcb.h>

#include <deque>
#include <set>

#include "platform/base/Lock.h"
#include "platform/gui/screen/Screen.h"
#include "platform/gui/screen/x11/Keyboard.h"

namespace platform::screen {

/// The display, on which a process has one window without a frame: cut out around all its visible windows, and moved as
/// they move. So other programs show between them, and menus keep their outline. What it shows lies at the server, in a
/// picture as large as the computer's screen, from which uncovered places come back without anybody's help.
///
/// The computer's screen lies in the middle of the display, or where a window manager has put its windows.
class X11Screen : public Screen {
public:
  /// Not open when there is no display, or one that refuses.
  explicit X11Screen(raster::Size size);
  ~X11Screen() override;
  bool isOpen() const { return window_ != XCB_NONE; }

  void show(const Scene& scene) override;
  void setPointer(Pointer pointer) override;
  bool hasPerson() const override { return true; }
  std::optional<Input> next() override;

private:
  Lock lock_;

  void makeWindow();
  void describeWindow();
  void store(const Piece& piece);
  void place(const raster::Region& outline) NEEDS_LOCK(lock_);
  void copyToWindow(const raster::Rect& area) NEEDS_LOCK(lock_);

  // On the thread that reads the display:
  void take(const xcb_generic_event_t& event);
  void takeFocus(xcb_timestamp_t time);
  void findOrigin(uint32_t request);
  void pressKeys(std::initializer_list<int> keys);
  raster::Point pointOf(int rootX, int rootY);

  int number_ = 0;  // of the screen that DISPLAY names
  xcb_connection_t* const display_;
  xcb_screen_t* screen_ = nullptr;
  const raster::Size size_;
  xcb_window_t window_ = XCB_NONE;
  xcb_pixmap_t picture_ = XCB_NONE;
  xcb_gcontext_t brush_ = XCB_NONE;
  xcb_atom_t closing_ = XCB_NONE;
  std::string title_;

  raster::Region outline_ GUARDED_BY(lock_);
  raster::Point origin_ GUARDED_BY(lock_);   // of the computer's screen on the display
  uint32_t lastMove_ GUARDED_BY(lock_) = 0;  // the request that placed the window

  std::optional<Keyboard> keyboard_;
  std::set<xcb_keycode_t> held_;
  raster::Point pointer_;
  bool hasFocus_ = false;
  std::deque<Input> inputs_;
};

}  // namespace platform::screen
