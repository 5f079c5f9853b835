/*
 * Runs the main window of the preferences: the tabs, the embedded pages, three menu buttons and a
 * summary of the settings. SetSettings has to come first, then SetPrinterState, which writes into
 * those settings, and then the window can open. Opening loads the resource library, prepares the
 * controls and embeds the pages; the first erase of the background reads the stored numbers and
 * may set a timer that opens the task menu. The summary is worked out from the shared settings at
 * each erase, so a change shows once the window is repainted.
 */
#include "ui/prefs/main/PrintPrefsDialog.h"

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/conflicts/SettingsConflictDlg.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/saved/SavedSettings.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/FitText.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/prefs/window/PrinterNumbers.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/controls/pagesTurnedBy.h"
#include "ui/util/dialogs/realizePalette.h"

namespace kiv {
namespace {

constexpr UINT_PTR kStartupTimer = 25;

/// In the summary, from top to bottom.
constexpr struct {
  int nameControl, valueControl;
  UINT name;
  // Points to a member of Summary, so that showSummary can fetch the text of each row in a loop.
  // There must be kItems rows, as the loops use that as their bound.
  CString Summary::*value;
} kItemRows[] = {{IDC_QUALITY_NAME, IDC_QUALITY_VALUE, TXT_QUALITY_LABEL, &Summary::quality},
                 {IDC_MEDIA_NAME, IDC_MEDIA_VALUE, TXT_MEDIA_LABEL, &Summary::media},
                 {IDC_SIZE_NAME, IDC_SIZE_VALUE, TXT_SIZE_LABEL, &Summary::size},
                 {IDC_ORIENTATION_NAME, IDC_ORIENTATION_VALUE, TXT_ORIENTATION_LABEL, &Summary::orientation},
                 {IDC_LAYOUT_NAME, IDC_LAYOUT_VALUE, TXT_LAYOUT_LABEL, &Summary::layout},
                 {IDC_DUPLEX_NAME, IDC_DUPLEX_VALUE, TXT_DUPLEX_LABEL, &Summary::duplex}};

}  // namespace

IMPLEMENT_DYNAMIC(PrintPrefsDialog, CDialog)

BEGIN_MESSAGE_MAP(PrintPrefsDialog, CDialog)
  ON_BN_CLICKED(IDC_TASKS, &PrintPrefsDialog::OpenTaskMenu)
  ON_BN_CLICKED(IDC_SAVED_SETTINGS, &PrintPrefsDialog::OpenSavedSettingsMenu)
  ON_BN_CLICKED(IDC_OPTIONS, &PrintPrefsDialog::OpenOptionsMenu)
  ON_BN_CLICKED(IDC_HELP_BUTTON, &PrintPrefsDialog::OnHelpButton)
  ON_WM_HELPINFO()
  ON_WM_ERASEBKGND()
  ON_WM_TIMER()
  ON_WM_SYSCOMMAND()
  ON_WM_SYSCOLORCHANGE()
  ON_WM_PALETTECHANGED()
  ON_WM_QUERYNEWPALETTE()
END_MESSAGE_MAP()

PrintPrefsDialog::PrintPrefsDialog() : CDialog(5001) {}

PrintPrefsDialog::~PrintPrefsDialog() {
  if (resources_) FreeLibrary(resources_);
}

// ---- what it is told ------------------------------------------------------------------------------------------

void PrintPrefsDialog::SetSettings(PrinterSettings* settings) {
  settings_ = settings;
  taskMenu_.SetSettings(settings);
  savedSettingsMenu_.SetSettings(settings);
  optionsMenu_.SetSettings(settings);
  settings->moduleFolder = getOwnFolder();
  SettingsChange change(*settings);
  PaperSettings& paper = settings->paper;
  // Settings may come with borderless paper that this product doesn't support; they fall back to
  // category 0 and the default size.
  if (paper.isBorderless() && !preferences().product.getNumber("IDO_SUPPORT_E2E")) {
    paper.SetPaperCategory(0);
    paper.SetPaperSize(settings->plainDefaultSize);  // the driver goes by the size
  }
  // Asked again, because the paper may just have been changed above and then must not bring the
  // borderless layout.
  if (paper.isBorderless())
    settings->layout.SetLayout(LCDEVMODE::kBorderless);
  else if (paper.isBanner())
    settings->layout.SetLayout(LCDEVMODE::kBanner);
}

void PrintPrefsDialog::SetPrinterState(const STATUSINFO* status, const PORTINFO* port) {
  settings_->portType = port->iPortType;
  // The field needs no final zero: its last byte is left out, the string adds a zero of its own,
  // and c_str() makes the text end at the first one.
  settings_->serialNumber = std::string(port->SerialNumber, sizeof port->SerialNumber - 1).c_str();
  settings_->autoMedia = settings_->canDetectMedia() ? status->iMedia : 0;
  if (!settings_->canDetectMedia()) settings_->job.SetAutoMedia(0);
}

int PrintPrefsDialog::askConflict(const ConflictQuestion& question) {
  return static_cast<int>(SettingsConflictDlg(question, this).DoModal());
}

// ---- opening --------------------------------------------------------------------------------------------------

void PrintPrefsDialog::DoDataExchange(CDataExchange* exchange) {
  // Called from CDialog::OnInitDialog, which so attaches the members to their controls;
  // prepareButtons and prepareSummary need them attached.
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_SELECTOR, selector_);
  DDX_Control(exchange, IDC_TASKS, tasks_);
  DDX_Control(exchange, IDC_SAVED_SETTINGS, savedSettings_);
  DDX_Control(exchange, IDC_OPTIONS, options_);
  DDX_Control(exchange, IDC_EDGE, edge_);
  DDX_Control(exchange, IDC_BRAND, brand_);
  DDX_Control(exchange, IDC_QUALITY_SUMMARY, qualityPicture_);
  DDX_Control(exchange, IDC_PAPER_SUMMARY, paperPicture_);
  DDX_Control(exchange, IDC_LAYOUT_SUMMARY, layoutPicture_);
  for (int i = 0; i < kItems; ++i) {
    DDX_Control(exchange, kItemRows[i].nameControl, names_[i]);
    DDX_Control(exchange, kItemRows[i].valueControl, values_[i]);
  }
}

