// An address of four numbers, each in an edit of its own.

#include <algorithm>
#include <cstdlib>

#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/InnerEdit.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

// Shows an address as four number edits with dots between them and answers the IPM messages from
// their texts. The texts are the only store of the address; fields_ adds just the windows and the
// allowed ranges. Each edit's control number is its index in fields_, by which take and heard know
// where a key or notification came from. Keys reach take before the edit sees them, changes arrive
// afterwards in heard, and both move the focus through enter.
constexpr int kFields = 4, kDot = 3;  // a dot's width
// Also the caret's place behind a full number, which heard and enter rely on.
constexpr size_t kDigits = 3;

class IpAddress : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    // The answer is optional, so a result of 0 still counts as answered and ends here.
    if (auto result = answerForAddress(message, wParam, lParam)) return *result;
    switch (message) {
      case WM_CREATE:
        for (int i = 0; i < kFields; ++i) {
          fields_[i].edit = makeInnerEdit(window_, fieldArea(i), ES_CENTER | ES_NUMBER | ES_AUTOHSCROLL, i);
          SendMessageA(fields_[i].edit, EM_LIMITTEXT, kDigits, 0);
        }
        return 0;
      case WM_SIZE:
        for (int i = 0; i < kFields; ++i) {
          RECT place = fieldArea(i);
          MoveWindow(fields_[i].edit, place.left, place.top, place.right - place.left,
                     place.bottom - place.top, TRUE);
        }
        return 0;
      case WM_SETFONT:
        for (auto& field : fields_) SendMessageA(field.edit, message, wParam, lParam);
        break;
      case WM_SETFOCUS:
        // The control does not keep the focus itself but hands it to the first field.
        enter(0);
        return 0;
      case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
      case WM_CTLCOLOREDIT:
      case WM_CTLCOLORSTATIC:
        // The parent is given this control's window in place of the edit's, which it does not
        // know.
        return SendMessageA(parent(), message, wParam, reinterpret_cast<LPARAM>(window_));
      case WM_COMMAND:
        heard(LOWORD(wParam), HIWORD(wParam));
        return 0;
      case kKeyInEdit:
        return take(*reinterpret_cast<MSG*>(lParam));
    }
    return Control::answer(message, wParam, lParam);
  }

  Answer answerForAddress(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
      case IPM_CLEARADDRESS:
        for (auto& field : fields_) SetWindowTextA(field.edit, "");
        return 0;
      case IPM_SETADDRESS:
        // The first field takes the highest byte: 0xC0A80001 is shifted by 24, 16, 8 and 0 and
        // shows 192, 168, 0 and 1.
        for (int i = 0; i < kFields; ++i) set(i, static_cast<BYTE>(lParam >> (8 * (kFields - 1 - i))));
        return 0;
      case IPM_GETADDRESS: {
        DWORD address = 0;
        // A blank field counts as 0 in the address; the result below, the number of filled fields,
        // tells the two apart.
        for (int i = 0; i < kFields; ++i) address = address << 8 | static_cast<BYTE>(value(i));
        if (lParam) *reinterpret_cast<DWORD*>(lParam) = address;
        return std::ranges::count_if(fields_,
                                     [](auto& field) { return GetWindowTextLengthA(field.edit) > 0; });
      }
      case IPM_ISBLANK:
        return std::ranges::none_of(fields_,
                                    [](auto& field) { return GetWindowTextLengthA(field.edit) > 0; });
      case IPM_SETRANGE: {
        auto range = static_cast<uintptr_t>(lParam);
        // The low byte is the lower bound: 0xC80A allows 10 to 200. A reversed range is refused,
        // because std::clamp in heard needs low <= high.
        if (wParam >= kFields || LOBYTE(range) > HIBYTE(range)) return FALSE;
        fields_[wParam].low = LOBYTE(range);
        fields_[wParam].high = HIBYTE(range);
        return TRUE;
      }
      case IPM_SETFOCUS: {  // a number beyond the last: where something is missing
        int field = static_cast<int>(wParam);
        for (int i = kFields - 1; wParam >= kFields && i >= 0; --i)
          if (!GetWindowTextLengthA(fields_[i].edit) || i == 0) field = i;
        enter(field);
        return 0;
      }
    }
    return std::nullopt;
  }

  Frame frame() const override { return Frame::kAlwaysField; }
  UINT paperMessage() const override { return isEnabled() ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC; }

  void paint(HDC dc, const RECT& area) override {
    for (auto& field : fields_) enableLikeOwner(field.edit);
    // One dot stands in the gap behind each field but the last.
    for (int i = 0; i + 1 < kFields; ++i) {
      int left = fieldArea(i).right;
      look::text(dc, {left, area.top + 1, left + kDot, area.bottom}, ".", DT_SINGLELINE | DT_NOCLIP,
                 lookStates() & look::kDisabled);
    }
  }

  RECT fieldArea(int field) const {
    RECT whole = area();
    // With 129 pixels a field is (129 - 9) / 4 = 30 wide and the fields begin at 0, 33, 66 and 99.
    // Up to three pixels that do not divide stay free on the right.
    int width = (whole.right - (kFields - 1) * kDot) / kFields, left = field * (width + kDot);
    return {left, whole.top, left + width, whole.bottom};
  }

  int value(int field) const {
    // Room for three digits and the closing zero. An empty text reads as 0.
    char text[kDigits + 1]{};
    GetWindowTextA(fields_[field].edit, text, sizeof text);
    return atoi(text);
  }
  void set(int field, int value) { SetWindowTextA(fields_[field].edit, std::to_string(value).c_str()); }

  /// With its number selected, or, when one comes backwards, behind it.
  void enter(int field, bool isBackwards = false) {
    // Callers may pass field + 1 without a check; behind the last field nothing happens.
    if (field < 0 || field >= kFields) return;
    giveFocusTo(fields_[field].edit);
    // An end of -1 means the end of the text. From 0 this selects the whole number; from 3 it
    // leaves a bare caret at the end, even if there are fewer digits.
    SendMessageA(fields_[field].edit, EM_SETSEL, isBackwards ? kDigits : 0, -1);
  }

  // True keeps the key from the edit.
  bool take(const MSG& key) {
    auto field = static_cast<int>(GetDlgCtrlID(key.hwnd));
    DWORD begin, end;
    SendMessageA(key.hwnd, EM_GETSEL, reinterpret_cast<WPARAM>(&begin), reinterpret_cast<LPARAM>(&end));
    auto length = static_cast<DWORD>(GetWindowTextLengthA(key.hwnd));
    if (key.message == WM_CHAR && (key.wParam == '.' || key.wParam == ' ')) {
      // A dot or space is swallowed in any case but moves on only from a filled field with nothing
      // selected. After "192" the focus has already moved, so the dot typed next does not skip
      // another field.
      if (length && begin == end) enter(field + 1);
      return true;
    }
    // In an empty field the caret is at both ends, so either direction leaves it.
    bool isAtStart = begin == end && begin == 0, isAtEnd = begin == end && end == length;
    bool goesBack = (key.message == WM_KEYDOWN && key.wParam == VK_LEFT) ||
                    (key.message == WM_CHAR && key.wParam == '\b');
    bool goesOn = key.message == WM_KEYDOWN && key.wParam == VK_RIGHT;
    // Arrow left and backspace at the start go to the end of the number before; backspace deletes
    // nothing on the way.
    if (isAtStart && goesBack && field > 0) return enter(field - 1, true), true;
    if (isAtEnd && goesOn && field + 1 < kFields) return enter(field + 1), true;
    return false;
  }

  void heard(int field, WORD what) {
    if (field >= kFields) return;
    HWND edit = fields_[field].edit;
    if (what == EN_CHANGE) {
      report(EN_CHANGE);
      // The third digit moves on, if it was typed.
      DWORD caret = 0;
      SendMessageA(edit, EM_GETSEL, 0, reinterpret_cast<LPARAM>(&caret));
      // A text set by the program leaves the caret at 0 and so moves no focus. In the last field
      // enter does nothing.
      if (GetFocus() == edit && caret == kDigits) enter(field + 1);
    }
    // A blank field stays blank when it is left. Otherwise the number is brought into range, so
    // 250 in a range of 10 to 200 becomes 200, and the parent is told the corrected value, even if
    // nothing changed.
    if (what == EN_KILLFOCUS && GetWindowTextLengthA(edit)) {
      int typed = value(field), nearest = std::clamp<int>(typed, fields_[field].low, fields_[field].high);
      if (nearest != typed) set(field, nearest);
      NMIPADDRESS changed{{}, field, nearest};
      notify(IPN_FIELDCHANGED, changed);
    }
  }

  struct {
    HWND edit = nullptr;
    BYTE low = 0, high = 255;
  } fields_[kFields];
};

}  // namespace

std::shared_ptr<Control> makeIpAddress() {
  return std::make_shared<IpAddress>();
}

}  // namespace platform
