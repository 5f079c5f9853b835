#include "platform/gui/controls/Edit.h"

#include <algorithm>
#include <cstring>

#include "platform/gui/controls/Clipboard.h"
#include "platform/include/commctrl.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

char upper(char letter) {
  for (int i = 'A'; i < 0x100; ++i)
    if (char capital = static_cast<char>(i); capital != letter && foldCase(capital) == letter) return capital;
  return letter;
}

bool isHeld(int key) {
  return GetKeyState(key) < 0;
}

}  // namespace

LRESULT Edit::answer(UINT message, WPARAM wParam, LPARAM lParam) {
  if (has(ES_MULTILINE) && scroller_.take(window_, message, wParam, lParam)) return 0;
  auto* letters = reinterpret_cast<LPSTR>(lParam);
  switch (message) {
    case WM_CREATE: {
      auto* title = reinterpret_cast<CREATESTRUCTA*>(lParam)->lpszName;
      text_.set(title ? title : "");
      return 0;
    }
    case WM_GETDLGCODE:
      return dialogCode(reinterpret_cast<MSG*>(lParam));
    case WM_SETTEXT:
      setText(letters);
      return TRUE;
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(text_.text().size());
    case WM_GETTEXT:
      return copyText(letters, wParam);

    case WM_CHAR:
      type(static_cast<char>(wParam));
      return 0;
    case WM_KEYDOWN:
      press(static_cast<int>(wParam));
      return 0;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_MOUSEMOVE:
    case WM_LBUTTONUP:
      click(message, pointOf(lParam));
      return 0;
    case WM_CAPTURECHANGED:
      isSelecting_ = false;
      return 0;
    case WM_SETFOCUS:
      repaint();
      report(EN_SETFOCUS);
      return 0;
    case WM_KILLFOCUS:
      repaint();
      report(EN_KILLFOCUS);
      return 0;

    case WM_CUT:
      copy();
      [[fallthrough]];
    case WM_CLEAR:
      if (text_.hasSelection()) enter("");
      return 0;
    case WM_COPY:
      copy();
      return 0;
    case WM_PASTE:
      enter(copiedText());
      return 0;
    case EM_CANUNDO:
      return text_.canUndo();
    case EM_EMPTYUNDOBUFFER:
      text_.forgetUndo();
      return 0;
    case EM_UNDO:
    case WM_UNDO:
      if (!text_.canUndo()) return FALSE;
      text_.undo();
      changed();
      return TRUE;

    case EM_GETSEL:
      return selection(reinterpret_cast<DWORD*>(wParam), reinterpret_cast<DWORD*>(lParam));
    case EM_SETSEL: {  // -1 is the end; as the beginning it takes the selection away
      auto begin = static_cast<int>(wParam), end = static_cast<int>(lParam);
      if (begin < 0)
        text_.moveTo(text_.caret(), false);
      else
        text_.select(static_cast<size_t>(begin), end < 0 ? std::string::npos : static_cast<size_t>(end));
      repaint();
      return 0;
    }
    case EM_SCROLLCARET:
      showCaret();
      return TRUE;
    case EM_REPLACESEL:
      text_.replace(letters ? letters : "", wParam);
      changed();
      return 0;
    case EM_LIMITTEXT:
      limit_ = wParam ? wParam : std::string::npos;
      return 0;
    case EM_GETLIMITTEXT:
      return static_cast<LRESULT>(std::min<size_t>(limit_, 0x7FFFFFFF));
    case EM_SETREADONLY: {
      DWORD open = style() & ~ES_READONLY;
      SetWindowLongA(window_, GWL_STYLE, static_cast<LONG>(wParam ? open | ES_READONLY : open));
      repaint();
      return TRUE;
    }
    case EM_SETPASSWORDCHAR:
      password_ = static_cast<char>(wParam);
      repaint();
      return 0;
    case EM_GETPASSWORDCHAR:
      return static_cast<BYTE>(passwordSign());
    case EM_GETRECT:
      *reinterpret_cast<RECT*>(lParam) = page();
      return 0;
    case EM_GETMODIFY:
      return isModified_;
    case EM_SETMODIFY:
      isModified_ = wParam;
      return 0;
    case EM_GETLINECOUNT:
      return withLines([](const EditLines& lines) { return lines.count(); });
    case EM_GETLINE:
      return copyLine(static_cast<int>(wParam), letters);
  }
  return Control::answer(message, wParam, lParam);
}

