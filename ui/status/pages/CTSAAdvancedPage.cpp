/*
 * Lays out the page of tools and settings for this printer, and runs what its buttons stand for.
 * prepare() first hides the rows that do not apply, then moves the others up, then gives the
 * controls their texts and pictures. Tools run as dialogs of the centre or as programs of their
 * own, and the page may be gone when they return. The one-way box changes only the centre's edited
 * settings; the common buttons decide whether these are saved, and change their own texts once
 * there is something to save.
 */
#include "ui/status/pages/CTSAAdvancedPage.h"

#include <algorithm>

#include "driver/settings/LocaleLanguage.h"
#include "ui/status/centre/RunProgram.h"
#include "ui/status/dialogs/CDosSettingsDlg.h"
#include "ui/status/dialogs/CZunoParticipate.h"
#include "ui/status/dialogs/CZunoReminderDlg.h"
#include "ui/status/dialogs/CZunoWizardSheet.h"
#include "ui/status/maintenance/SmallDialogs.h"
#include "ui/status/pages/MainWindow.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/pages.h"
#include "ui/util/dialogs/VersionDlg.h"
#include "ui/util/dialogs/WVTOptionsDlg.h"
#include "ui/util/dialogs/resource.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/CDataRetriever.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {
namespace {

// With any other level the button for taking part is disabled.
constexpr int kTakesPart = 2, kTakesNoPart = 3;

/// From top to bottom. The first one of a row says where it stands, and whether it is there.
const std::initializer_list<int> kRows[] = {
    {IDC_PRINTING_HEADING},
    {IDC_JOB_WINDOW, IDC_JOB_WINDOW_TEXT},
    {IDC_DOS, IDC_DOS_TEXT},
    {IDC_ONE_WAY},
    {IDC_SOFTWARE_HEADING},
    {IDC_WEB_UPDATE, IDC_UPDATE_TEXT},
    {IDC_VERSIONS, IDC_VERSIONS_TEXT},
    {IDC_SOFTWARE_LINK, IDC_SOFTWARE_TEXT},
    {IDC_PARTICIPATION, IDC_PARTICIPATION_TEXT},
    {IDC_NETWORK_HEADING},
    {IDC_NETWORK, IDC_NETWORK_TEXT},
    {IDC_APPLICATION_HEADING},
    {IDC_APPLICATION_LINK},
};

bool ordersInkHere() {
  return isOption("IDO_ORDER_INKCART_BUTTONS_OPTION");
}
bool isTwoStepProduct() {
  return !isOption("IDO_VORN_2STEP_INSTALLWIZARD_OPTION", 0);
}

}  // namespace

// The common buttons share one handler through a range of ids. Their ids have to lie between the
// two named here, and those of other buttons outside, or clicks end up in the wrong handler.
BEGIN_MESSAGE_MAP(CTSAAdvancedPage, CentrePage)
  ON_BN_CLICKED(IDC_SOFTWARE_LINK, &CTSAAdvancedPage::OnSoftware)
  ON_BN_CLICKED(IDC_DOS, &CTSAAdvancedPage::OnDos)
  ON_BN_CLICKED(IDC_ONE_WAY, &CTSAAdvancedPage::OnOneWay)
  ON_BN_CLICKED(IDC_WEB_UPDATE, &CTSAAdvancedPage::OnWebUpdate)
  ON_BN_CLICKED(IDC_NETWORK, &CTSAAdvancedPage::OnNetwork)
  ON_BN_CLICKED(IDC_PARTICIPATION, &CTSAAdvancedPage::OnPatronLinkButton)
  ON_BN_CLICKED(IDC_JOB_WINDOW, &CTSAAdvancedPage::OnJobWindow)
  ON_BN_CLICKED(IDC_VERSIONS, &CTSAAdvancedPage::OnVersions)
  ON_BN_CLICKED(IDC_APPLICATION_LINK, &CTSAAdvancedPage::OnApplication)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_COMMON_HELP, IDC_COMMON_CANCEL, &CTSAAdvancedPage::OnCommonButton)
END_MESSAGE_MAP()

CTSAAdvancedPage::CTSAAdvancedPage(CTSATabDlg& centre) : CentrePage(IDD_ADVANCED, centre) {}

// ---- what there is ------------------------------------------------------------------------------------------

void CTSAAdvancedPage::prepare() {
  // The order matters: closeGaps() goes by the visibility that is set here.
  hideWhatIsMissing();
  closeGaps();
  prepareTools();
  showCommonButtons();
}

