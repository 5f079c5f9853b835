/*
 * Lets the user mark the sheets of a poster that are to be printed. The marks live in sheets_, a
 * page embedded in the dialog, and reach the settings only through OnOK. UpdatePagesText, handed
 * to sheets_ as a callback, lists the marked numbers and allows OK only while there is at least
 * one. The dialog keeps a reference to the settings, which must outlive it.
 */
#include "ui/prefs/layout/PosterDlg.h"

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {
namespace {

constexpr ControlHelp kHelp[] = {{IDH_SELECT_ALL, {IDC_SELECT_ALL}}, {IDH_CLEAR_ALL, {IDC_CLEAR_ALL}}};

constexpr ControlText kTexts[] = {{IDC_SHEETS_TEXT, TXT_SHEETS_TEXT},  {IDC_SELECT_ALL, TXT_SELECT_ALL},
                                  {IDC_CLEAR_ALL, TXT_CLEAR_ALL},      {IDC_LEGEND_NAME, TXT_LEGEND_NAME},
                                  {IDC_SHEETS_HINT, TXT_SHEETS_HINT},  {IDC_CHOSEN_NAME, TXT_CHOSEN_NAME},
                                  {IDC_PRINTED, TXT_SHEET_IS_PRINTED}, {IDC_LEFT_OUT, TXT_SHEET_IS_LEFT_OUT}};

}  // namespace

IMPLEMENT_DYNAMIC(PosterDlg, CDialog)

BEGIN_MESSAGE_MAP(PosterDlg, CDialog)
  ON_BN_CLICKED(IDC_SELECT_ALL, &PosterDlg::OnSelectAll)
  ON_BN_CLICKED(IDC_CLEAR_ALL, &PosterDlg::OnClearAll)
  ON_BN_CLICKED(IDC_POSTER_HELP, &PosterDlg::OnHelpButton)
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

PosterDlg::PosterDlg(PrinterSettings& settings, CWnd* parent)
    : CDialog(5218, parent),
      settings_(settings),
      size_(settings.layout.getPosterSize()),
      sheets_(size_, [this] { UpdatePagesText(); }) {}

BOOL PosterDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  // Adds the question mark to the title bar; a control picked with it arrives in OnHelpInfo.
  ModifyStyleEx(0, WS_EX_CONTEXTHELP);
  SetWindowText(getText(TXT_SHEETS_TITLE));
  setFonts(*this, font_);
  setTexts(*this, kTexts, font_);
  palette_.CreatePalette256(PIC_PALETTE);
  printed_.SubclassDlgItem(IDC_PRINTED_PICTURE, this);
  // InParent goes with OnEraseBkgnd, where the dialog itself has this picture and the next drawn
  // on its ground.
  printed_.Initialize(PIC_SHEET_IS_PRINTED, kTransparent, CTransStaticBmp::InParent);
  leftOut_.SubclassDlgItem(IDC_LEFT_OUT_PICTURE, this);
  leftOut_.Initialize(PIC_SHEET_IS_LEFT_OUT, kTransparent, CTransStaticBmp::InParent);
  chosen_.SubclassDlgItem(IDC_CHOSEN, this);
  chosen_.SetBkColor(GetSysColor(COLOR_BTNFACE));

  // What was chosen for another size says nothing about this one.
  if (size_ && settings_.layout.GetPosterGrid() == size_)
    sheets_.select(settings_.layout.GetPosterPagesToSave());
  sheet_.AddPage(&sheets_);
  // IDC_SHEETS_OF_POSTER gives the place: the sheet is laid over its rectangle.
  sheet_.embed(*this, placeInParent(*GetDlgItem(IDC_SHEETS_OF_POSTER)));
  // Sets the list and the OK button for the start, before any sheet is clicked.
  UpdatePagesText();
  return TRUE;
}

BOOL PosterDlg::OnEraseBkgnd(CDC* dc) {
  PageBackground ground(*this, dc, palette_);
  printed_.DrawBmp(ground);
  leftOut_.DrawBmp(ground);
  return FALSE;
}

void PosterDlg::UpdatePagesText() {
  CString text;
  for (int number = 1; LONG isSelected : sheets_.getSelected()) {
    // Numbers count from 1, and a comma is put only once text holds something: the marks 1, 0, 1,
    // 1 give "1, 3, 4".
    if (isSelected) text.AppendFormat(text.IsEmpty() ? "%d" : ", %d", number);
    ++number;
  }
  // Empty text means that no sheet is marked: the field then says so in red instead of black, and
  // OK is disabled.
  const bool hasSome = !text.IsEmpty();
  chosen_.SetTextColor(hasSome ? RGB(0, 0, 0) : RGB(255, 0, 0));
  chosen_.SetWindowText(hasSome ? text : getText(TXT_IS_NOTHING));
  chosen_.Invalidate();
  GetDlgItem(IDOK)->EnableWindow(hasSome);
}

// ---- the end --------------------------------------------------------------------------------------------------

void PosterDlg::OnOK() {
  settings_.layout.choosePosterPages(sheets_.getSelected());
  EndDialog(IDOK);
}

/// A poster without sheets cannot be printed: then it is all of them.
void PosterDlg::OnCancel() {
  LayoutSettings& layout = settings_.layout;
  // Tests the stored choice and not the marks on the screen, which are dropped. A stored choice
  // with at least one sheet stays as it was.
  if (!LayoutSettings::hasAny(layout.GetPosterPagesToSave()))
    layout.SetPosterPagesToSave(LayoutSettings::kAllPosterPages);
  EndDialog(IDCANCEL);
}

// ---- help -----------------------------------------------------------------------------------------------------

void PosterDlg::OnHelpButton() {
  LaunchHelpTopic(settings_, IDH_SHEETS);
}
BOOL PosterDlg::OnHelpInfo(HELPINFO* request) {
  // Where showHelpOf reports no success, the topic of the help button is opened instead, so the
  // request ends here in either case.
  if (!showHelpOf(*request, kHelp, settings_)) OnHelpButton();
  return TRUE;
}
void PosterDlg::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kHelp, settings_);
}

}  // namespace kiv
