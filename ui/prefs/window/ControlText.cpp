/*
 * Gives controls their texts, looked up by number, and the font that the caller passes, with
 * renewText() and setTexts() sharing one path down to setFonts().
 */
#include "ui/prefs/window/ControlText.h"

#include <cctype>

#include "ui/prefs/Preferences.h"

namespace kiv {

// "&Copies:" gives C. The cast to unsigned char keeps letters above 127 within the range that
// toupper accepts.
char letterOf(const CString& label) {
  const int mark = label.Find('&');
  return mark < 0 ? '\0' : static_cast<char>(std::toupper(static_cast<unsigned char>(label[mark + 1])));
}

void setTexts(CWnd& dialog, std::span<const ControlText> texts, CGUIFont& font) {
  for (const ControlText& row : texts) {
    dialog.SetDlgItemText(row.control, getText(row.text));
    setFonts(dialog, {row.control}, font);
  }
}

// Setting a text makes the control paint again, so without the comparison a call at each paint
// would never come to rest.
bool renewText(CWnd& dialog, const ControlText& text, CGUIFont& font) {
  CString before;
  dialog.GetDlgItemText(text.control, before);
  if (before == getText(text.text)) return false;
  setTexts(dialog, {&text, 1}, font);
  return true;
}

void setFonts(CWnd& dialog, std::initializer_list<int> controls, CGUIFont& font) {
  for (int control : controls) dialog.GetDlgItem(control)->SetFont(font.GetFont(), FALSE);
}

void setFonts(CWnd& dialog, CGUIFont& font) {
  // Reaches direct children only, not controls inside them.
  for (HWND control = ::GetWindow(dialog, GW_CHILD); control; control = ::GetWindow(control, GW_HWNDNEXT))
    CWnd::FromHandle(control)->SetFont(font.GetFont(), FALSE);
}

}  // namespace kiv