BOOL CTSAAdvancedPage::OnSetActive() {
  // Done at each activation, not just once, as the level may have changed while another page was
  // in front.
  UpdateParticipationText();
  return CentrePage::OnSetActive();
}

void CTSAAdvancedPage::hideWhatIsMissing() {
  constexpr char kSeller[] = "SOFTWARE\\VORN\\VORNPRINTER";
  const CString folder = centre.GetAnyRegKeyValue(kSeller, "apath"),
                name = centre.GetAnyRegKeyValue(kSeller, "aname");
  // Both parts are needed, or the link is not offered. The quotes keep a path with spaces in one
  // piece: "C:\Program Files\Shop" and "shop.exe" become "C:\Program Files\Shop\shop.exe", quotes
  // included.
  if (!folder.IsEmpty() && !name.IsEmpty()) application_ = "\"" + folder + "\\" + name + "\"";

  const DWORD port = centre.port.iPortType;
  // One-way printing is offered only for a known local port other than USB.
  const bool mayBeOneWay = port != PORTINFO::kUsb && !centre.isOnNetwork() && port != PORTINFO::kUnknown;
  // DOS printing needs all that one-way printing needs of the port, and is left out for the
  // Japanese locale and on the NT family of Windows.
  const bool printsDos = mayBeOneWay && getUserLocale().text() != "00000411" &&
                         CRegistry::GetOSPlatform() != CRegistry::kNtFamily &&
                         !isOption("IDO_PRINTERSUPPORTSTDOS", 0);
  const bool hasNetwork = !isOption("IDO_QUENLORP2PFIGURATION", 0);
  const bool hasApplication = !application_.IsEmpty();
  // Each entry names the first control of a row in kRows, and the whole row follows it. Rows
  // without an entry, such as the versions, stay as the dialog template has them.
  const struct {
    int first;
    bool isThere;
  } kOffers[] = {
      {IDC_DOS, printsDos},
      {IDC_ONE_WAY, mayBeOneWay && !isOption("IDO_PARALLELPORT", 0)},
      {IDC_WEB_UPDATE, !isOption("IDO_SUPPORT_WEBUPDATE", 0)},
      {IDC_SOFTWARE_LINK, getOption("IDO_SOFTWARE_URL_OVERRIDE") != "1"},
      {IDC_PARTICIPATION, isOption("IDO_ZUNO_GUI_SUPPORTED")},
      {IDC_NETWORK_HEADING, hasNetwork},
      {IDC_NETWORK, hasNetwork},
      {IDC_APPLICATION_HEADING, hasApplication},
      {IDC_APPLICATION_LINK, hasApplication},
  };
  for (const auto& [first, isThere] : kOffers)
    for (const auto& row : kRows)
      if (*row.begin() == first)
        for (int control : row) GetDlgItem(control)->ShowWindow(isThere ? SW_SHOW : SW_HIDE);
}

// Moves each row up by the height of the missing rows above it. With rows at 10, 40, 70 and 100
// and the second one hidden, missing stays 0 up to the row at 70, where it becomes 70 - 40 = 30.
// That row goes to 40, and the last one to 70.
void CTSAAdvancedPage::closeGaps() {
  int missing = 0, previousTop = 0;
  bool wasThere = true;
  for (const auto& row : kRows) {
    // Read before the row is moved, so the distances are those of the original layout and earlier
    // moves do not count twice.
    const int top = topOf(*row.begin());
    if (!wasThere) missing += top - previousTop;
    previousTop = top;
    // The control's own flag is asked, because IsWindowVisible would also say no while the page
    // around it is hidden.
    wasThere = GetDlgItem(*row.begin())->GetStyle() & WS_VISIBLE;
    for (int control : row) moveUp(control, missing);
  }
}

