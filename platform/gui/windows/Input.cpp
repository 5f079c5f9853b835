/*
 * Turns raw input into window messages for the thread that takes it, and keeps the state of keys
 * and buttons in step with them. messageOf works out what an input would mean now, or passes it to
 * the queue of the thread that owns the window. It leaves the key state and the last press alone,
 * so an input may be looked at repeatedly before it is taken. accept then commits it: it updates
 * the keys, notes the press, activates the window and asks for the cursor. The shared state is in
 * devices(), under the windows lock.
 */
#include "platform/gui/windows/Input.h"

#include <cstdlib>

#include "platform/base/Immortal.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/HitTest.h"
#include "platform/gui/windows/MessageQueue.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

using screen::Input;

constexpr DWORD kDoubleClickTime = 500;
constexpr int kDoubleClickWidth = 4;

// Each coordinate is cut to 16 bits, so a negative one keeps its two's complement: x = -5 becomes
// 0xFFFB, which the reader must widen with its sign.
LPARAM pointParameter(raster::Point point) {
  return MAKELONG(static_cast<WORD>(point.x), static_cast<WORD>(point.y));
}

// Reads the state as of the last input taken, not the buttons held at this moment.
WPARAM pressedButtons() {
  static constexpr std::pair<int, WPARAM> kAll[] = {{VK_LBUTTON, MK_LBUTTON},
                                                    {VK_RBUTTON, MK_RBUTTON},
                                                    {VK_MBUTTON, MK_MBUTTON},
                                                    {VK_SHIFT, MK_SHIFT},
                                                    {VK_CONTROL, MK_CONTROL}};
  WPARAM pressed = 0;
  for (auto [key, bit] : kAll)
    if (GetKeyState(key) < 0) pressed |= bit;
  return pressed;
}

bool followsAtOnce(const Input& input, const Press& last) {
  const raster::Point way = input.point - last.point;
  // The times are unsigned, so the difference stays right when the clock wraps. The limits are
  // inclusive: 500 ms and 4 pixels each way still count.
  return last.window && last.key == input.key && input.time - last.time <= kDoubleClickTime &&
         std::abs(way.x) <= kDoubleClickWidth && std::abs(way.y) <= kDoubleClickWidth;
}

// Works only before notePress has run for this input, since it compares with the press before.
// That one must not be a second press itself, so a quick third press is a single one again.
bool isSecondPress(const Input& input, const Window& window) {
  WindowsHold hold;
  const Press& last = devices().lastPress;
  return window.kind->given.style & CS_DBLCLKS && last.window == window.handle && !last.isSecond &&
         followsAtOnce(input, last);
}

/// False when it counts for nothing.
bool notePress(const Input& input, HWND below) {
  WindowsHold hold;
  Press& last = devices().lastPress;
  const bool follows = followsAtOnce(input, last);
  // A press that follows keeps the window of the first. If A has gone and B lies there now, quick
  // presses on B are compared with A and stay ignored until one comes too late or too far away.
  last = {.window = follows ? last.window : below,
          .key = input.key,
          .point = input.point,
          .time = input.time,
          .isSecond = follows && !last.isSecond,
          .isIgnored = follows && last.window != below};
  return !last.isIgnored;
}

// The release goes the way of its press, or the window would get an "up" without a "down".
bool belongsToIgnoredPress(const Input& input) {
  WindowsHold hold;
  const Press& last = devices().lastPress;
  return input.kind == Input::kRelease && last.isIgnored && last.key == input.key;
}

/// Down, up and double click follow each other in the numbers of all three buttons, inside and on the frame.
UINT buttonMessage(const Input& input, const Window& window, bool isOnFrame) {
  UINT first = input.key == VK_RBUTTON   ? WM_RBUTTONDOWN
               : input.key == VK_MBUTTON ? WM_MBUTTONDOWN
                                         : WM_LBUTTONDOWN;
  // The frame's messages have the same order at a fixed distance. A right double click there is
  // 0x204 - 0x160 + 2 = 0xA6, WM_NCRBUTTONDBLCLK.
  if (isOnFrame) first += WM_NCLBUTTONDOWN - WM_LBUTTONDOWN;
  return first + (input.kind == Input::kRelease ? 1 : isSecondPress(input, window) ? 2 : 0);
}

