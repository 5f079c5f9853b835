// Two arrows that change the number in the field beside them.

#include <algorithm>
#include <cstdlib>

#include "platform/gui/controls/Control.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

constexpr UINT_PTR kTimer = 0x5C02;

// The number lives in two places: number_ holds the last one set, and a buddy with UDS_SETBUDDYINT
// shows it as text that people may edit. Reads go through number(), which prefers valid text, and
// writes through set(), which clamps. Clicks, timer ticks and arrow keys meet in step(), which
// asks before it changes the number and tells the parent afterwards.
class UpDown : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    // Zero is a proper answer here, so an empty optional, not 0, sends the message on to the
    // switch.
    if (auto result = answerForNumber(message, wParam, lParam)) return *result;
    switch (message) {
      case WM_CREATE:
        if (has(UDS_AUTOBUDDY)) setBuddy(GetWindow(window_, GW_HWNDPREV));
        return 0;
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        press(partAt(pointOf(lParam)));
        return 0;
      case WM_TIMER:
        // Setting a timer with the same id replaces it, so the first wait, kFirstRepeat, gives way
        // to kNextRepeat.
        SetTimer(window_, kTimer, kNextRepeat, nullptr);
        if (pressed_) step(pressed_);
        return 0;
      case WM_LBUTTONUP:
        if (!pressed_) return 0;
        // Giving up the capture brings WM_CAPTURECHANGED. That case clears pressed_ and stops the
        // timer, so a press ends the same way when another window takes the capture.
        ReleaseCapture();
        tell(SB_ENDSCROLL);
        return 0;
      case WM_CAPTURECHANGED:
        pressed_ = 0;
        KillTimer(window_, kTimer);
        repaint();
        return 0;
      case WM_KEYDOWN:
        if (has(UDS_ARROWKEYS) && isEnabled()) step(wParam == VK_UP ? 1 : wParam == VK_DOWN ? -1 : 0);
        return 0;
      case UDM_SETBUDDY:
        return reinterpret_cast<LRESULT>(setBuddy(reinterpret_cast<HWND>(wParam)));
      case UDM_GETBUDDY:
        return reinterpret_cast<LRESULT>(buddy_);
    }
    return Control::answer(message, wParam, lParam);
  }

  /// It takes its width from the buddy, and the buddy's height.
  HWND setBuddy(HWND buddy) {
    HWND previous = std::exchange(buddy_, buddy);
    if (!buddy || !has(UDS_ALIGNRIGHT | UDS_ALIGNLEFT)) return previous;
    RECT own{}, other{};
    GetWindowRect(window_, &own);
    GetWindowRect(buddy, &other);
    MapWindowPoints(nullptr, parent(), reinterpret_cast<POINT*>(&other), 2);
    // The two share the buddy's former area: with a buddy 100 wide and arrows 16 wide, 84 remain
    // for the field, and right-aligned arrows start 84 from its left edge.
    int width = own.right - own.left, rest = other.right - other.left - width,
        height = other.bottom - other.top;
    bool isRight = has(UDS_ALIGNRIGHT);
    MoveWindow(buddy, isRight ? other.left : other.left + width, other.top, rest, height, TRUE);
    MoveWindow(window_, isRight ? other.left + rest : other.left, other.top, width, height, TRUE);
    return previous;
  }

  // ---- the number ---------------------------------------------------------------------------------------------

  Answer answerForNumber(UINT message, WPARAM wParam, LPARAM lParam) {
    auto pair = static_cast<uintptr_t>(lParam);
    switch (message) {
      case UDM_SETRANGE:
        // The high word is the first end and the low word the last, both signed: MAKELONG(100, 0)
        // gives first_ 0 and last_ 100.
        first_ = static_cast<SHORT>(HIWORD(pair));
        last_ = static_cast<SHORT>(LOWORD(pair));
        return 0;
      case UDM_GETRANGE:
        return static_cast<DWORD>(MAKELONG(last_, first_));
      case UDM_SETRANGE32:
        first_ = static_cast<int>(wParam);
        last_ = static_cast<int>(lParam);
        return 0;
      case UDM_GETRANGE32:
        if (wParam) *reinterpret_cast<int*>(wParam) = first_;
        if (lParam) *reinterpret_cast<int*>(lParam) = last_;
        return 0;
      case UDM_SETPOS:
        return set(static_cast<SHORT>(LOWORD(pair)));
      case UDM_SETPOS32:
        return set(static_cast<int>(lParam));
      // The high word says whether the buddy holds no number of the range.
      case UDM_GETPOS:
        return MAKELONG(number(), !isInField());
      case UDM_GETPOS32:
        if (lParam) *reinterpret_cast<BOOL*>(lParam) = !isInField();
        return number();
    }
    return std::nullopt;
  }

  bool writes() const { return buddy_ && has(UDS_SETBUDDYINT); }

  /// What people have typed counts.
  int typed(bool& isNumber) const {
    char text[32]{};
    GetWindowTextA(buddy_, text, sizeof text);
    std::string digits = text;
    std::erase(digits, ',');
    char* end;
    long value = strtol(digits.c_str(), &end, 10);
    isNumber =
        !digits.empty() && !*end && value >= std::min(first_, last_) && value <= std::max(first_, last_);
    return static_cast<int>(value);
  }
  bool isInField() const {
    bool isNumber = true;
    if (writes()) typed(isNumber);
    return isNumber;
  }
  int number() const {
    bool isNumber = false;
    int value = writes() ? typed(isNumber) : 0;
    return isNumber ? value : number_;
  }

  // Returns the position before the change, so number() has to run before the text is overwritten.
  // The range may run downwards, as 100 to 0 does, and clamp needs its bounds in order.
  int set(int wanted) {
    int previous = number();
    number_ = std::clamp(wanted, std::min(first_, last_), std::max(first_, last_));
    if (writes()) {
      std::string digits = std::to_string(number_);
      // A minus sign is no digit: -1234567 gets commas at 5 and then at 2 and becomes -1,234,567,
      // while -123 gets none.
      size_t first = number_ < 0 ? 1 : 0;
      if (!has(UDS_NOTHOUSANDS))
        for (size_t i = digits.size(); i > first + 3;) digits.insert(i -= 3, 1, ',');
      SetWindowTextA(buddy_, digits.c_str());
    }
    return previous;
  }

  void step(int arrow) {
    if (!arrow) return;
    int now = number();
    // The arrow that counts up moves towards last_: in a range from 100 to 0 its delta is -1.
    NMUPDOWN change{{}, now, last_ >= first_ ? arrow : -arrow};
    // A nonzero answer forbids the step.
    if (notify(UDN_DELTAPOS, change)) return;
    int next = now + change.iDelta, low = std::min(first_, last_), high = std::max(first_, last_);
    // In 0 to 100 with UDS_WRAP, 101 becomes 0 and -1 becomes 100; without it set() stops at the
    // end.
    if (has(UDS_WRAP) && (next < low || next > high)) next = next < low ? high : low;
    set(next);
    tell(SB_THUMBPOSITION);
  }

  // The position travels in 16 bits, so 70000 arrives as 4464; SB_ENDSCROLL carries 0.
  void tell(WORD what) const {
    WORD number = what == SB_THUMBPOSITION ? static_cast<WORD>(this->number()) : WORD{0};
    SendMessageA(parent(), has(UDS_HORZ) ? WM_HSCROLL : WM_VSCROLL,
                 static_cast<DWORD>(MAKELONG(what, number)), reinterpret_cast<LPARAM>(window_));
  }

  // ---- the arrows: 1 the one that counts up, -1 the other -----------------------------------------------------

  RECT partArea(int arrow) const {
    RECT place = area();
    if (has(UDS_HORZ))
      (arrow > 0 ? place.left : place.right) = place.right / 2;
    else
      (arrow > 0 ? place.bottom : place.top) = place.bottom / 2;
    return place;
  }
  int partAt(POINT point) const { return contains(partArea(1), point) ? 1 : -1; }

  // pressed_ is set before repaintNow(), so the arrow looks pressed during the first step, which
  // comes at once and not with the timer. A buddy that answers DLGC_HASSETSEL, as an edit does,
  // gets the focus.
  void press(int arrow) {
    pressed_ = arrow;
    SetCapture(window_);
    SetTimer(window_, kTimer, kFirstRepeat, nullptr);
    repaintNow();
    if (buddy_ && GetFocus() != buddy_ && SendMessageA(buddy_, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL)
      SetFocus(buddy_);
    step(arrow);
  }

  void paint(HDC dc, const RECT&) override {
    bool isFlat = has(UDS_HORZ);
    for (int arrow : {1, -1}) {
      auto way = arrow > 0 ? (isFlat ? look::Way::kRight : look::Way::kUp)
                           : (isFlat ? look::Way::kLeft : look::Way::kDown);
      look::spinButton(dc, partArea(arrow), way,
                       (lookStates() & look::kDisabled) | (pressed_ == arrow ? look::kPressed : 0));
    }
  }

  HWND buddy_ = nullptr;
  int first_ = 100, last_ = 0, number_ = 0;
  int pressed_ = 0;
};

}  // namespace

std::shared_ptr<Control> makeUpDown() {
  return std::make_shared<UpDown>();
}

}  // namespace platform