void CTSAAdvancedPage::prepareTools() {
  constexpr int kBesidePicture = 24;
  // The first entry is written out as a pair to give the list its type; the braces after it are
  // converted to that. Without it the loop would not compile.
  for (const auto& [control, text] : {std::pair(IDC_PRINTING_HEADING, UINT{IDS_PRINTING_HEADING}),
                                      {IDC_SOFTWARE_HEADING, IDS_SOFTWARE_HEADING},
                                      {IDC_NETWORK_HEADING, IDS_NETWORK_HEADING},
                                      {IDC_APPLICATION_HEADING, IDS_CHOICE_HEADING}})
    setLabel(control, text, true);
  setLabel(IDC_ADVANCED_HEADING, IDS_ADVANCED_HEADING);
  prepareHeading(IDC_ADVANCED_HEADING);
  // The text for the job window speaks of sounds only where the option does not hide them.
  const bool hasSounds = isOption("IDO_HIDE_SOUND_OPTION", 0);
  for (const auto& [control, text] :
       {std::pair(IDC_JOB_WINDOW_TEXT, hasSounds ? UINT{IDS_JOB_WINDOW_TEXT} : IDS_JOB_WINDOW_SILENT_TEXT),
        {IDC_DOS_TEXT, IDS_DOS_TEXT},
        {IDC_UPDATE_TEXT, IDS_UPDATE_TEXT},
        {IDC_VERSIONS_TEXT, IDS_VERSIONS_TEXT},
        {IDC_SOFTWARE_TEXT, IDS_SOFTWARE_TEXT},
        {IDC_NETWORK_TEXT, IDS_NETWORK_TEXT}})
    setLabel(control, text);
  for (const auto& [control, text] :
       {std::pair(IDC_JOB_WINDOW, UINT{IDS_JOB_WINDOW}),
        {IDC_DOS, IDS_DOS},
        {IDC_WEB_UPDATE, IDS_UPDATE},
        {IDC_VERSIONS, IDS_VERSIONS},
        {IDC_NETWORK, IDS_NETWORK},
        {IDC_PARTICIPATION, isTwoStepProduct() ? IDS_PARTICIPATION_CHOICE : IDS_PARTICIPATION}})
    setButton(control, text, IDB_TOOL_BUTTON, IDB_TOOL_BUTTON_DOWN);
  setLink(IDC_SOFTWARE_LINK, IDS_SOFTWARE_LINK, IDB_WEB_LINK, kBesidePicture);
  setLink(IDC_APPLICATION_LINK, IDS_APPLICATION_LINK, IDB_WEB_LINK, kBesidePicture);
  SetDlgItemText(IDC_ONE_WAY, getText(IDS_ONE_WAY));
  // The box says the opposite of what is stored: it is ticked when the printer is not to answer.
  CheckDlgButton(IDC_ONE_WAY, !centre.stored.isBidirectional);
}

void CTSAAdvancedPage::showCommonButtons() {
  struct Button {
    int control;
    UINT text;  // 0: it does not show
  };
  using Buttons = std::array<Button, 4>;
  // Ink ordering goes before everything else. There the Cancel button carries the text for help
  // and the Help button the one for ordering, so OnCommonButton() has to tell the cases apart in
  // the same way. Otherwise OK and Cancel appear only when a setting has changed, and a lone Close
  // when none has.
  const Buttons buttons = ordersInkHere()              ? Buttons{{{IDC_COMMON_OK, IDS_COMMON_CLOSE},
                                                                  {IDC_COMMON_CANCEL, IDS_HELP},
                                                                  {IDC_COMMON_HELP, IDS_COMMON_ORDER},
                                                                  {IDC_COMMON_CLOSE, 0}}}
                          : centre.IsSettingsChanged() ? Buttons{{{IDC_COMMON_OK, IDS_OK},
                                                                  {IDC_COMMON_CANCEL, IDS_CANCEL},
                                                                  {IDC_COMMON_HELP, IDS_HELP},
                                                                  {IDC_COMMON_CLOSE, 0}}}
                                                       : Buttons{{{IDC_COMMON_OK, 0},
                                                                  {IDC_COMMON_CANCEL, 0},
                                                                  {IDC_COMMON_HELP, IDS_HELP},
                                                                  {IDC_COMMON_CLOSE, IDS_CLOSE}}};
  for (const auto& [control, text] : buttons) {
    if (text) setButton(control, text, IDB_COMMON_BUTTON, IDB_COMMON_BUTTON_DOWN);
    // Called again after each change of a setting, so a button that was hidden before has to be
    // shown as well as the reverse.
    show(control, text != 0);
  }
}

void CTSAAdvancedPage::UpdateParticipationText() {
  const int level = CDataRetriever().GetParticipationLevel();
  // Products with two steps get their own text whatever the level is; the button below still goes
  // by the level.
  show(IDC_PARTICIPATION_TEXT, getText(isTwoStepProduct()    ? IDS_MAY_TAKE_PART
                                       : level == kTakesPart ? IDS_TAKES_PART
                                                             : IDS_TAKES_NO_PART));
  GetDlgItem(IDC_PARTICIPATION)->EnableWindow(level == kTakesPart || level == kTakesNoPart);
}

// ---- buttons ------------------------------------------------------------------------------------------------

void CTSAAdvancedPage::OnSoftware() {
  link(IDC_SOFTWARE_LINK).FollowLink(getOption("IDO_SOFTWARE_SUBURL"), centre.serialNumber(), TRUE);
}