BOOL PrintPrefsDialog::OnInitDialog() {
  CDialog::OnInitDialog();
  loadResources();
  SetWindowText(settings_->GetFriendlyName());
  ModifyStyleEx(0, WS_EX_CONTEXTHELP);
  palette_.CreatePalette256(PIC_PALETTE);
  edge_.Initialize(PIC_EDGE, kTransparent, CTransStaticBmp::InParent);
  brand_.SetMapSystemColors(TRUE);
  brand_.Initialize(PIC_BRAND, kTransparent, CTransStaticBmp::RightOfParent);
  prepareButtons();
  prepareSummary();

  // Pages such as PosterPropPage read the settings in their OnInitDialog, so these must be set
  // before the sheet is embedded.
  sheet_.SetSettings(settings_);
  sheet_.embed(*this, placeInParent(*GetDlgItem(IDC_PAGES)));
  selector_.Initialize(sheet_, {IDC_QUALITY_TAB, IDC_PAPER_TAB, IDC_LAYOUT_TAB});
  sheet_.countUse();
  return FALSE;  // the page has taken the focus
}

void PrintPrefsDialog::loadResources() {
  // The folder is joined as it is, so it must end with a separator. A failure leaves resources_
  // null, and OnSysCommand tries again.
  resources_ = LoadLibraryA(settings_->moduleFolder + "vrkbprpr.dll");
  if (!resources_)
    MessageBox("PROP_RESDLL not loaded", "ERROR");
  else if (resources_ != AfxGetResourceHandle())  // mostly it is, and other threads may be reading texts
    AfxSetResourceHandle(resources_);
}

