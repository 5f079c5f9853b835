/*
 * Puts the option pages of all layouts into one sheet, hands them the settings and creates their
 * windows.
 */
#include "ui/prefs/layout/OptionsPropSheet.h"

namespace kiv {

IMPLEMENT_DYNAMIC(OptionsPropSheet, EmbeddedSheet)

OptionsPropSheet::OptionsPropSheet() {
  // In the order of PageLayout, because show uses its value as the page number.
  for (OptionPage* page : std::initializer_list<OptionPage*>{&normal_, &poster_, &banner_, &booklet_,
                                                             &severalPages_, &mirror_, &borderless_})
    AddPage(page);
}

void OptionsPropSheet::SetSettings(PrinterSettings* settings, LayoutChoice* owner) {
  for (int i = 0; i < GetPageCount(); ++i) static_cast<OptionPage*>(GetPage(i))->SetSettings(settings);
  normal_.SetSettings(settings, owner);
}

void OptionsPropSheet::embed(CWnd& parent, const CRect& place) {
  EmbeddedSheet::embed(parent, place);
  // Backwards, so that page 0, the normal one, comes last and stays in front.
  for (int page = GetPageCount(); page-- > 0;) showPage(page);
}

}  // namespace kiv