void CTSAAdvancedPage::OnDos() {
  centre.run(std::make_unique<CDosSettingsDlg>(centre));
}

void CTSAAdvancedPage::OnNetwork() {
  centre.run(std::make_unique<CNetworkSettingsDlg>(centre));
}

/// Who takes part leaves with it, and is asked whether to be reminded. Who does not is led in.
void CTSAAdvancedPage::OnPatronLinkButton() {
  if (isTwoStepProduct()) {
    shared().spy.OutputData("CTSAAdvancedPage::OnPatronLinkButton(): Launch ZunoParticipateDlg!");
    centre.run(std::make_unique<CZunoParticipate>(centre));
  } else if (CDataRetriever().GetParticipationLevel() == kTakesPart) {
    centre.run(std::make_unique<CZunoReminderDlg>(centre, CZunoReminderDlg::kLeaving));
    // Set however the dialog ended. Its answer concerns the reminder, not the leaving.
    CDataRetriever().SetParticipationLevel(0);
  } else {
    centre.run(std::make_unique<CZunoWizardSheet>(centre));
  }
  // The page may have been destroyed while the dialog ran, and its controls with it.
  if (m_hWnd) UpdateParticipationText();
}

/// Without an answer from the printer nobody is warned of anything, so it is asked twice.
void CTSAAdvancedPage::OnOneWay() {
  const bool isOneWay = IsDlgButtonChecked(IDC_ONE_WAY) == BST_CHECKED;
  // The question comes only when the box is being ticked; unticking takes effect at once.
  const bool isMeant =
      isOneWay && QnlMessageBox(m_hWnd, getText(IDS_ONE_WAY_QUESTION), getText(IDS_ONE_WAY_TITLE),
                                MB_OKCANCEL | MB_ICONWARNING) != IDCANCEL;
  // The page can go while the question is open.
  if (!m_hWnd) return;
  // Puts the tick back to what was confirmed. After a Cancel isMeant is false, so the box is
  // cleared and isBidirectional becomes true.
  CheckDlgButton(IDC_ONE_WAY, isMeant);
  centre.edited.isBidirectional = !isMeant;
  // The change may have made OK and Cancel necessary, or needless again.
  showCommonButtons();
}

void CTSAAdvancedPage::OnWebUpdate() {
  constexpr WORD kUpdateItem = 4101;
  constexpr DWORD kClosesCentre = 1;
  shared().usage.WriteData(kUpdateItem, centre.serialNumber());
  // The file name is made of the name in the options and a text for the language, and is looked
  // for beside this library.
  const CString program = getOwnFolder() + getOption("IDO_WEBUPDATE_EXE") + getText(IDS_LANGUAGE);
  const auto answer = RunProgram(centre, program.GetString());
  // The main window is fetched only after the program has ended, as it may be gone by then. Any
  // answer but 1 leaves it open.
  if (MainWindow* window = centre.mainWindow(); window && answer == kClosesCentre) window->close();
}

void CTSAAdvancedPage::OnJobWindow() {
  auto options = std::make_unique<ForeignDialog<WVTOptionsDlg>>(centre);
  // The dialog has to know the printer before it runs; afterwards it belongs to the centre.
  options->Init(centre.serialNumber());
  options->InitModal(centre.printer(), getOwnFolder());
  centre.run(std::move(options));
}

void CTSAAdvancedPage::OnVersions() {
  auto versions = std::make_unique<ForeignDialog<VersionDlg>>(centre);
  versions->Init(centre.serialNumber());
  centre.run(std::move(versions));
}

void CTSAAdvancedPage::OnApplication() {
  // The link is hidden while application_ is empty, so there is a command to run here.
  RunProgram(centre, application_.GetString());
}

void CTSAAdvancedPage::OnCommonButton(UINT button) {
  MainWindow& window = *centre.mainWindow();
  // The same button orders ink in one layout and shows help in the other, so the layout is asked
  // before the id.
  if (ordersInkHere() && button == IDC_COMMON_HELP) return ink.LaunchReorderInkApp();
  if (button == IDC_COMMON_HELP || (ordersInkHere() && button == IDC_COMMON_CANCEL)) return window.showHelp();
  // OK saves with true, Cancel calls the same method with false. The lone Close skips it, since it
  // shows only when nothing has changed.
  if (!ordersInkHere() && button != IDC_COMMON_CLOSE) centre.SavePrinterSettings(button == IDC_COMMON_OK);
  window.close();
}

}  // namespace kiv
