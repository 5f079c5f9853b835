// What people do in a field.

#include <algorithm>

#include "platform/gui/controls/Clipboard.h"
#include "platform/gui/controls/Edit.h"
#include "platform/include/commctrl.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// Turns foldCase() round by looking for another letter that folds to this one: for 'k' the search
// stops at 'K'. A digit such as '2' has none and comes back as it is.
char upper(char letter) {
  for (int i = 'A'; i < 0x100; ++i)
    if (char capital = static_cast<char>(i); capital != letter && foldCase(capital) == letter) return capital;
  return letter;
}

}  // namespace

Control::Answer Edit::answerForInput(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_CHAR:
      type(static_cast<char>(wParam));
      return 0;
    case WM_KEYDOWN:
      press(static_cast<int>(wParam));
      // The key has been dealt with, but the empty answer lets Control see it too.
      break;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_MOUSEMOVE:
    case WM_LBUTTONUP:
      click(message, pointOf(lParam));
      return 0;
    case WM_CAPTURECHANGED:
      // The one place where selecting by mouse ends, whether click() released the capture or
      // another window took it.
      isSelecting_ = false;
      return 0;
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
      // Caret and selection are painted according to the focus, so both changes need a new
      // picture.
      repaint();
      report(message == WM_SETFOCUS ? EN_SETFOCUS : EN_KILLFOCUS);
      return 0;
  }
  return std::nullopt;
}

void Edit::type(char letter) {
  // Ctrl with a letter arrives as its place in the alphabet: V is the 22nd, so Ctrl+V is 22.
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
      // With nothing selected, the letter before the caret is selected first and then erased like
      // any selection. At the beginning there is none, and nothing is reported.
      if (!text_.hasSelection() && text_.caret() > 0) text_.moveTo(text_.caret() - 1, true);
      if (text_.hasSelection()) enter("");
      return;
    case '\r':
      if (has(ES_MULTILINE)) enter("\r\n");
      return;
  }
  // As a plain char, a letter such as 0xFC could be negative and be taken for a control code.
  if (static_cast<BYTE>(letter) >= ' ') enter(std::string(1, letter));
}

void Edit::press(int key) {
  bool extends = isHeld(VK_SHIFT), byWord = isHeld(VK_CONTROL);
  size_t caret = text_.caret(), length = text_.text().size();
  // Keeps the distance from the left border, not the count of letters; beyond the first or last
  // line it stays there.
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
  // In one line, up and down belong to the up-down if there is one, and otherwise act as left and
  // right.
  if (!has(ES_MULTILINE) && (key == VK_UP || key == VK_DOWN)) {
    if (HWND counter = upDownBeside()) {
      SendMessageA(counter, WM_KEYDOWN, static_cast<WPARAM>(key), 0);
      return;
    }
    key = key == VK_UP ? VK_LEFT : VK_RIGHT;
  }
  switch (key) {
    case VK_LEFT:
      // Subtracts 1, or 0 at the beginning, where the unsigned index would wrap round. To the
      // right no such care is needed, as select() cuts at the length.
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
      // Shift+Delete cuts, so the copy must come before the erasing.
      if (extends) copy();
      if (!text_.hasSelection()) text_.moveTo(std::min(caret + 1, length), true);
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
  // One letter more than the class name needs, so that a longer name beginning alike is not cut
  // down to an equal one.
  char name[sizeof UPDOWN_CLASSA + 1]{};
  bool isOne =
      next && GetClassNameA(next, name, sizeof name) && foldCase(std::string_view(name)) == UPDOWN_CLASSA;
  // The class is tested first, because other classes may give this message number another meaning.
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
    // To the next word and back again: in "one two three" an index of 5 gives an end of 8 and a
    // beginning of 4, so the blank behind "two" is selected with it.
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
  if (text_.hasSelection() && !has(ES_PASSWORD)) copyToAll(text_.selected());
}

// Refuses or trims in a fixed order: line ends, digits, case, limit, then width. A digit field
// refuses the whole text, so pasting "1a2" enters nothing, while typing it loses only the "a".
void Edit::enter(std::string letters) {
  if (!isOpen()) return;
  if (!has(ES_MULTILINE)) letters.resize(std::min(letters.find_first_of("\r\n"), letters.size()));
  if (has(ES_NUMBER) && letters.find_first_not_of("0123456789") != std::string::npos) return;
  if (has(ES_UPPERCASE)) std::ranges::transform(letters, letters.begin(), upper);
  if (has(ES_LOWERCASE)) letters = foldCase(letters);
  // The selection is about to go, so it does not count: with a limit of 3 and one letter of "abc"
  // selected, there is room for 1.
  size_t kept = text_.text().size() - text_.selected().size();
  size_t room = limit_ > kept ? limit_ - kept : 0;
  bool isFull = letters.size() > room;
  if (isFull) letters.resize(room);
  // Without scrolling a field takes what it can show.
  std::string next = text_.text();
  next.replace(text_.begin(), text_.selected().size(), letters);
  // Erasing is let through even if the rest is still too wide.
  if (!letters.empty() && !has(ES_AUTOHSCROLL | ES_MULTILINE) && !fits(next)) {
    isFull = true;
    letters.clear();
  }
  // Empty letters mean erasing unless the field is full. A letter typed into a full field thus
  // leaves the selection, the step back and the modified flag alone, and only EN_MAXTEXT goes out.
  if (!letters.empty() || !isFull) {
    text_.replace(letters);
    isModified_ = true;
    changed();
  }
  if (isFull) report(EN_MAXTEXT);
}

}  // namespace platform
