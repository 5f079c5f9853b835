#pragma once
#include <xcb/xcb.h>

#include <deque>
#include <set>

#include "platform/base/Lock.h"
#include "platform/gui/screen/Screen.h"
#include "platform/gui/screen/x11/Colours.h"
#include "platform/gui/screen/x11/Keyboard.h"

namespace platform::screen {

/// The display, on which a process has one window without a frame: cut out around all its visible windows, and moved as
/// they move. So other programs show between them, and menus keep their outline. What it shows lies at the server, in a
/// picture as large as the computer's screen, from which uncovered places come back without anybody's help.
///
/// The computer's screen is the display, and begins at its main monitor. One of a size that somebody wants lies in its
/// middle. When a manager, or a person with its help, moves the window, the program's windows go with it.
class X11Screen : public Screen {
public:
  /// Not open when there is no display, or one that refuses.
  explicit X11Screen(const raster::Size* wanted);
  ~X11Screen() override;
  bool isOpen() const { return window_ != XCB_NONE; }

  std::vector<Monitor> monitors() const override;
  void show(const Scene& scene) override;
  void setPointer(Pointer pointer) override;
  void rise() override;
  void takeKeys() override;
  bool hasPerson() const override { return true; }
  std::optional<Input> next() override;

private:
  mutable Lock lock_;

  void makeWindow();
  void describeWindow();
  void describeSize(uint32_t width, uint32_t height);
  void findMonitors() NEEDS_LOCK(lock_);
  void makePicture() NEEDS_LOCK(lock_);
  void store(const Piece& piece) NEEDS_LOCK(lock_);
  void place(const raster::Region& outline) NEEDS_LOCK(lock_);
  void copyToWindow(const raster::Rect& area) NEEDS_LOCK(lock_);

  void lift();
  void takeFocus(xcb_timestamp_t time);
  void askForFocus();
  bool hasManager() const;
  /// Of the windows of all programs.
  bool isUppermost() const;

  // On the thread that reads the display:
  void take(const xcb_generic_event_t& event);
  void onMotion(const xcb_motion_notify_event_t& motion);
  void onEnter(const xcb_enter_notify_event_t& arrival);
  void onLeave(const xcb_leave_notify_event_t& leave);
  void onPress(const xcb_button_press_event_t& press);
  void onRelease(const xcb_button_release_event_t& release);
  void onKeyDown(xcb_keycode_t key);
  void onKeyUp(xcb_keycode_t key);
  void onFocus(const xcb_focus_in_event_t& change);
  void onRootFocus(const xcb_focus_in_event_t& change);
  void onExpose(const xcb_expose_event_t& area);
  void onMap();
  /// A window has another place or size, by the request of that number or by a later one.
  void onConfigure(xcb_window_t window, uint32_t sequence);
  void onProperty(const xcb_property_notify_event_t& change);
  void onMessage(const xcb_client_message_event_t& message);
  /// Where the pointer is.
  void add(Input input);
  /// Nothing when a while has gone without one, or when other threads get answers.
  xcb_generic_event_t* waitAWhile();
  static constexpr int kMostWhiles = 15;  // three seconds
  /// To where it was asked to be. Believed for so many whiles.
  bool isOnItsWay();
  /// How far the window stands from there.
  raster::Point wayFromPlace() const NEEDS_LOCK(lock_);
  void follow();
  void changeDisplay() NEEDS_LOCK(lock_);
  void pressKeys(std::initializer_list<int> keys);
  /// Those of the keys held so far that are chosen.
  template <class Choose>
  void release(Choose choose);
  void noteMissedReleases();
  raster::Point pointOf(int rootX, int rootY) const { return raster::Point{rootX, rootY} - home_; }

  int number_ = 0;  // of the screen that DISPLAY names
  xcb_connection_t* const display_;
  xcb_screen_t* screen_ = nullptr;
  std::optional<Colours> colours_;
  raster::Point home_;  // of the computer's screen on the display
  const bool isOfWantedSize_;
  xcb_window_t window_ = XCB_NONE;
  xcb_gcontext_t brush_ = XCB_NONE;
  xcb_atom_t closing_ = XCB_NONE, panels_ = XCB_NONE;
  std::string title_;

  std::vector<Monitor> monitors_ GUARDED_BY(lock_);
  xcb_pixmap_t picture_ GUARDED_BY(lock_) = XCB_NONE;
  raster::Rect pictured_ GUARDED_BY(lock_);  // the part of the computer's screen that it has
  raster::Region outline_ GUARDED_BY(lock_);
  uint32_t lastMove_ GUARDED_BY(lock_) = 0;  // the request that placed the window
  int patience_ GUARDED_BY(lock_) = 0;       // for so many more whiles it may be on its way there

  std::optional<Keyboard> keyboard_;
  std::set<xcb_keycode_t> held_;
  raster::Point pointer_;
  bool hasFocus_ = false;
  bool mayHaveMoved_ = false;
  std::deque<Input> inputs_;
};

}  // namespace platform::screen