std::optional<MSG> mouseMessage(const Input& input) {
  Target target = targetOf(input.point);
  if (input.kind == Input::kWheel) {
    WindowsHold hold;
    // The wheel goes where the keys go, not to the window under the pointer.
    target = {attention().focus ? attention().focus : attention().active, HTCLIENT};
  }
  auto window = findWindow(target.window);
  if (!window) return {};
  if (window->thread != GetCurrentThreadId()) {
    // The other thread decides anew what it means. The empty answer lets the caller drop its own
    // copy.
    window->queue->put(input);
    return {};
  }
  const bool isOnFrame = target.part != HTCLIENT;
  MSG message{target.window,    0,
              pressedButtons(), pointParameter(input.point),
              input.time,       {input.point.x, input.point.y}};
  if (input.kind == Input::kWheel) {
    message.message = WM_MOUSEWHEEL;
    // The high word holds the signed amount, the low one the buttons: -120 gives 0xFF880000. The
    // point stays in screen coordinates.
    message.wParam |= static_cast<DWORD>(input.wheel) << 16;
    return message;
  }
  if (isOnFrame) {
    // Here the part takes the place of the buttons, and the point stays in screen coordinates.
    message.wParam = static_cast<WPARAM>(target.part);
  } else {
    WindowsHold hold;
    message.lParam = pointParameter(input.point - clientOnScreen(*window));
    if (input.kind != Input::kMove) {
      // The button itself counts as the message leaves it.
      WPARAM own = input.key == VK_RBUTTON ? MK_RBUTTON : input.key == VK_MBUTTON ? MK_MBUTTON : MK_LBUTTON;
      // accept has not run yet, so the key state is still the one before this input. A press adds
      // its own bit here and a release takes it away.
      message.wParam = input.kind == Input::kPress ? message.wParam | own : message.wParam & ~own;
    }
  }
  if (input.kind == Input::kMove)
    message.message = isOnFrame ? WM_NCMOUSEMOVE : WM_MOUSEMOVE;
  else
    message.message = buttonMessage(input, *window, isOnFrame);
  return message;
}

// lParam: how often it repeats (always once), the character in the place of the keyboard's own code, Alt, whether it
// was down before, whether it goes up.
std::optional<MSG> keyMessage(const Input& input) {
  HWND handle;
  {
    WindowsHold hold;
    handle = attention().focus ? attention().focus : attention().active;
  }
  auto window = findWindow(handle);
  if (!window) return {};
  if (window->thread != GetCurrentThreadId()) {
    window->queue->put(input);
    return {};
  }
  const bool isUp = input.kind == Input::kKeyUp;
  const bool isAlt = GetKeyState(VK_MENU) < 0, wasDown = GetKeyState(static_cast<int>(input.key)) < 0;
  // Alt makes a system key unless Ctrl is held too; Alt itself and F10 are system keys in any
  // case.
  const bool isSystem =
      (isAlt && GetKeyState(VK_CONTROL) >= 0) || input.key == VK_MENU || input.key == VK_F10;
  // wasDown is read before accept changes it, so the release of a held key without a character
  // gives 0xC0000001.
  const DWORD parameter =
      1u | DWORD{input.character} << 16 | DWORD{isAlt} << 29 | DWORD{wasDown} << 30 | DWORD{isUp} << 31;
  const UINT plain = isUp ? WM_KEYUP : WM_KEYDOWN;
  return MSG{handle,     isSystem ? plain + (WM_SYSKEYDOWN - WM_KEYDOWN) : plain,
             input.key,  static_cast<LPARAM>(parameter),
             input.time, {input.point.x, input.point.y}};
}

/// A press activates the window that it hits, unless that one says no. False when the press is used up.
bool activateBy(const MSG& message, int part) {
  HWND top = nullptr;
  {
    WindowsHold hold;
    Window* window = windows().find(message.hwnd);
    if (!window) return false;
    Window& outer = topLevelOf(*window);
    // A top-level window that is disabled or refuses activation is left as it is, but the press
    // still goes on.
    if (outer.has(WS_DISABLED) || outer.extendedStyle & WS_EX_NOACTIVATE) return true;
    top = outer.handle;
  }
  // Sent after the lock is released, as the answer comes from a window procedure. That is why only
  // the handle of the top-level window is kept.
  LRESULT answer = SendMessageA(message.hwnd, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(top),
                                MAKELONG(static_cast<WORD>(part), static_cast<WORD>(message.message)));
  // The answer settles two separate things: whether to activate, and whether the press is used up.
  if (answer != MA_NOACTIVATE && answer != MA_NOACTIVATEANDEAT) activate(top, WA_CLICKACTIVE);
  return answer != MA_ACTIVATEANDEAT && answer != MA_NOACTIVATEANDEAT;
}

