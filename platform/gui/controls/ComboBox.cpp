/*
 * Turns the messages of a combo box into changes of its rows, its list window and its inner edit,
 * and tells the parent what came of them. answer() offers a message to the rows, the list, the
 * text and the input in turn, and the first to return a value ends the search. Mouse and keys lead
 * to open(), choose() or leave(), and the last two go through close(). Reports run the parent's
 * code at once, so the list's handle is cleared before CBN_CLOSEUP and the row selected before
 * CBN_SELCHANGE.
 */
#include "platform/gui/controls/ComboBox.h"

#include <algorithm>

#include "platform/gui/controls/CopyText.h"
#include "platform/gui/controls/InnerEdit.h"
#include "platform/gui/controls/Scroller.h"

namespace platform {
namespace {

/// Rows know the list box's messages.
UINT rowMessageOf(UINT message) {
  // WM_NULL stands for whatever is not about rows, so an LB_ message sent to the combo box itself
  // is not taken for one of its own.
  switch (message) {
    case CB_ADDSTRING:
      return LB_ADDSTRING;
    case CB_INSERTSTRING:
      return LB_INSERTSTRING;
    case CB_DELETESTRING:
      return LB_DELETESTRING;
    case CB_RESETCONTENT:
      return LB_RESETCONTENT;
    case CB_GETCOUNT:
      return LB_GETCOUNT;
    case CB_GETCURSEL:
      return LB_GETCURSEL;
    case CB_SETCURSEL:
      return LB_SETCURSEL;
    case CB_GETLBTEXT:
      return LB_GETTEXT;
    case CB_GETLBTEXTLEN:
      return LB_GETTEXTLEN;
    case CB_FINDSTRING:
      return LB_FINDSTRING;
    case CB_FINDSTRINGEXACT:
      return LB_FINDSTRINGEXACT;
    case CB_SELECTSTRING:
      return LB_SELECTSTRING;
    case CB_GETITEMDATA:
      return LB_GETITEMDATA;
    case CB_SETITEMDATA:
      return LB_SETITEMDATA;
    default:
      return WM_NULL;
  }
}

/// The others are for the edit.
bool isForList(int key) {
  // Home and End are left out: in the edit they move the caret.
  return key == VK_UP || key == VK_DOWN || key == VK_PRIOR || key == VK_NEXT || key == VK_F4 ||
         key == VK_RETURN || key == VK_ESCAPE;
}

}  // namespace

LRESULT ComboBox::answer(UINT message, WPARAM wParam, LPARAM lParam) {
  if (auto result = answerForRows(message, wParam, lParam)) return *result;
  if (auto result = answerForList(message, wParam, lParam)) return *result;
  if (auto result = answerForText(message, wParam, lParam)) return *result;
  if (auto result = answerForInput(message, wParam, lParam)) return *result;
  switch (message) {
    case WM_CREATE: {
      auto& wanted = *reinterpret_cast<CREATESTRUCTA*>(lParam);
      // Sends the size through takeHeight() while there is no edit to move yet. With text 13 high
      // the closed box is 21, so a wanted height of 121 leaves 100 for the list.
      SetWindowPos(window_, nullptr, 0, 0, wanted.cx, wanted.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
      // CBS_DROPDOWNLIST (3) contains the bit of CBS_DROPDOWN (2), so both bits must be compared.
      if ((style() & CBS_DROPDOWNLIST) == CBS_DROPDOWN)
        edit_ = makeInnerEdit(window_, editArea(area()), ES_AUTOHSCROLL, 0, wanted.lpszName);
      return 0;
    }
    case WM_DESTROY:
      close();
      return 0;
    case WM_WINDOWPOSCHANGING:
      takeHeight(*reinterpret_cast<WINDOWPOS*>(lParam));
      return 0;
    case WM_SETFONT:
      // The base class stores the font first, since the closed height is measured in it. The
      // height 0 below is less than the closed one, so takeHeight() corrects the field and keeps
      // the list's height.
      Control::answer(message, wParam, lParam);
      if (edit_) SendMessageA(edit_, message, wParam, lParam);
      SetWindowPos(window_, nullptr, 0, 0, area().right, 0, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
      return 0;
    case WM_GETDLGCODE:
      return dialogCode(reinterpret_cast<MSG*>(lParam));
    case WM_COMMAND:
      heardFromEdit(HIWORD(wParam));
      return 0;
    case WM_CTLCOLOREDIT:
    case WM_CTLCOLORSTATIC:
      // The parent knows the combo box and not the edit in it, so the question goes on in the
      // combo box's name.
      return SendMessageA(parent(), message, wParam, reinterpret_cast<LPARAM>(window_));
  }
  return Control::answer(message, wParam, lParam);
}

Control::Answer ComboBox::answerForRows(UINT message, WPARAM wParam, LPARAM lParam) {
  auto result = rows_.answer(rowMessageOf(message), wParam, lParam, has(CBS_SORT));
  if (!result) return result;
  // A choice made by the program is shown but not reported: CBN_SELCHANGE comes from choose()
  // alone.
  if (message == CB_SETCURSEL || message == CB_SELECTSTRING || message == CB_RESETCONTENT) showChoice();
  repaint();
  return result;
}

Control::Answer ComboBox::answerForList(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case CB_SHOWDROPDOWN:
      wParam ? open() : leave();
      return TRUE;
    case CB_GETDROPPEDSTATE:
      return list_ != nullptr;
    case CB_GETITEMHEIGHT: {
      RECT field = look::comboField({0, 0, 0, closedHeight()});
      return static_cast<int>(wParam) == -1 ? field.bottom - field.top : textHeight();
    }
    case CB_GETDROPPEDWIDTH:
      return std::max<int>(listWidth_, area().right);
    case CB_SETDROPPEDWIDTH:
      listWidth_ = static_cast<int>(wParam);
      return listWidth_;
    case CB_GETDROPPEDCONTROLRECT:
      *reinterpret_cast<RECT*>(lParam) = listArea();
      return TRUE;
  }
  return std::nullopt;
}

Control::Answer ComboBox::answerForText(UINT message, WPARAM wParam, LPARAM lParam) {
  std::string_view chosen = rows_.text(rows_.selected());
  auto ends = static_cast<uintptr_t>(lParam);
  switch (message) {
    case WM_SETTEXT:
      return edit_ ? SendMessageA(edit_, message, wParam, lParam) : CB_ERR;
    case WM_GETTEXT:
      return edit_ ? SendMessageA(edit_, message, wParam, lParam)
                   : copyText(chosen, reinterpret_cast<LPSTR>(lParam), wParam);
    case WM_GETTEXTLENGTH:
      return edit_ ? SendMessageA(edit_, message, wParam, lParam) : static_cast<LRESULT>(chosen.size());
    case CB_LIMITTEXT:
      return edit_ ? SendMessageA(edit_, EM_LIMITTEXT, wParam, 0) : TRUE;
    case CB_GETEDITSEL:
      return edit_ ? SendMessageA(edit_, EM_GETSEL, wParam, lParam) : CB_ERR;
    case CB_SETEDITSEL:
      if (!edit_) return CB_ERR;
      // The end is signed: an lParam of 0xFFFF0000 gives 0 and -1, which selects the whole text.
      SendMessageA(edit_, EM_SETSEL, LOWORD(ends), static_cast<SHORT>(HIWORD(ends)));
      return TRUE;
  }
  return std::nullopt;
}

Control::Answer ComboBox::answerForInput(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
      if (!hasFocus()) SetFocus(window_);
      list_ ? leave() : open();
      return 0;
    case WM_MOUSEWHEEL:
      return list_ ? SendMessageA(list_, message, wParam, lParam) : 0;
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
      if (press(static_cast<int>(wParam), message == WM_SYSKEYDOWN)) return 0;
      break;
    case kKeyInEdit: {
      auto& key = *reinterpret_cast<MSG*>(lParam);
      bool isKey = key.message == WM_KEYDOWN || key.message == WM_SYSKEYDOWN;
      auto code = static_cast<int>(key.wParam);
      return isKey && isForList(code) && press(code, key.message == WM_SYSKEYDOWN);
    }
    case WM_CHAR:
      type(static_cast<char>(wParam));
      return 0;
    case WM_SETFOCUS:
      if (edit_) {
        // CBN_SETFOCUS follows from the edit's EN_SETFOCUS; a report here would tell the parent
        // twice.
        giveFocusTo(edit_);
        return 0;
      }
      repaint();
      report(CBN_SETFOCUS);
      return 0;
    case WM_KILLFOCUS:
      if (edit_) return 0;
      focusWent();
      repaint();
      report(CBN_KILLFOCUS);
      return 0;
  }
  return std::nullopt;
}

LRESULT ComboBox::dialogCode(const MSG* message) const {
  // An open list has its own use for the keys that press the dialog's buttons.
  bool isForList = list_ && message && message->message == WM_KEYDOWN &&
                   (message->wParam == VK_RETURN || message->wParam == VK_ESCAPE);
  return DLGC_WANTARROWS | DLGC_WANTCHARS | (isForList ? DLGC_WANTMESSAGE : 0);
}

void ComboBox::open() {
  if (list_ || !isEnabled()) return;
  report(CBN_DROPDOWN);  // some fill the list only now
  // The handler may have destroyed the window or opened the list itself. listArea() must come
  // after it, because it counts the rows.
  if (!IsWindow(window_) || list_) return;
  isMarkedByKey_ = false;
  list_ = openDropList(*this, window_, listArea());
  repaint();
}

void ComboBox::close() {
  // Cleared first: releasing the capture or destroying the list may lead back here, and that call
  // must find nothing to close.
  HWND list = std::exchange(list_, nullptr);
  if (!list) return;
  if (GetCapture() == list) ReleaseCapture();
  DestroyWindow(list);
  repaint();
  report(CBN_CLOSEUP);
}

// The parent hears CBN_CLOSEUP if a list was open, then CBN_SELENDOK and, only when the row
// differs from the selected one, CBN_SELCHANGE. At the last two the new row is already selected
// and shown.
void ComboBox::choose(int row) {
  close();
  bool isNew = row != rows_.selected();
  rows_.select(row);
  showChoice();
  report(CBN_SELENDOK);
  if (isNew) report(CBN_SELCHANGE);
}

void ComboBox::leave() {
  if (!list_) return;
  close();
  report(CBN_SELENDCANCEL);
}

/// Tab takes the row to which the arrows have led; a press elsewhere has closed the list already.
void ComboBox::focusWent() {
  if (list_ && isMarkedByKey_)
    choose(markedRow());
  else
    leave();
}

// Needs an open list. The mark is the list window's own and becomes the selection only in
// choose().
int ComboBox::markedRow() const {
  return static_cast<int>(SendMessageA(list_, LB_GETCURSEL, 0, 0));
}

bool ComboBox::press(int key, bool isAlt) {
  // F4 alone, or Alt with Up or Down. Alt+F4 fits neither and ends in false below, so the default
  // handling still gets it.
  if (key == VK_F4 ? !isAlt : isAlt && (key == VK_DOWN || key == VK_UP)) {
    list_ ? choose(markedRow()) : open();
    return true;
  }
  if (isAlt) return false;
  if (list_ && key == VK_ESCAPE) return leave(), true;
  if (list_ && key == VK_RETURN) return choose(markedRow()), true;
  if (key == VK_RETURN || key == VK_ESCAPE) return false;
  constexpr int kPage = 8;
  auto row = rowByKey(key, rows_.selected(), rows_.count(), kPage);
  if (!row) return false;
  if (list_) {
    isMarkedByKey_ = true;
    // The open list moves its mark itself; rowByKey() has only told whether the key moves at all.
    SendMessageA(list_, WM_KEYDOWN, static_cast<WPARAM>(key), 0);
  } else if (*row != rows_.selected()) {
    choose(*row);
  }
  return true;
}

void ComboBox::type(char letter) {
  if (list_) {
    isMarkedByKey_ = true;
    // By way of BYTE, since a signed char such as 0xE4 would arrive as a huge number.
    SendMessageA(list_, WM_CHAR, static_cast<BYTE>(letter), 0);
    return;
  }
  int row = rows_.find({&letter, 1}, rows_.selected(), false);
  if (row >= 0 && row != rows_.selected()) choose(row);
}

void ComboBox::showChoice() {
  if (edit_) {
    SetWindowTextA(edit_, std::string(rows_.text(rows_.selected())).c_str());
    // Selected whole, so that typing replaces it.
    SendMessageA(edit_, EM_SETSEL, 0, -1);
  }
  repaint();
}

std::shared_ptr<Control> makeComboBox() {
  return std::make_shared<ComboBox>();
}

}  // namespace platform
