#pragma once
#include <span>

#include "ui/util/controls/CGUIFont.h"

namespace kiv {

/// A control, and the number of its text. Templates have few texts: another language changes the texts alone.
struct ControlText {
  int control;
  UINT text;
};

/// The letter that a label underlines, in capitals as key codes are; 0 when it has none.
char letterOf(const CString& label);

/// Also gives them the font of the product.
void setTexts(CWnd& dialog, std::span<const ControlText> texts, CGUIFont& font);
/// The same for one that is asked at each paint: false when it shows that text already.
bool renewText(CWnd& dialog, const ControlText& text, CGUIFont& font);
void setFonts(CWnd& dialog, std::initializer_list<int> controls, CGUIFont& font);
/// Of all controls.
void setFonts(CWnd& dialog, CGUIFont& font);

}  // namespace kiv
