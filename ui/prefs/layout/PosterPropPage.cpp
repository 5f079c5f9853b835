/*
 * Sets PosterPage up as a page of the preferences, with its template, pictures, help and access
 * letters. The base class handles the sizes and the crop marks; this one adds a line of text that
 * names the chosen sheets. That line is worked out from the settings whenever they are shown.
 */
#include "ui/prefs/layout/PosterPropPage.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlText.h"

namespace kiv {

constexpr ControlHelp kHelp[] = {{IDH_2_BY_2, {IDC_2_BY_2}},
                                 {IDH_3_BY_3, {IDC_3_BY_3}},
                                 {IDH_4_BY_4, {IDC_4_BY_4}},
                                 {IDH_CROP_MARKS, {IDC_CROP_MARKS}},
                                 {IDH_CHOOSE_SHEETS, {IDC_CHOOSE_SHEETS}}};

IMPLEMENT_DYNAMIC(PosterPropPage, PosterPage)

BEGIN_MESSAGE_MAP(PosterPropPage, PosterPage)
  ON_BN_CLICKED(IDC_CHOOSE_SHEETS, &PosterPropPage::OnChooseSheets)
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

PosterPropPage::PosterPropPage()
    : PosterPage(5057,
                 {IDC_CHOOSE_SHEETS,
                  {{PIC_2_BY_2, PIC_2_BY_2_MARKED},
                   {PIC_3_BY_3, PIC_3_BY_3_MARKED},
                   {PIC_4_BY_4, PIC_4_BY_4_MARKED}},
                  PIC_2_BY_2},
                 kHelp) {}

BOOL PosterPropPage::OnInitDialog() {
  PosterPage::OnInitDialog();
  takeLetter(TXT_CROP_MARKS, IDC_CROP_MARKS);
  takeLetter(TXT_CHOOSE_SHEETS, IDC_CHOOSE_SHEETS);
  // A poster of unequal rows and columns has size 0 and keeps its counts.
  if (const LONG size = settings_->layout.getPosterSize())
    setSize(size);  // of which all sheets are printed until people choose some
  return TRUE;
}

void PosterPropPage::showSettings() {
  PosterPage::showSettings();
  CString text = settings_->layout.describePosterPages(), before;
  // An empty description stays empty, without the introducing words. Sheets 2, 5 and 9 give "These
  // sheets will be printed: 2, 5, 9".
  if (!text.IsEmpty()) text = getText(TXT_CHOSEN_NAME) + " " + text;
  GetDlgItemText(IDC_PRINTED_SHEETS, before);
  // Unchanged text is left alone, so neither it nor its font is set again.
  if (text == before) return;
  SetDlgItemText(IDC_PRINTED_SHEETS, text);
  setFonts(*this, {IDC_PRINTED_SHEETS}, font_);
}

}  // namespace kiv