void Edit::type(char letter) {
  constexpr char kSelectAll = 1, kCopy = 3, kPaste = 22, kCut = 24, kUndo = 26;
  switch (letter) {
    case kSelectAll:
      SendMessageA(window_, EM_SETSEL, 0, -1);
      return;
    case kCopy:
      copy();
      return;
    case kPaste:
      SendMessageA(window_, WM_PASTE, 0, 0);
      return;
    case kCut:
      SendMessageA(window_, WM_CUT, 0, 0);
      return;
    case kUndo:
      SendMessageA(window_, EM_UNDO, 0, 0);
      return;
    case '\b':
      if (!text_.hasSelection() && text_.caret() > 0) text_.moveTo(text_.caret() - 1, true);
      if (text_.hasSelection()) enter("");
      return;
    case '\r':
      if (has(ES_MULTILINE)) enter("\r\n");
      return;
  }
  if (static_cast<BYTE>(letter) >= ' ') enter(std::string(1, letter));
}

void Edit::press(int key) {
  bool extends = isHeld(VK_SHIFT), byWord = isHeld(VK_CONTROL);
  size_t caret = text_.caret(), length = text_.text().size();
  auto beside = [&](int lines) {
    return withLines([&](const EditLines& all) {
      int line = std::clamp(all.lineOf(caret) + lines, 0, all.count() - 1);
      return all.indexAt(line, all.xOf(caret));
    });
  };
  auto end = [&](bool isLast) {
    return withLines([&](const EditLines& all) {
      int line = all.lineOf(caret);
      return isLast ? all.end(line) : all.begin(line);
    });
  };
  if (!has(ES_MULTILINE) && (key == VK_UP || key == VK_DOWN)) {
    if (HWND counter = upDownBeside()) {
      SendMessageA(counter, WM_KEYDOWN, static_cast<WPARAM>(key), 0);
      return;
    }
    key = key == VK_UP ? VK_LEFT : VK_RIGHT;
  }
  switch (key) {
    case VK_LEFT:
      caret = byWord ? text_.wordFrom(caret, false) : caret - !!caret;
      break;
    case VK_RIGHT:
      caret = byWord ? text_.wordFrom(caret, true) : caret + 1;
      break;
    case VK_UP:
      caret = beside(-1);
      break;
    case VK_DOWN:
      caret = beside(1);
      break;
    case VK_HOME:
      caret = byWord ? 0 : end(false);
      break;
    case VK_END:
      caret = byWord ? length : end(true);
      break;
    case VK_DELETE:
      if (!text_.hasSelection()) text_.moveTo(std::min(caret + 1, length), true);
      if (extends) copy();
      if (text_.hasSelection()) enter("");
      return;
    case VK_INSERT:
      if (byWord) copy();
      if (extends) SendMessageA(window_, WM_PASTE, 0, 0);
      return;
    default:
      return;
  }
  text_.moveTo(caret, extends);
  showCaret();
}

HWND Edit::upDownBeside() const {
  HWND next = GetWindow(window_, GW_HWNDNEXT);
  char name[sizeof UPDOWN_CLASSA + 1]{};
  bool isOne =
      next && GetClassNameA(next, name, sizeof name) && foldCase(std::string_view(name)) == UPDOWN_CLASSA;
  return isOne && SendMessageA(next, UDM_GETBUDDY, 0, 0) == reinterpret_cast<LRESULT>(window_) ? next
                                                                                               : nullptr;
}

