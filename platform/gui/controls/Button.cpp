// Buttons of all kinds.

#include <algorithm>

#include "platform/gui/controls/Control.h"

namespace platform {
namespace {

// Input goes through answerForInput to press, setDown and release, and a completed press ends in
// click, which changes the check by type and reports to the parent. pressedBy_ tells what holds
// the button, isDown_ whether it looks pressed: the mouse can leave the button during a press,
// which clears the second but not the first.
class Button : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (auto result = answerForInput(message, wParam, lParam)) return *result;
    switch (message) {
      case WM_GETDLGCODE:
        return dialogCode();
      // A frame does not stand between the mouse and what it surrounds.
      case WM_NCHITTEST:
        if (type() == BS_GROUPBOX) return HTTRANSPARENT;
        break;
      case WM_SETTEXT:
        return setText(wParam, lParam);
      case WM_ENABLE:
        // Disabling in the middle of a press drops it, so the later release does not click.
        if (!wParam) giveUp();
        break;

      case BM_GETCHECK:
        return static_cast<LRESULT>(check_);
      case BM_SETCHECK:
        setCheck(wParam);
        return 0;
      case BM_GETSTATE:
        return static_cast<LRESULT>(check_ | (isDown_ ? BST_PUSHED : 0) | (hasFocus() ? BST_FOCUS : 0));
      case BM_SETSTATE:
        setDown(wParam);
        return 0;
      case BM_SETSTYLE:
        SetWindowLongA(window_, GWL_STYLE,
                       static_cast<LONG>((style() & ~BS_TYPEMASK) | (wParam & BS_TYPEMASK)));
        if (lParam) repaint();
        return 0;
      case BM_CLICK:
        if (isEnabled()) click();
        return 0;
      case BM_SETDONTCLICK:
        isFocusQuiet_ = wParam;
        return 0;
    }
    return Control::answer(message, wParam, lParam);
  }

  // ---- what it is ---------------------------------------------------------------------------------------------

  DWORD type() const { return style() & BS_TYPEMASK; }
  bool isRadio() const { return type() == BS_RADIOBUTTON || type() == BS_AUTORADIOBUTTON; }
  bool isPush() const { return type() <= BS_DEFPUSHBUTTON || has(BS_PUSHLIKE); }

  // Besides the dialog manager, choose() asks this of its neighbours to learn which of them are
  // radio buttons.
  LRESULT dialogCode() const {
    switch (type()) {
      case BS_PUSHBUTTON:
        return DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON;
      case BS_DEFPUSHBUTTON:
        return DLGC_BUTTON | DLGC_DEFPUSHBUTTON;
      case BS_RADIOBUTTON:
      case BS_AUTORADIOBUTTON:
        return DLGC_BUTTON | DLGC_RADIOBUTTON;
      case BS_GROUPBOX:
        return DLGC_STATIC;
      default:
        return DLGC_BUTTON;
    }
  }

  // ---- press and click ----------------------------------------------------------------------------------------

