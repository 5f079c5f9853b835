/*
 * Puts the five pages into the sheet and brings one to the front by its index. SetSettings has to
 * run before embed, which ends on the quality page chosen there.
 */
#include "ui/prefs/main/PrinterPropSheet.h"

#include "ui/prefs/Preferences.h"

namespace kiv {

IMPLEMENT_DYNAMIC(PrinterPropSheet, EmbeddedSheet)

PrinterPropSheet::PrinterPropSheet() {
  // In the order of enum Page, whose values are used as indices.
  for (CPropertyPage* page : std::initializer_list<CPropertyPage*>{&quality_, &paper_, &layout_,
                                                                   &alternatePaper_, &qualityNoMediaSense_})
    AddPage(page);
}

void PrinterPropSheet::SetSettings(PrinterSettings* settings) {
  for (int i = 0; i < GetPageCount(); ++i) pageAt(i).SetSettings(settings);
  const bool sensesMedia = preferences().product.getNumber("IDO_AUTOMEDIASENSE_AUTOQUALITY") != 0;
  qualityPage_ = sensesMedia ? kQuality : kQualityNoMediaSense;
}

void PrinterPropSheet::embed(CWnd& parent, const CRect& place) {
  SetActivePage(kAlternatePaper);
  EmbeddedSheet::embed(parent, place);
  // The last one shown stays in front, so the quality page ends the list.
  for (int page : {int{kPaper}, int{kLayout}, qualityPage_}) showPage(page);
}

void PrinterPropSheet::ShowPage(int index) {
  if (GetActiveIndex() == index) pageAt(index).UpdateFromSettings();
  showPage(index);
}

void PrinterPropSheet::countUse() {
  for (int i = 0; i < GetPageCount(); ++i) pageAt(i).countUse();
}

}  // namespace kiv
