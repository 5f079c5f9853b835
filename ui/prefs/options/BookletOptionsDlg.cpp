/*
 * Offers the sheets per bundle and the instruction sheet of a booklet. OnInitDialog fills the list
 * and ticks the box from the settings, and OnOK reads both controls and writes them back. Nothing
 * is stored in between, except that a printer without paper detection loses the instruction sheet
 * as soon as the dialog opens.
 */
#include "ui/prefs/options/BookletOptionsDlg.h"

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/ControlText.h"

namespace kiv {
namespace {

// The list shows this order, and the first row is also the fallback, so moving it changes the
// default of 32.
constexpr struct {
  UINT text;
  LONG sheets;
} kBundles[] = {
    {TXT_32_SHEETS, 32}, {TXT_16_SHEETS, 16}, {TXT_8_SHEETS, 8}, {TXT_4_SHEETS, 4}, {TXT_2_SHEETS, 2}};

constexpr ControlHelp kHelp[] = {{IDH_INSTRUCTION_SHEET, {IDC_INSTRUCTION_SHEET}},
                                 {IDH_BUNDLES, {IDC_SHEETS, IDC_SHEETS_NAME}}};

}  // namespace

IMPLEMENT_DYNAMIC(BookletOptionsDlg, CDialog)

BEGIN_MESSAGE_MAP(BookletOptionsDlg, CDialog)
  ON_BN_CLICKED(IDC_BOOKLET_HELP, &BookletOptionsDlg::OnHelp)
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

void BookletOptionsDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_SHEETS, sheets_);
  DDX_Control(exchange, IDC_BUNDLES_TEXT, aboutBundles_);
  DDX_Control(exchange, IDC_INSTRUCTIONS_TEXT, aboutInstructions_);
}

BOOL BookletOptionsDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  aboutBundles_.SetWindowText(getText(TXT_BUNDLES_TEXT));
  aboutInstructions_.SetWindowText(getText(TXT_INSTRUCTIONS_TEXT));
  setFonts(*this,
           {IDC_SHEETS, IDC_BUNDLES_NAME, IDC_SHEETS_NAME, IDC_INSTRUCTIONS_NAME, IDC_INSTRUCTION_SHEET, IDOK,
            IDCANCEL, IDC_BOOKLET_HELP},
           font_);
  for (const auto& bundle : kBundles) sheets_.add(getText(bundle.text), bundle.sheets);
  // The list must be filled by now. A stored number without a row, such as 10, is not found, and
  // 32 is chosen instead.
  if (!sheets_.choose(settings_.layout.GetBookletSheetsPerBundle())) sheets_.choose(kBundles[0].sheets);

  if (!settings_.canDetectMedia()) {
    // Has to happen before the box is ticked from this setting below. It acts at once, so Cancel
    // does not bring the old value back.
    settings_.job.SetPrintInstructionSheet(LCDEVMODE::kWithoutInstructions);
    settings_.ResolveConflicts();
    GetDlgItem(IDC_INSTRUCTION_SHEET)->EnableWindow(FALSE);
  }
  CheckDlgButton(IDC_INSTRUCTION_SHEET,
                 settings_.job.GetPrintInstructionSheet() == LCDEVMODE::kWithInstructions);
  return TRUE;
}

void BookletOptionsDlg::OnOK() {
  // With nothing chosen in the list, 32 is stored.
  settings_.layout.SetBookletSheetsPerBundle(sheets_.getChosen().value_or(kBundles[0].sheets));
  settings_.job.SetPrintInstructionSheet(IsDlgButtonChecked(IDC_INSTRUCTION_SHEET)
                                             ? LCDEVMODE::kWithInstructions
                                             : LCDEVMODE::kWithoutInstructions);
  // After both setters, so that conflicts are judged by the new pair.
  settings_.ResolveConflicts();
  EndDialog(IDOK);
}

void BookletOptionsDlg::OnHelp() {
  LaunchHelpTopic(settings_, IDH_BOOKLET_OPTIONS);
}
BOOL BookletOptionsDlg::OnHelpInfo(HELPINFO* request) {
  if (!showHelpOf(*request, kHelp, settings_)) OnHelp();
  return TRUE;
}
void BookletOptionsDlg::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kHelp, settings_);
}

}  // namespace kiv