void PrintPrefsDialog::prepareButtons() {
  constexpr UINT kNames[] = {TXT_TASKS, TXT_SAVED_SETTINGS, TXT_OPTIONS};
  // Looked up just once, so the port type must be known before the window opens.
  const bool opensMenus = settings_->portType != kPortWithoutMenus;
  for (int i = 0; CMenuButton * button : {&tasks_, &savedSettings_, &options_}) {
    button->SetWindowText(getText(kNames[i++]));
    button->Initialize(PIC_MENU_BUTTON, PIC_MENU_BUTTON_HOT, PIC_MENU_BUTTON_DOWN, kTransparent, 0);
    button->SetDownColor(Cstatbk::kGround);
    button->SetUpBorder(FALSE);
    button->SetArrowPos(1);
    button->EnableWindow(opensMenus);
  }
  for (int id : {IDOK, IDCANCEL, IDC_HELP_BUTTON}) GetDlgItem(id)->SetFont(font_.GetFont());
}

void PrintPrefsDialog::prepareSummary() {
  CClientDC dc(this);
  for (int i = 0; i < kItems; ++i) {
    names_[i].SetUnderline();
    show(names_[i], dc, getText(kItemRows[i].name));
  }
}

// ---- painting -------------------------------------------------------------------------------------------------

void PrintPrefsDialog::redrawSummary() {
  RedrawUnder(selector_);
}

BOOL PrintPrefsDialog::OnEraseBkgnd(CDC* dc) {
  {
    PageBackground ground(*this, dc, palette_);
    edge_.DrawBmp(ground);
    brand_.DrawBmp(ground);
    selector_.Paint(ground);
    showSummary(ground);
  }
  // The flag is set before start() is called, so an erase that happens meanwhile doesn't start a
  // second time.
  if (!std::exchange(isStarted_, true)) start();
  return FALSE;
}

void PrintPrefsDialog::showSummary(CDC& dc) {
  const Summary summary(*settings_, product_);
  for (int i = 0; i < kItems; ++i) {
    names_[i].SetTextColor(GetSysColor(COLOR_BTNSHADOW));
    show(values_[i], dc, summary.*kItemRows[i].value);
  }
  auto draw = [&dc](CTransStaticBmp& place, UINT picture) {
    if (!picture) return;
    place.Initialize(picture, kTransparent, CTransStaticBmp::InParent);
    place.DrawBmp(&dc);
  };
  draw(qualityPicture_, summary.qualityPicture);
  draw(paperPicture_, summary.paperPicture);
  draw(layoutPicture_, summary.layoutPicture);
}

void PrintPrefsDialog::show(CWnd& label, CDC& dc, const CString& text) {
  dc.SelectObject(font_.GetFont());
  // The shortened text is what the label holds, so that is compared, not the full one. Equal text
  // isn't set again, which would only repaint the label.
  const CString fitting = FitText(dc, text, placeInParent(label).Width());
  dc.SelectStockObject(DEFAULT_GUI_FONT);
  CString before;
  label.GetWindowText(before);
  if (fitting != before) label.SetWindowText(fitting);
}

void PrintPrefsDialog::OnSysColorChange() {
  realizePalette(*this, palette_);
}
void PrintPrefsDialog::OnPaletteChanged(CWnd* window) {
  // Leaves out the change this window made itself, or realizing the palette could bring on the
  // same message again and again.
  if (window != this) realizePalette(*this, palette_);
}
BOOL PrintPrefsDialog::OnQueryNewPalette() {
  realizePalette(*this, palette_);
  return TRUE;
}

// ---- the printer's registry keys --------------------------------------------------------------------------------

void PrintPrefsDialog::start() {
  constexpr UINT kSoon = 20;
  SavedSettings(*settings_).makeDefaults();
  PrinterNumbers numbers(settings_->GetFriendlyName());
  if (settings_->canDetectMedia())
    settings_->autoMedia = numbers.readOrStore("AUTOMEDIA", "Auto Media", 1).value_or(settings_->autoMedia);
  settings_->layout.SetShowProcessWindow(numbers.readOrStore("WVT", "Show Process Window", 1).value_or(1));
  const bool isWanted = preferences().product.CompareSetting("IDO_DEFAULT_IWANTTO_MENU", 1);
  // The product's default serves twice: as the number handed over to be stored, and as the value
  // when none comes back.
  const LONG shows = numbers.readOrStore("WANTTOMENU", "Show On Startup", isWanted).value_or(isWanted);
  settings_->layout.SetShowOnStartup(shows);
  // A timer, since start() runs while the background is being erased: the menu opens later, from
  // the message loop.
  if (shows == 1 && settings_->portType != kPortWithoutMenus) SetTimer(kStartupTimer, kSoon, nullptr);
  settings_->resolves = true;
}

