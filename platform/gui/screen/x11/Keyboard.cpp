#include "platform/gui/screen/x11/Keyboard.h"

// Has a member of that name.
#define explicit explicit_
#include <xcb/xkb.h>
#undef explicit

#include <algorithm>
#include <cstdlib>
#include <string>

#include "platform/include/winuser.h"
#include "platform/text/CodePage.h"

namespace platform::screen {
namespace {

struct Range {
  xkb_keysym_t first, last;
  int code;  // of the first
};
constexpr Range kKeys[] = {
    {XKB_KEY_a, XKB_KEY_z, 'A'},
    {XKB_KEY_A, XKB_KEY_Z, 'A'},
    {XKB_KEY_0, XKB_KEY_9, '0'},
    {XKB_KEY_space, XKB_KEY_space, VK_SPACE},
    {XKB_KEY_BackSpace, XKB_KEY_BackSpace, VK_BACK},
    {XKB_KEY_Tab, XKB_KEY_Tab, VK_TAB},
    {XKB_KEY_ISO_Left_Tab, XKB_KEY_ISO_Left_Tab, VK_TAB},
    {XKB_KEY_Return, XKB_KEY_Return, VK_RETURN},
    {XKB_KEY_KP_Enter, XKB_KEY_KP_Enter, VK_RETURN},
    {XKB_KEY_Escape, XKB_KEY_Escape, VK_ESCAPE},
    {XKB_KEY_Home, XKB_KEY_Home, VK_HOME},
    {XKB_KEY_Left, XKB_KEY_Down, VK_LEFT},
    {XKB_KEY_Prior, XKB_KEY_Next, VK_PRIOR},
    {XKB_KEY_End, XKB_KEY_End, VK_END},
    {XKB_KEY_Insert, XKB_KEY_Insert, VK_INSERT},
    {XKB_KEY_Delete, XKB_KEY_Delete, VK_DELETE},
    {XKB_KEY_KP_Home, XKB_KEY_KP_Home, VK_HOME},
    {XKB_KEY_KP_Left, XKB_KEY_KP_Down, VK_LEFT},
    {XKB_KEY_KP_Prior, XKB_KEY_KP_Next, VK_PRIOR},
    {XKB_KEY_KP_End, XKB_KEY_KP_End, VK_END},
    {XKB_KEY_KP_Insert, XKB_KEY_KP_Insert, VK_INSERT},
    {XKB_KEY_KP_Delete, XKB_KEY_KP_Delete, VK_DELETE},
    {XKB_KEY_KP_0, XKB_KEY_KP_9, VK_NUMPAD0},
    {XKB_KEY_KP_Multiply, XKB_KEY_KP_Divide, VK_MULTIPLY},
    {XKB_KEY_F1, XKB_KEY_F12, VK_F1},
    {XKB_KEY_Shift_L, XKB_KEY_Shift_R, VK_SHIFT},
    {XKB_KEY_Control_L, XKB_KEY_Control_R, VK_CONTROL},
    {XKB_KEY_Alt_L, XKB_KEY_Alt_R, VK_MENU},
    {XKB_KEY_Meta_L, XKB_KEY_Meta_R, VK_MENU},
    {XKB_KEY_Menu, XKB_KEY_Menu, VK_APPS},
    {XKB_KEY_Caps_Lock, XKB_KEY_Caps_Lock, VK_CAPITAL},
    {XKB_KEY_Pause, XKB_KEY_Pause, VK_PAUSE},
    {XKB_KEY_semicolon, XKB_KEY_semicolon, VK_OEM_1},
    {XKB_KEY_plus, XKB_KEY_period, VK_OEM_PLUS},
    {XKB_KEY_equal, XKB_KEY_equal, VK_OEM_PLUS},
    {XKB_KEY_slash, XKB_KEY_slash, VK_OEM_2},
};
static_assert(XKB_KEY_plus + 3 == XKB_KEY_period && VK_OEM_PLUS + 3 == VK_OEM_PERIOD);
static_assert(XKB_KEY_Left + 3 == XKB_KEY_Down && VK_LEFT + 3 == VK_DOWN);

uint32_t codeOfSymbol(xkb_keysym_t symbol) {
  auto found =
      std::ranges::find_if(kKeys, [&](auto& key) { return key.first <= symbol && symbol <= key.last; });
  return found == std::end(kKeys) ? 0 : static_cast<uint32_t>(found->code) + symbol - found->first;
}

const char* localeName() {
  for (const char* variable : {"LC_ALL", "LC_CTYPE", "LANG"})
    if (const char* value = std::getenv(variable); value && *value) return value;
  return "C";
}

}  // namespace

Keyboard::Keyboard(xcb_connection_t* display)
    : display_(display), context_(xkb_context_new(XKB_CONTEXT_NO_FLAGS)) {
  if (!xkb_x11_setup_xkb_extension(display, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
                                   XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, &firstEvent_,
                                   nullptr))
    return;
  device_ = xkb_x11_get_core_keyboard_device_id(display);
  // From now on the server reports a new layout by these events alone.
  constexpr uint16_t kEvents = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY |
                               XCB_XKB_EVENT_TYPE_STATE_NOTIFY;
  constexpr uint16_t kAllParts = 0xFF;
  xcb_xkb_select_events(display, static_cast<xcb_xkb_device_spec_t>(device_), kEvents, 0, kEvents, kAllParts,
                        kAllParts, nullptr);
  // A key that is held is pressed again and again, and let go once.
  constexpr uint32_t kRepeat = XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT;
  xcb_discard_reply(
      display,
      xcb_xkb_per_client_flags(display, XCB_XKB_ID_USE_CORE_KBD, kRepeat, kRepeat, 0, 0, 0).sequence);
  sequences_.reset(
      xkb_compose_table_new_from_locale(context_.get(), localeName(), XKB_COMPOSE_COMPILE_NO_FLAGS));
  if (sequences_) sequence_.reset(xkb_compose_state_new(sequences_.get(), XKB_COMPOSE_STATE_NO_FLAGS));
  readLayout();
}

void Keyboard::readLayout() {
  layout_.reset(
      xkb_x11_keymap_new_from_device(context_.get(), display_, device_, XKB_KEYMAP_COMPILE_NO_FLAGS));
  state_.reset(layout_ ? xkb_x11_state_new_from_device(layout_.get(), display_, device_) : nullptr);
}

// The code names the key, whatever is held with it. On a layout without Latin letters another one that the person has
// tells it.
uint32_t Keyboard::codeOf(xcb_keycode_t key) const {
  if (!state_) return 0;
  const xkb_layout_index_t own = xkb_state_key_get_layout(state_.get(), key),
                           count = xkb_keymap_num_layouts_for_key(layout_.get(), key);
  // With Num Lock the same keys are digits.
  if (uint32_t code = codeOfSymbol(xkb_state_key_get_one_sym(state_.get(), key));
      code >= VK_NUMPAD0 && code <= VK_DIVIDE)
    return code;
  for (xkb_layout_index_t i = 0; i < count; ++i)
    for (xkb_level_index_t level : {0, 1}) {
      const xkb_keysym_t* symbols;
      if (xkb_keymap_key_get_syms_by_level(layout_.get(), key, (own + i) % count, level, &symbols) == 1)
        if (uint32_t code = codeOfSymbol(*symbols)) return code;
    }
  return 0;
}

Keyboard::Key Keyboard::press(xcb_keycode_t key) {
  if (!state_) return {};
  Key pressed{codeOf(key)};
  char text[16] = "";
  auto status = XKB_COMPOSE_NOTHING;
  if (sequence_) {
    xkb_compose_state_feed(sequence_.get(), xkb_state_key_get_one_sym(state_.get(), key));
    status = xkb_compose_state_get_status(sequence_.get());
  }
  if (status == XKB_COMPOSE_NOTHING) xkb_state_key_get_utf8(state_.get(), key, text, sizeof text);
  if (status == XKB_COMPOSE_COMPOSED) xkb_compose_state_get_utf8(sequence_.get(), text, sizeof text);
  std::string character = fromUtf8(text);
  // What the code page does not have would be a question mark.
  if (character.size() == 1 && (character != "?" || character == text))
    pressed.character = static_cast<uint8_t>(character[0]);
  // Layouts have a character for Delete, and none for Tab with Shift.
  if (pressed.code == VK_DELETE) pressed.character = 0;
  if (pressed.code == VK_TAB) pressed.character = '\t';
  return pressed;
}

bool Keyboard::take(const xcb_generic_event_t& event) {
  if (!firstEvent_ || (event.response_type & 0x7F) != firstEvent_) return false;
  // All events of the extension share one number.
  const uint8_t kind = event.pad0;
  if (kind == XCB_XKB_STATE_NOTIFY && state_) {
    auto& now = reinterpret_cast<const xcb_xkb_state_notify_event_t&>(event);
    xkb_state_update_mask(state_.get(), now.baseMods, now.latchedMods, now.lockedMods,
                          static_cast<xkb_layout_index_t>(now.baseGroup),
                          static_cast<xkb_layout_index_t>(now.latchedGroup), now.lockedGroup);
  } else if (kind == XCB_XKB_NEW_KEYBOARD_NOTIFY || kind == XCB_XKB_MAP_NOTIFY) {
    readLayout();
  }
  return true;
}

}  // namespace platform::screen