bool acceptMouse(const Input& input, const MSG& message) {
  bool isCaptured;
  {
    WindowsHold hold;
    isCaptured = attention().capture != nullptr;
  }
  checkWatcher();
  // The frame's mouse messages are numbered below WM_MOUSEFIRST, and mouseMessage has put the part
  // into their wParam.
  const bool isOnFrame = message.message < WM_MOUSEFIRST;
  const int part = isOnFrame ? static_cast<int>(message.wParam) : HTCLIENT;
  if (belongsToIgnoredPress(input)) return false;
  if (input.kind == Input::kPress) {
    // During a capture the message goes to the capturing window, but the press is noted for the
    // one that really lies below the pointer.
    const HWND pressed = isCaptured ? windowAt(input.point).window : message.hwnd;
    if (!notePress(input, pressed)) return false;
    // A button that is lit below the mouse has captured it already, and its window may still lie behind another one.
    if (pressed == message.hwnd && !activateBy(message, part)) return false;
  }
  if (!isCaptured)
    SendMessageA(message.hwnd, WM_SETCURSOR, reinterpret_cast<WPARAM>(message.hwnd),
                 MAKELONG(static_cast<WORD>(part), static_cast<WORD>(message.message)));
  return true;
}

bool isKey(const Input& input) {
  return input.kind == Input::kKeyDown || input.kind == Input::kKeyUp;
}

}  // namespace

Devices& devices() {
  return immortal<Devices>();
}

std::optional<MSG> messageOf(const Input& input) {
  return isKey(input) ? keyMessage(input) : mouseMessage(input);
}

bool accept(const Input& input, MSG& message) {
  if (input.kind != Input::kMove && input.kind != Input::kWheel) {
    WindowsHold hold;
    bool isDown = input.kind == Input::kPress || input.kind == Input::kKeyDown;
    // The state changes when the input is taken, so that GetKeyState in a handler fits the message
    // at hand. This happens even if acceptMouse then drops the press.
    auto& wasDown = devices().wasDown[input.key & 0xFF];
    // Only the change from up to down switches it; the repeats of a held key do not.
    if (isDown && !wasDown) devices().isOn[input.key & 0xFF] ^= true;
    wasDown = isDown;
  }
  return isKey(input) || input.kind == Input::kWheel || acceptMouse(input, message);
}

// Only clears keys. One that is held now is set when its own input is taken.
void forgetReleasedKeys() {
  // Not the mouse's buttons, which come first: the press of one may be what the window becomes active by.
  for (size_t key = VK_BACK; key < devices().wasDown.size(); ++key)
    if (!devices().isDown[key]) devices().wasDown[key] = false;
}

}  // namespace platform

using namespace platform;

SHORT WINAPI GetKeyState(int key) {
  WindowsHold hold;
  auto at = static_cast<size_t>(key & 0xFF);
  // Bit 15 makes the result negative while the key is down, bit 0 is the switch: a held key that
  // is on gives 0x8001.
  return static_cast<SHORT>((devices().wasDown[at] ? 0x8000 : 0) | devices().isOn[at]);
}

BOOL WINAPI GetCursorPos(LPPOINT point) {
  WindowsHold hold;
  *point = {devices().pointer.x, devices().pointer.y};
  return TRUE;
}

// The character comes with the key's message, so that it is right even when the program reads it late, or has put
// another key into the message.
BOOL WINAPI TranslateMessage(const MSG* message) {
  if (!message || (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN)) return FALSE;
  static constexpr int kSame[] = {VK_BACK, VK_TAB, VK_RETURN, VK_ESCAPE, VK_SPACE};
  // keyMessage has put the character into bits 16 to 23.
  BYTE character = LOBYTE(HIWORD(static_cast<uintptr_t>(message->lParam)));
  for (int key : kSame)
    if (message->wParam == static_cast<WPARAM>(key)) character = static_cast<BYTE>(key);
  if (!character) return TRUE;
  UINT kind = message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR;
  // A queue looks at posted messages before input, so the character arrives ahead of the next key.
  PostMessageA(message->hwnd, kind, character, message->lParam);
  return TRUE;
}
