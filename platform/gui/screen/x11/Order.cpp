// Whose windows lie in front, and who has the keys. With a manager both are wishes, and it has the last word. Without
// one nobody else sees to either: not when a program opens a window, nor when it closes its last one.

#include "platform/gui/screen/x11/Answer.h"
#include "platform/gui/screen/x11/X11Screen.h"

namespace platform::screen {

void X11Screen::rise() {
  LockHold hold(lock_);
  if (!outline_.isEmpty()) lift();  // else it comes up by itself when it is shown
}

void X11Screen::takeKeys() {
  LockHold hold(lock_);
  if (outline_.isEmpty()) return;
  hasManager() ? askForFocus() : takeFocus(XCB_CURRENT_TIME);
}

void X11Screen::lift() {
  const uint32_t kAbove = XCB_STACK_MODE_ABOVE;
  xcb_configure_window(display_, window_, XCB_CONFIG_WINDOW_STACK_MODE, &kAbove);
  xcb_flush(display_);
}

void X11Screen::askForFocus() {
  constexpr uint32_t kByPerson = 2;
  xcb_client_message_event_t wish{};
  wish.response_type = XCB_CLIENT_MESSAGE;
  wish.format = 32;
  wish.window = window_;
  wish.type = atom(display_, "_NET_ACTIVE_WINDOW");
  wish.data.data32[0] = kByPerson;
  xcb_send_event(display_, 0, screen_->root,
                 XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                 reinterpret_cast<const char*>(&wish));
  xcb_flush(display_);
}

void X11Screen::takeFocus(xcb_timestamp_t time) {
  xcb_set_input_focus(display_, XCB_INPUT_FOCUS_POINTER_ROOT, window_, time);
  xcb_flush(display_);
}

bool X11Screen::hasManager() const {
  Answer<xcb_get_window_attributes_reply_t> root(
      xcb_get_window_attributes_reply(display_, xcb_get_window_attributes(display_, screen_->root), nullptr));
  return root && root->all_event_masks & XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;
}

bool X11Screen::isUppermost() const {
  Answer<xcb_query_tree_reply_t> tree(
      xcb_query_tree_reply(display_, xcb_query_tree(display_, screen_->root), nullptr));
  if (!tree) return false;
  const xcb_window_t* windows = xcb_query_tree_children(tree.get());
  for (int i = xcb_query_tree_children_length(tree.get()); i-- > 0;) {
    Answer<xcb_get_window_attributes_reply_t> window(
        xcb_get_window_attributes_reply(display_, xcb_get_window_attributes(display_, windows[i]), nullptr));
    if (window && window->map_state == XCB_MAP_STATE_VIEWABLE) return windows[i] == window_;
  }
  return false;
}

}  // namespace platform::screen