void Edit::click(UINT message, POINT point) {
  if (message == WM_LBUTTONUP) {
    if (isSelecting_) ReleaseCapture();
    return;
  }
  if (message == WM_MOUSEMOVE && !isSelecting_) return;
  size_t index = indexAt(point);
  if (message == WM_LBUTTONDBLCLK) {
    size_t end = text_.wordFrom(index, true);
    text_.select(text_.wordFrom(end, false), end);
  } else {
    text_.moveTo(index, message == WM_MOUSEMOVE || isHeld(VK_SHIFT));
  }
  if (message == WM_LBUTTONDOWN) {
    if (!hasFocus()) SetFocus(window_);
    SetCapture(window_);
    isSelecting_ = true;
  }
  showCaret();
}

void Edit::copy() const {
  if (text_.hasSelection() && !has(ES_PASSWORD)) platform::copyText(text_.selected());
}

void Edit::enter(std::string letters) {
  if (!isOpen()) return;
  if (!has(ES_MULTILINE)) letters.resize(std::min(letters.find_first_of("\r\n"), letters.size()));
  if (has(ES_NUMBER) && letters.find_first_not_of("0123456789") != std::string::npos) return;
  if (has(ES_UPPERCASE)) std::ranges::transform(letters, letters.begin(), upper);
  if (has(ES_LOWERCASE)) letters = foldCase(letters);
  size_t kept = text_.text().size() - text_.selected().size();
  size_t room = limit_ > kept ? limit_ - kept : 0;
  bool isFull = letters.size() > room;
  if (isFull) letters.resize(room);
  // Without scrolling a field takes what it can show.
  std::string next = text_.text();
  next.replace(text_.begin(), text_.selected().size(), letters);
  if (!letters.empty() && !has(ES_AUTOHSCROLL | ES_MULTILINE) && !fits(next)) {
    isFull = true;
    letters.clear();
  }
  if (!letters.empty() || !isFull) {
    text_.replace(letters);
    isModified_ = true;
    changed();
  }
  if (isFull) report(EN_MAXTEXT);
}

void Edit::setText(LPCSTR text) {
  text_.set(text ? text : "");
  isModified_ = false;
  left_ = 0;
  scroller_.moveTo(0);
  if (has(ES_MULTILINE))
    showCaret();
  else
    changed();
}

void Edit::changed() {
  showCaret();
  report(EN_UPDATE);
  report(EN_CHANGE);
}

LRESULT Edit::copyText(LPSTR buffer, size_t size) const {
  if (!size) return 0;
  size_t copied = text_.text().copy(buffer, size - 1);
  buffer[copied] = '\0';
  return static_cast<LRESULT>(copied);
}

/// The buffer begins with its size, and gets no zero.
LRESULT Edit::copyLine(int line, LPSTR buffer) const {
  WORD size;
  memcpy(&size, buffer, sizeof size);
  return withLines([&](const EditLines& lines) -> LRESULT {
    if (line < 0 || line >= lines.count()) return 0;
    return static_cast<LRESULT>(text_.text().copy(
        buffer, std::min<size_t>(size, lines.end(line) - lines.begin(line)), lines.begin(line)));
  });
}

LRESULT Edit::selection(DWORD* begin, DWORD* end) const {
  if (begin) *begin = static_cast<DWORD>(text_.begin());
  if (end) *end = static_cast<DWORD>(text_.end());
  return static_cast<DWORD>(MAKELONG(text_.begin(), text_.end()));
}

LRESULT Edit::dialogCode(const MSG* message) const {
  LRESULT code = DLGC_WANTCHARS | DLGC_HASSETSEL | DLGC_WANTARROWS;
  bool isReturn = message && message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
  return isReturn && has(ES_MULTILINE) && has(ES_WANTRETURN) ? code | DLGC_WANTMESSAGE : code;
}

std::shared_ptr<Control> makeEdit() {
  return std::make_shared<Edit>();
}

}  // namespace platform
