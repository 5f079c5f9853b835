// What the display reports, as inputs of a person.

#include <poll.h>

#include "platform/gui/screen/x11/Answer.h"
#include "platform/gui/screen/x11/X11Screen.h"
#include "platform/include/winuser.h"

namespace platform::screen {
namespace {

template <class Event>
const Event& as(const xcb_generic_event_t& event) {
  return reinterpret_cast<const Event&>(event);
}

/// An XCB_ number, whoever has sent it.
template <class Event>
int kindOf(const Event& event) {
  return event.response_type & 0x7F;
}

constexpr xcb_button_t kWheelUp = 4, kWheelDown = 5;
constexpr uint16_t kAnyButton =
    XCB_BUTTON_MASK_1 | XCB_BUTTON_MASK_2 | XCB_BUTTON_MASK_3 | XCB_BUTTON_MASK_4 | XCB_BUTTON_MASK_5;
/// The pointer has left for another program, whose window may lie over one here.
constexpr raster::Point kElsewhere{-10000, -10000};

uint32_t buttonOf(xcb_button_t button) {
  constexpr int kButtons[] = {0, VK_LBUTTON, VK_MBUTTON, VK_RBUTTON};
  return button < std::size(kButtons) ? static_cast<uint32_t>(kButtons[button]) : 0;
}

}  // namespace

void X11Screen::take(const xcb_generic_event_t& event) {
  if (keyboard_->take(event)) return;
  switch (kindOf(event)) {
    case XCB_MOTION_NOTIFY:
      return onMotion(as<xcb_motion_notify_event_t>(event));
    case XCB_ENTER_NOTIFY:
      return onEnter(as<xcb_enter_notify_event_t>(event));
    case XCB_LEAVE_NOTIFY:
      return onLeave(as<xcb_leave_notify_event_t>(event));
    case XCB_BUTTON_PRESS:
      return onPress(as<xcb_button_press_event_t>(event));
    case XCB_BUTTON_RELEASE:
      return onRelease(as<xcb_button_release_event_t>(event));
    case XCB_KEY_PRESS:
      return onKeyDown(as<xcb_key_press_event_t>(event).detail);
    case XCB_KEY_RELEASE:
      return onKeyUp(as<xcb_key_release_event_t>(event).detail);
    case XCB_FOCUS_IN:
    case XCB_FOCUS_OUT:
      return onFocus(as<xcb_focus_in_event_t>(event));
    case XCB_EXPOSE:
      return onExpose(as<xcb_expose_event_t>(event));
    case XCB_MAP_NOTIFY:
      return onMap();
    case XCB_CONFIGURE_NOTIFY:
      return onConfigure(as<xcb_configure_notify_event_t>(event).window, event.full_sequence);
    case XCB_PROPERTY_NOTIFY:
      return onProperty(as<xcb_property_notify_event_t>(event));
    case XCB_CLIENT_MESSAGE:
      return onMessage(as<xcb_client_message_event_t>(event));
  }
}

void X11Screen::add(Input input) {
  input.point = pointer_;
  inputs_.push_back(input);
}

// ---- the mouse ----------------------------------------------------------------------------------------------

void X11Screen::onMotion(const xcb_motion_notify_event_t& motion) {
  pointer_ = pointOf(motion.root_x, motion.root_y);
  add({.kind = Input::kMove});
}

void X11Screen::onEnter(const xcb_enter_notify_event_t& arrival) {
  pointer_ = pointOf(arrival.root_x, arrival.root_y);
}

// Managers look at each press before the window gets it. While a button is held the mouse still belongs to the window.
void X11Screen::onLeave(const xcb_leave_notify_event_t& leave) {
  if (leave.mode == XCB_NOTIFY_MODE_GRAB ||
      (leave.mode == XCB_NOTIFY_MODE_NORMAL && leave.state & kAnyButton))
    return;
  pointer_ = kElsewhere;
  add({.kind = Input::kMove});
}

void X11Screen::onPress(const xcb_button_press_event_t& press) {
  if (mayHaveMoved_) follow();
  pointer_ = pointOf(press.root_x, press.root_y);
  if (press.detail == kWheelUp || press.detail == kWheelDown)
    return add({.kind = Input::kWheel, .wheel = press.detail == kWheelUp ? WHEEL_DELTA : -WHEEL_DELTA});
  if (!hasManager()) lift();
  if (!hasFocus_) takeFocus(press.time);
  if (uint32_t button = buttonOf(press.detail))
    add({.kind = Input::kPress, .key = button, .time = press.time});
}

void X11Screen::onRelease(const xcb_button_release_event_t& release) {
  pointer_ = pointOf(release.root_x, release.root_y);
  if (uint32_t button = buttonOf(release.detail)) add({.kind = Input::kRelease, .key = button});
}

// ---- the keys -----------------------------------------------------------------------------------------------

void X11Screen::onKeyDown(xcb_keycode_t key) {
  const auto pressed = keyboard_->press(key);
  held_.insert(key);
  if (pressed.code || pressed.character)
    add({.kind = Input::kKeyDown, .key = pressed.code, .character = pressed.character});
}

void X11Screen::onKeyUp(xcb_keycode_t key) {
  held_.erase(key);
  if (uint32_t code = keyboard_->codeOf(key)) add({.kind = Input::kKeyUp, .key = code});
}

void X11Screen::onFocus(const xcb_focus_in_event_t& change) {
  if (change.event == screen_->root) return onRootFocus(change);
  if (change.mode == XCB_NOTIFY_MODE_UNGRAB) noteMissedReleases();
  // Grabs come and go while a manager looks at keys; the pointer alone brings no focus.
  if (change.mode == XCB_NOTIFY_MODE_GRAB || change.mode == XCB_NOTIFY_MODE_UNGRAB ||
      change.detail >= XCB_NOTIFY_DETAIL_POINTER)
    return;
  hasFocus_ = kindOf(change) == XCB_FOCUS_IN;
  // Their release goes to another program.
  if (!hasFocus_) release([](xcb_keycode_t) { return true; });
  add({.kind = hasFocus_ ? Input::kFront : Input::kBehind});
}

// The program that had it has closed its windows.
void X11Screen::onRootFocus(const xcb_focus_in_event_t& change) {
  const bool isFree =
      change.detail == XCB_NOTIFY_DETAIL_POINTER_ROOT || change.detail == XCB_NOTIFY_DETAIL_NONE;
  if (kindOf(change) == XCB_FOCUS_IN && isFree && !hasManager() && isUppermost()) takeFocus(XCB_CURRENT_TIME);
}

template <class Choose>
void X11Screen::release(Choose choose) {
  std::erase_if(held_, [&](xcb_keycode_t key) {
    if (!choose(key)) return false;
    add({.kind = Input::kKeyUp, .key = keyboard_->codeOf(key)});
    return true;
  });
}

// A manager that turns through the windows with Alt+Tab, or shows its menu, gets the release of Alt. Of Shift perhaps
// not: somebody may still hold it.
void X11Screen::noteMissedReleases() {
  Answer<xcb_query_keymap_reply_t> down(
      xcb_query_keymap_reply(display_, xcb_query_keymap(display_), nullptr));
  if (down) release([&](xcb_keycode_t key) { return !(down->keys[key / 8] >> key % 8 & 1); });
}

void X11Screen::pressKeys(std::initializer_list<int> keys) {
  for (int key : keys) add({.kind = Input::kKeyDown, .key = static_cast<uint32_t>(key)});
  for (auto key = std::rbegin(keys); key != std::rend(keys); ++key)
    add({.kind = Input::kKeyUp, .key = static_cast<uint32_t>(*key)});
}

// ---- the window and the display -----------------------------------------------------------------------------

void X11Screen::onExpose(const xcb_expose_event_t& area) {
  LockHold hold(lock_);
  copyToWindow(raster::Rect{area.x, area.y, area.x + area.width, area.y + area.height} +
               outline_.bounds().corner());
  xcb_flush(display_);
}

void X11Screen::onMap() {
  if (hasManager()) return;
  lift();
  takeFocus(XCB_CURRENT_TIME);
}

void X11Screen::onConfigure(xcb_window_t window, uint32_t sequence) {
  LockHold hold(lock_);
  if (window == screen_->root) return changeDisplay();
  if (static_cast<int32_t>(sequence - lastMove_) < 0) return;  // on its way when the window was placed anew
  mayHaveMoved_ = true;
  if (patience_ > 0 && wayFromPlace() == raster::Point{}) patience_ = 0;
}

void X11Screen::onProperty(const xcb_property_notify_event_t& change) {
  LockHold hold(lock_);
  if (change.atom == panels_) changeDisplay();
}

void X11Screen::onMessage(const xcb_client_message_event_t& message) {
  if (message.data.data32[0] == closing_) pressKeys({VK_MENU, VK_F4});
}

void X11Screen::changeDisplay() {
  if (isOfWantedSize_) return;
  findMonitors();
  makePicture();
}

xcb_generic_event_t* X11Screen::waitAWhile() {
  constexpr int kWhile = 200;
  if (auto* event = xcb_poll_for_event(display_)) return event;
  pollfd news{xcb_get_file_descriptor(display_), POLLIN, 0};
  poll(&news, 1, kWhile);
  return xcb_poll_for_event(display_);
}

// A busy manager takes its time to bring the window where it was asked to be, and may give it its new size first: who
// followed it there would stay half outside of the screen.
bool X11Screen::isOnItsWay() {
  LockHold hold(lock_);
  if (patience_ == 0) return false;
  --patience_;
  return true;
}

raster::Point X11Screen::wayFromPlace() const {
  Answer<xcb_translate_coordinates_reply_t> corner(xcb_translate_coordinates_reply(
      display_, xcb_translate_coordinates(display_, window_, screen_->root, 0, 0), nullptr));
  return corner ? pointOf(corner->dst_x, corner->dst_y) - outline_.bounds().corner() : raster::Point{};
}

// The window may stand elsewhere than it was asked to: a manager has its own mind, and people move windows with it. The
// program's windows are told once it stands still; until then it shows what it has.
void X11Screen::follow() {
  mayHaveMoved_ = false;
  LockHold hold(lock_);
  patience_ = 0;
  if (outline_.isEmpty()) return;
  const raster::Rect before = outline_.bounds();
  const raster::Point way = wayFromPlace();
  if (way == raster::Point{}) return;
  outline_ = outline_ + way;
  const raster::Point from = before.corner() - pictured_.corner(), to = from + way;
  xcb_copy_area(display_, picture_, picture_, brush_, static_cast<int16_t>(from.x),
                static_cast<int16_t>(from.y), static_cast<int16_t>(to.x), static_cast<int16_t>(to.y),
                static_cast<uint16_t>(before.width()), static_cast<uint16_t>(before.height()));
  inputs_.push_back({.kind = Input::kMoved, .point = way});
}

}  // namespace platform::screen
