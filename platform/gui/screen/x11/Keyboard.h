#pragma once
#include <xcb/xcb.h>
#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon-x11.h>

#include <memory>

namespace platform::screen {

/// The display's keyboard, with the layout that the person has chosen, also while programs run.
class Keyboard {
public:
  explicit Keyboard(xcb_connection_t* display);

  struct Key {
    uint32_t code = 0;      // VK_...; letters and digits as in ASCII
    uint8_t character = 0;  // in code page 1252
  };
  /// Dead keys wait for the one that they go with.
  Key press(xcb_keycode_t key);
  uint32_t codeOf(xcb_keycode_t key) const;

  /// False for events that are none of the keyboard's own.
  bool take(const xcb_generic_event_t& event);

private:
  template <auto free>
  struct Free {
    template <class T>
    void operator()(T* object) const {
      free(object);
    }
  };

  void readLayout();

  xcb_connection_t* const display_;
  uint8_t firstEvent_ = 0;
  int32_t device_ = -1;
  const std::unique_ptr<xkb_context, Free<xkb_context_unref>> context_;
  std::unique_ptr<xkb_keymap, Free<xkb_keymap_unref>> layout_;
  std::unique_ptr<xkb_state, Free<xkb_state_unref>> state_;
  std::unique_ptr<xkb_compose_table, Free<xkb_compose_table_unref>> sequences_;
  std::unique_ptr<xkb_compose_state, Free<xkb_compose_state_unref>> sequence_;
};

}  // namespace platform::screen
