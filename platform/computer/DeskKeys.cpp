/*
 * Translates key names and single characters into the inputs of keys that go down and up. Both
 * public functions build a Key and hand it to press, together with the keys that are held around
 * it. pressKeys strips the held keys off the front of the name and looks up what remains, while
 * typeCharacter holds Shift when keyOf asks for it.
 */
#include "platform/computer/DeskKeys.h"

#include <algorithm>

#include "platform/include/winuser.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

using screen::Input;

// A code of 0 means that no key is known and the character alone tells what is typed. A character
// of 0 belongs to keys that type nothing, such as Home.
struct Key {
  uint32_t code = 0;
  uint8_t character = 0;
  bool isShifted = false;
};

constexpr struct {
  const char* name;
  int code;
  char character = 0;
} kNames[] = {
    {"enter", VK_RETURN, '\r'},
    {"escape", VK_ESCAPE, 27},
    {"tab", VK_TAB, '\t'},
    {"space", VK_SPACE, ' '},
    {"backspace", VK_BACK, '\b'},
    {"delete", VK_DELETE},
    {"insert", VK_INSERT},
    {"home", VK_HOME},
    {"end", VK_END},
    {"pageup", VK_PRIOR},
    {"pagedown", VK_NEXT},
    {"left", VK_LEFT},
    {"right", VK_RIGHT},
    {"up", VK_UP},
    {"down", VK_DOWN},
    {"menu", VK_APPS},
    {"f1", VK_F1},
    {"f2", VK_F1 + 1},
    {"f3", VK_F1 + 2},
    {"f4", VK_F4},
    {"f5", VK_F4 + 1},
    {"f6", VK_F4 + 2},
    {"f7", VK_F4 + 3},
    {"f8", VK_F4 + 4},
    {"f9", VK_F4 + 5},
    {"f10", VK_F10},
    {"f11", VK_F10 + 1},
    {"f12", VK_F12},
};
constexpr struct {
  std::string_view name;
  int code;
} kHeld[] = {{"alt+", VK_MENU}, {"ctrl+", VK_CONTROL}, {"shift+", VK_SHIFT}};

/// The keys that give other characters than letters: the code, and the two characters of each.
constexpr struct {
  int code;
  char plain, shifted;
} kSigns[] = {
    {'0', '0', ')'},          {'1', '1', '!'},          {'2', '2', '@'},           {'3', '3', '#'},
    {'4', '4', '$'},          {'5', '5', '%'},          {'6', '6', '^'},           {'7', '7', '&'},
    {'8', '8', '*'},          {'9', '9', '('},          {VK_OEM_1, ';', ':'},      {VK_OEM_PLUS, '=', '+'},
    {VK_OEM_COMMA, ',', '<'}, {VK_OEM_MINUS, '-', '_'}, {VK_OEM_PERIOD, '.', '>'}, {VK_OEM_2, '/', '?'},
    {VK_SPACE, ' ', ' '},     {VK_RETURN, '\n', '\r'},  {VK_TAB, '\t', '\t'}};

Key keyOf(char character) {
  const auto byte = static_cast<uint8_t>(character);
  // Letter keys have the codes of the capitals: 'b' is 98, its key 66. The character stays the
  // small one.
  if (character >= 'a' && character <= 'z') return {byte - uint32_t{'a' - 'A'}, byte};
  if (character >= 'A' && character <= 'Z') return {byte, byte, true};
  // '%' finds the key '5' with Shift. A space is the same in both places and so does not ask for
  // Shift.
  for (auto& sign : kSigns)
    if (character == sign.plain || character == sign.shifted)
      return {static_cast<uint32_t>(sign.code), byte, character != sign.plain};
  // Some layout has a key for it.
  return {0, byte};
}

// Held keys go down in the given order and up in reverse, around the key itself: Ctrl down, Shift
// down, Tab down, Tab up, Shift up, Ctrl up.
std::vector<Input> press(const std::vector<uint32_t>& held, const Key& key) {
  std::vector<Input> inputs;
  for (uint32_t code : held) inputs.push_back({.kind = Input::kKeyDown, .key = code});
  inputs.push_back({.kind = Input::kKeyDown, .key = key.code, .character = key.character});
  inputs.push_back({.kind = Input::kKeyUp, .key = key.code});
  for (auto code = held.rbegin(); code != held.rend(); ++code)
    inputs.push_back({.kind = Input::kKeyUp, .key = *code});
  return inputs;
}

}  // namespace

std::vector<Input> typeCharacter(char character) {
  const Key key = keyOf(character);
  return press(key.isShifted ? std::vector<uint32_t>{VK_SHIFT} : std::vector<uint32_t>{}, key);
}

std::vector<Input> pressKeys(std::string_view name) {
  const std::string folded = foldCase(name);
  std::string_view rest = folded;
  std::vector<uint32_t> held;
  bool isControl = false;
  // Repeats until a pass strips nothing, so held keys may come in any order: "shift+ctrl+tab"
  // loses "shift+" in the first pass and "ctrl+" in the second. The size test leaves at least one
  // character, so "shift++" is Shift with the plus key.
  for (bool isMore = true; isMore;) {
    isMore = false;
    for (auto& key : kHeld)
      if (rest.size() > key.name.size() && rest.starts_with(key.name)) {
        rest.remove_prefix(key.name.size());
        held.push_back(static_cast<uint32_t>(key.code));
        isControl = isControl || key.code == VK_CONTROL;
        isMore = true;
      }
  }
  Key key;
  if (rest.size() == 1) {
    key = keyOf(rest[0]);
    // With Ctrl a letter yields a control character, as on a real keyboard: Ctrl+D gives 4. The
    // code remains that of the key D.
    if (isControl && rest[0] >= 'a' && rest[0] <= 'z')
      key.character = static_cast<uint8_t>(rest[0] - 'a' + 1);
  } else {
    // Several characters, or none, must be a name from the table. Otherwise the empty result tells
    // the caller that there is no such key.
    auto found = std::ranges::find(kNames, rest, [](auto& named) { return std::string_view(named.name); });
    if (found == std::end(kNames)) return {};
    key = {static_cast<uint32_t>(found->code), static_cast<uint8_t>(found->character)};
  }
  return press(held, key);
}

}  // namespace platform
