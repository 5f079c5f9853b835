/*
 * Answers what programs send to a field. A message passes the scroller (several lines only), then
 * the handlers for input, text and selection, then the switch in answer(), and at last Control.
 * EditText holds text, selection and the step back, while Edit adds the limit, the modified flag
 * and the scroll position. Whoever alters the text calls changed() or showCaret() afterwards, so
 * that the view follows.
 */
#include "platform/gui/controls/Edit.h"

#include <algorithm>
#include <cstring>

#include "platform/gui/controls/Clipboard.h"
#include "platform/gui/controls/CopyText.h"

namespace platform {

LRESULT Edit::answer(UINT message, WPARAM wParam, LPARAM lParam) {
  if (has(ES_MULTILINE) && scroller_.take(window_, message, wParam, lParam)) return 0;
  // An empty optional means that the message goes on to the next handler; an answer of 0 ends the
  // search.
  if (auto result = answerForInput(message, wParam, lParam)) return *result;
  if (auto result = answerForText(message, wParam, lParam)) return *result;
  if (auto result = answerForSelection(message, wParam, lParam)) return *result;
  switch (message) {
    case WM_GETDLGCODE:
      return dialogCode(reinterpret_cast<MSG*>(lParam));
    case EM_SETREADONLY: {
      // The style bit is the only record of this state: isOpen() reads it back for each key and
      // each painting.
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
      // By way of BYTE, a sign above 0x7F does not come out negative.
      return static_cast<BYTE>(passwordSign());
    case EM_GETRECT:
      *reinterpret_cast<RECT*>(lParam) = page();
      return 0;
  }
  return Control::answer(message, wParam, lParam);
}

Control::Answer Edit::answerForText(UINT message, WPARAM wParam, LPARAM lParam) {
  auto* letters = reinterpret_cast<LPSTR>(lParam);
  switch (message) {
    case WM_CREATE: {
      auto* title = reinterpret_cast<CREATESTRUCTA*>(lParam)->lpszName;
      // Goes past setText(), so a field reports no change while it is being created.
      text_.set(title ? title : "");
      return 0;
    }
    case WM_SETTEXT:
      setText(letters);
      return TRUE;
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(text_.text().size());
    case WM_GETTEXT:
      return copyText(text_.text(), letters, wParam);
    case EM_GETLINECOUNT:
      return withLines([](const EditLines& lines) { return lines.count(); });
    case EM_GETLINE:
      return copyLine(static_cast<int>(wParam), letters);
    case EM_LIMITTEXT:
      // Zero lifts the limit, and EM_GETLIMITTEXT then cuts npos to 0x7FFFFFFF. Only enter() heeds
      // the limit; setText() and EM_REPLACESEL do not.
      limit_ = wParam ? wParam : std::string::npos;
      return 0;
    case EM_GETLIMITTEXT:
      return static_cast<LRESULT>(std::min<size_t>(limit_, 0x7FFFFFFF));
    case EM_GETMODIFY:
      return isModified_;
    case EM_SETMODIFY:
      isModified_ = wParam;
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
  }
  return std::nullopt;
}

Control::Answer Edit::answerForSelection(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case EM_GETSEL:
      return selection(reinterpret_cast<DWORD*>(wParam), reinterpret_cast<DWORD*>(lParam));
    case EM_SETSEL: {  // -1 is the end; as the beginning it takes the selection away
      // With 0 and -1 the end becomes npos, which select() cuts to the length: "hello" is selected
      // from 0 to 5.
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
    case EM_REPLACESEL: {
      auto* letters = reinterpret_cast<LPCSTR>(lParam);
      // A wParam of 0 also drops the step back that was there before.
      text_.replace(letters ? letters : "", wParam);
      changed();
      return 0;
    }
    case WM_CUT:
      copy();
      [[fallthrough]];
    case WM_CLEAR:
      // Without this test, enter("") would report a change and set the modified flag though
      // nothing was erased.
      if (text_.hasSelection()) enter("");
      return 0;
    case WM_COPY:
      copy();
      return 0;
    case WM_PASTE:
      enter(copiedText());
      return 0;
  }
  return std::nullopt;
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

// The view is settled before the reports, since the parent may ask or alter the field while it
// hears them.
void Edit::changed() {
  showCaret();
  report(EN_UPDATE);
  report(EN_CHANGE);
}

/// The buffer begins with its size, and gets no zero.
LRESULT Edit::copyLine(int line, LPSTR buffer) const {
  // Read before the letters overwrite it, and by memcpy because the buffer need not be aligned for
  // a WORD.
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
  // Each half keeps 16 bits: an end of 70000 comes out as 4464 here, but whole through the
  // pointer.
  return static_cast<DWORD>(MAKELONG(text_.begin(), text_.end()));
}

LRESULT Edit::dialogCode(const MSG* message) const {
  LRESULT code = DLGC_WANTCHARS | DLGC_HASSETSEL | DLGC_WANTARROWS;
  bool isReturn = message && message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
  // Only then does Return stay in the field; otherwise the dialog may use it for its default
  // button.
  return isReturn && has(ES_MULTILINE) && has(ES_WANTRETURN) ? code | DLGC_WANTMESSAGE : code;
}

std::shared_ptr<Control> makeEdit() {
  return std::make_shared<Edit>();
}

}  // namespace platform