  Answer answerForInput(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        press(kByMouse);
        return 0;
      case WM_MOUSEMOVE:
        // With the capture held, moves outside arrive as well: the button rises when the pointer
        // leaves and sinks again when it returns.
        if (pressedBy_ == kByMouse) setDown(contains(area(), pointOf(lParam)));
        return 0;
      case WM_LBUTTONUP:
        if (pressedBy_ == kByMouse) release(contains(area(), pointOf(lParam)));
        return 0;
      case WM_CAPTURECHANGED:
        if (pressedBy_ == kByMouse) giveUp();
        return 0;
      case WM_KEYDOWN:
        if (wParam == VK_SPACE && isEnabled()) press(kByKey);
        break;
      case WM_KEYUP:
        // A key has no place, so its release counts as inside.
        if (wParam == VK_SPACE && pressedBy_ == kByKey) release(true);
        return 0;
      case WM_SETFOCUS:
        focusCame();
        return 0;
      case WM_KILLFOCUS:
        focusWent();
        return 0;
    }
    return std::nullopt;
  }

  enum Press { kNot, kByMouse, kByKey };

  void press(Press how) {
    // Repeated WM_KEYDOWN from a held space bar ends here, as does a mouse press while the key
    // holds the button.
    if (pressedBy_ != kNot || type() == BS_GROUPBOX) return;
    // Set before SetFocus, because focusCame reads it and would otherwise click an unchecked radio
    // button at once.
    pressedBy_ = how;
    if (how == kByMouse) {
      // The focus comes with the press: a radio button reports its click at the release, once.
      if (!hasFocus()) SetFocus(window_);
      // Handlers of the focus change may have disabled the button, which gives the press up, or
      // destroyed it; then the capture must not be taken.
      if (pressedBy_ == kNot || !IsWindow(window_)) return;
      SetCapture(window_);
    }
    setDown(true);
  }

  void release(bool isInside) {
    // Read before setDown(false) clears it. A click needs both: the button still looks pressed and
    // the release is inside.
    bool wasDown = isDown_ && isInside;
    // Cleared before ReleaseCapture, which sends WM_CAPTURECHANGED: with kByMouse still set, that
    // message would be taken for a lost capture.
    Press how = std::exchange(pressedBy_, kNot);
    setDown(false);
    // First: the handler may run a dialog, or destroy this button.
    if (how == kByMouse && GetCapture() == window_) ReleaseCapture();
    if (wasDown) click();
  }

  void giveUp() {
    // Ends a press without a click. The capture is given back if this window still has it.
    if (std::exchange(pressedBy_, kNot) == kByMouse && GetCapture() == window_) ReleaseCapture();
    setDown(false);
  }

  void click() {
    switch (type()) {
      case BS_GROUPBOX:
        return;
      case BS_AUTOCHECKBOX:
        // A third state set from outside goes to unchecked, not to checked.
        setCheck(check_ == BST_UNCHECKED ? BST_CHECKED : BST_UNCHECKED);
        break;
      case BS_AUTO3STATE:
        // Goes round from unchecked (0) to checked (1) to indeterminate (2) and back.
        setCheck((check_ + 1) % 3);
        break;
      case BS_AUTORADIOBUTTON:
        choose();
        break;
    }
    // Comes after the check has changed, so a handler that asks BM_GETCHECK gets the new state.
    // Types without "AUTO" skip the change and leave it to the parent.
    report(BN_CLICKED);
  }

  /// Of its group, which begins with WS_GROUP and ends before the next.
  void choose() {
    auto startsGroup = [](HWND window) { return GetWindowLongA(window, GWL_STYLE) & LONG{WS_GROUP}; };
    HWND first = window_;
    // Goes back to the nearest sibling with WS_GROUP, this button included, or to the very first
    // if none has it.
    while (!startsGroup(first)) {
      HWND before = GetWindow(first, GW_HWNDPREV);
      if (!before) break;
      first = before;
    }
    HWND other = first;
    // The first window may carry WS_GROUP itself, so the test waits until the walk has moved on.
    // With groups starting at A and D, choosing C visits A, B and C and stops at D.
    do {
      // Asked by message, so other controls in the group are recognised for what they are and left
      // alone.
      bool isRadio = SendMessageA(other, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON;
      if (isRadio && other != window_) SendMessageA(other, BM_SETCHECK, BST_UNCHECKED, 0);
      other = GetWindow(other, GW_HWNDNEXT);
    } while (other && !startsGroup(other));
    setCheck(BST_CHECKED);
  }

  void setCheck(WPARAM check) {
    // Tab enters a group at its checked button.
    if (isRadio()) {
      DWORD now = style(), next = check ? now | WS_TABSTOP : now & ~WS_TABSTOP;
      if (next != now) SetWindowLongA(window_, GWL_STYLE, static_cast<LONG>(next));
    }
    if (std::exchange(check_, check) != check) repaintNow();
  }

  void setDown(bool isDown) {
    // An unchanged state draws nothing, so mouse moves within a pressed button cause no
    // repainting.
    if (std::exchange(isDown_, isDown) == isDown) return;
    if (type() == BS_OWNERDRAW)
      letDraw(ODA_SELECT);
    else
      repaintNow();
  }

  void focusCame() {
    if (type() == BS_OWNERDRAW)
      letDraw(ODA_FOCUS);
    else
      repaint();
    if (has(BS_NOTIFY)) report(BN_SETFOCUS);
    // Focus that comes by keyboard chooses the radio button. The exceptions are one already
    // checked, a press under way, which clicks by itself, and a parent that asked for quiet with
    // BM_SETDONTCLICK.
    if (isRadio() && !check_ && pressedBy_ == kNot && !isFocusQuiet_) click();
  }

  void focusWent() {
    // A press does not survive the loss of focus: the key's release would go to another window.
    giveUp();
    if (type() == BS_OWNERDRAW)
      letDraw(ODA_FOCUS);
    else
      repaint();
    if (has(BS_NOTIFY)) report(BN_KILLFOCUS);
  }

  LRESULT setText(WPARAM wParam, LPARAM lParam) {
    // layPaper lays no ground for a group box, so without this the new text would be drawn over
    // the old.
    if (type() == BS_GROUPBOX) {  // the old text stands on its parent's ground
      RECT place = area();
      MapWindowPoints(window_, parent(), reinterpret_cast<POINT*>(&place), 2);
      InvalidateRect(parent(), &place, TRUE);
    }
    return Control::answer(WM_SETTEXT, wParam, lParam);
  }

  // ---- painting -----------------------------------------------------------------------------------------------

  UINT paperMessage() const override {
    return isPush() || type() == BS_OWNERDRAW ? WM_CTLCOLORBTN : WM_CTLCOLORSTATIC;
  }

  void layPaper(HDC dc, const RECT& area, HBRUSH paper) override {
    // The ground of a group box would cover the controls it surrounds; an owner-drawn button is
    // left to its parent.
    if (type() == BS_OWNERDRAW || type() == BS_GROUPBOX) return;
    Control::layPaper(dc, area, paper);
  }

  void paint(HDC dc, const RECT& area) override {
    look::States states = lookStates() | (isDown_ ? look::kPressed : 0) |
                          (check_ == BST_CHECKED         ? look::kChecked
                           : check_ == BST_INDETERMINATE ? look::kMixed
                                                         : 0);
    if (type() == BS_OWNERDRAW) return letDraw(ODA_DRAWENTIRE, dc);
    if (type() == BS_GROUPBOX) return look::groupBox(dc, area, text(), states);
    // Past this line come push buttons and, through BS_PUSHLIKE, check boxes and radio buttons
    // that look like them.
    if (!isPush()) return paintChoice(dc, area, states);
    if (type() == BS_DEFPUSHBUTTON) states |= look::kDefault;
    // A checked push-like button looks pressed for as long as its check is set, the indeterminate
    // state included.
    if (check_) states |= look::kPressed;
    look::pushButton(dc, area, text(), states);
  }

  void paintChoice(HDC dc, const RECT& area, look::States states) {
    std::string label = text();
    bool isBoxRight = has(BS_LEFTTEXT);
    RECT place{isBoxRight ? area.left : area.left + look::kCheckText, area.top,
               isBoxRight ? area.right - look::kCheckText : area.right, area.bottom};
    UINT format = has(BS_MULTILINE) ? DT_WORDBREAK : DT_SINGLELINE;
    // Given the width at which to wrap; DT_CALCRECT then draws nothing and fills in the size the
    // label takes.
    RECT needed{0, 0, place.right - place.left, 0};
    DrawTextA(dc, label.data(), static_cast<int>(label.size()), &needed, format | DT_CALCRECT);
    // Box and label are placed as one block, as high as the higher of the two. In an area 40 high,
    // a block of 16 centred begins 12 below the top.
    int height = std::max<int>(needed.bottom, look::kCheckBox);
    // BS_VCENTER is BS_TOP and BS_BOTTOM together, so it serves as the mask. Both bits or neither
    // lead to the centre.
    DWORD vertical = style() & BS_VCENTER;
    int top = vertical == BS_TOP      ? area.top
              : vertical == BS_BOTTOM ? area.bottom - height
                                      : area.top + (area.bottom - area.top - height) / 2;
    POINT box{isBoxRight ? area.right - look::kCheckBox : area.left, top};
    (isRadio() ? look::radioButton : look::checkBox)(dc, box, states);
    // Without a label there is nothing for the focus frame to surround either.
    if (label.empty()) return;
    place.top = top;
    look::text(dc, place, label, format, states);
    if (states & look::kFocused)
      look::focus(dc, {place.left - 1, top - 1, std::min(place.left + needed.right + 1, area.right),
                       top + needed.bottom + 1});
  }

  /// One action at a time: handlers that answer to SELECT and FOCUS by invalidating the parent, which paints this
  /// button again, would never come to rest if a repaint brought either of them.
  void letDraw(UINT action, HDC dc) {
    DRAWITEMSTRUCT item{};
    item.CtlType = ODT_BUTTON;
    item.CtlID = static_cast<UINT>(id());
    item.itemAction = action;
    // A disabled button reports that state alone, even if it has the focus.
    item.itemState = isEnabled() ? (isDown_ ? ODS_SELECTED : 0) | (hasFocus() ? ODS_FOCUS : 0) : ODS_DISABLED;
    item.hwndItem = window_;
    item.hDC = dc;
    item.rcItem = area();
    // Sent, not posted: item and dc are good just until this call returns.
    SendMessageA(parent(), WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
  }
  void letDraw(UINT action) {
    // A hidden button has nothing to update; when it is shown, painting brings ODA_DRAWENTIRE.
    if (!IsWindowVisible(window_)) return;
    with([&](HDC dc) {
      askPaper(dc);
      letDraw(action, dc);
    });
  }

  WPARAM check_ = BST_UNCHECKED;
  Press pressedBy_ = kNot;
  bool isDown_ = false;
  bool isFocusQuiet_ = false;
};

}  // namespace

std::shared_ptr<Control> makeButton() {
  return std::make_shared<Button>();
}

}  // namespace platform