void PrintPrefsDialog::OnTimer(UINT_PTR timer) {
  if (timer != kStartupTimer) return;
  // A Windows timer repeats until it is killed, and the menu should open by itself only once.
  KillTimer(timer);
  // If the settings are asking something, the menu isn't opened later either, as the timer is gone
  // by then.
  if (!settings_->isAsking()) OpenTaskMenu();
}

void PrintPrefsDialog::OnOK() {
  // Comes first, because resolving may still change the numbers stored below.
  settings_->ResolveConflicts();
  PrinterNumbers numbers(settings_->GetFriendlyName());
  numbers.store("WANTTOMENU", "Show On Startup", settings_->layout.GetShowOnStartup());
  numbers.store("AUTOMEDIA", "Auto Media", settings_->job.GetAutoMedia());
  EndDialog(IDOK);
}

// ---- keys and commands ------------------------------------------------------------------------------------------

BOOL PrintPrefsDialog::PreTranslateMessage(MSG* message) {
  if (const int turned = pagesTurnedBy(*message)) return selector_.turn(turned), TRUE;
  if (!isCharacterKey(*message)) return CDialog::PreTranslateMessage(message);
  const auto key = static_cast<char>(message->wParam);
  // With Alt the menus come first; a letter that none of them takes goes on to the pages.
  if (message->message == WM_SYSKEYDOWN && openMenu(key)) return TRUE;
  // Controls in the pages get their keys as usual. From elsewhere in the window the letter is
  // handed to the pages, and it is swallowed even when nothing there answers to it.
  if (::IsChild(sheet_, message->hwnd)) return CDialog::PreTranslateMessage(message);
  sheet_.OnMnemonic(key);
  return TRUE;
}

bool PrintPrefsDialog::openMenu(char key) {
  const struct {
    CWnd& button;
    CWnd& menu;
    void (PrintPrefsDialog::*open)();
  } menus[] = {{tasks_, taskMenu_, &PrintPrefsDialog::OpenTaskMenu},
               {savedSettings_, savedSettingsMenu_, &PrintPrefsDialog::OpenSavedSettingsMenu},
               {options_, optionsMenu_, &PrintPrefsDialog::OpenOptionsMenu}};
  const HWND active = ::GetActiveWindow();
  for (const auto& menu : menus) {
    CString name;
    menu.button.GetWindowText(name);
    if (key != letterOf(name)) continue;
    // While the window of another menu is active, the key is left to it. The test for null keeps a
    // menu without a window from matching when no window is active.
    for (const auto& other : menus)
      if (&other != &menu && other.menu.m_hWnd && other.menu.m_hWnd == active) return false;
    (this->*menu.open)();
    return true;
  }
  return false;
}

void PrintPrefsDialog::OnHelpButton() {
  // Of each page
  constexpr DWORD kTopics[] = {IDH_QUALITY_PAGE, IDH_PAPER_PAGE, IDH_LAYOUT_PAGE, IDH_PAPER_PAGE,
                               IDH_QUALITY_PAGE};
  // Goes by the index of the page, so a new page needs a topic at its place: index 3 is the second
  // paper page, index 4 the second quality page.
  LaunchHelpTopic(*settings_, kTopics[sheet_.GetActiveIndex()]);
}

// From the page selector, the menus' buttons and OK; the pages answer for their own controls.
BOOL PrintPrefsDialog::OnHelpInfo(HELPINFO*) {
  OnHelpButton();
  return TRUE;
}

void PrintPrefsDialog::OnSysCommand(UINT, LPARAM) {
  // Kept aside, because a command such as closing may destroy the window within Default().
  const HWND window = m_hWnd;
  Default();
  // Goes on only while the library is missing, as after a failed load at the opening.
  if (resources_ || !::IsWindow(window)) return;
  loadResources();
  Invalidate();
}

}  // namespace kiv
