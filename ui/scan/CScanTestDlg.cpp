/*
 * Runs the main window: a canvas for pictures beside a tab control that holds five pages, one of
 * them visible at a time. OnInitDialog creates the pages, fits everything to the display, opens
 * the shared canvas and last carries out what the command line asks for. Tab changes by mouse or
 * keyboard meet in OnSelChangeTab, which shows the page and draws the current image again. The
 * start actions go through sendTo, and their answer decides whether the window closes at once.
 */
#include "ui/scan/CScanTestDlg.h"

#include <algorithm>

#include "ui/scan/ApplicationState.h"
#include "ui/scan/RunScanCore.h"
#include "ui/scan/SaveDialog.h"
#include "ui/util/controls/RedrawUnder.h"
#include "ui/util/controls/freeAreaOf.h"
#include "ui/util/controls/pagesTurnedBy.h"

namespace kiv {
namespace {

// The four lowest bits must be zero, or the masked comparison in OnSysCommand would not match. The
// system's own commands begin at 0xF000, well above it.
constexpr UINT kAboutCommand = 0x10;
constexpr UINT kCommandMask = 0xFFF0;  // the system uses the lowest bits itself

class CAboutDlg : public CDialog {
public:
  CAboutDlg() : CDialog(IDD_ABOUT) {}
};

/// Moves the controls of a page together. What is higher than a row becomes lower, too.
void makeLower(CWnd& page, int pixels) {
  constexpr int kRow = 30;
  CRect whole;
  page.GetWindowRect(&whole);
  const int height = whole.Height() - pixels;
  // Scales a height by the page's new share. On a page of 400 that loses 100, a control from 200
  // to 240 goes to 150 and 180. Top and bottom are scaled separately and the height is their
  // difference, so controls that touched still touch after rounding.
  auto moved = [&](int y) { return y * height / whole.Height(); };
  for (CWnd* control = page.GetWindow(GW_CHILD); control; control = control->GetWindow(GW_HWNDNEXT)) {
    const CRect place = placeInParent(*control);
    const int top = moved(place.top);
    // The size of a box would be that of its list.
    const UINT keepsSize = place.Height() > kRow ? 0 : SWP_NOSIZE;
    control->SetWindowPos(nullptr, place.left, top, place.Width(), moved(place.bottom) - top,
                          SWP_NOZORDER | keepsSize);
  }
  page.SetWindowPos(nullptr, 0, 0, whole.Width(), height, SWP_NOMOVE | SWP_NOZORDER);
}

}  // namespace

BEGIN_MESSAGE_MAP(CScanTestDlg, CDialog)
  ON_WM_SYSCOMMAND()
  ON_NOTIFY(TCN_SELCHANGE, IDC_TABS, &CScanTestDlg::OnSelChangeTab)
END_MESSAGE_MAP()

void CScanTestDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_TABS, tabs_);
  DDX_Control(exchange, IDC_CANVAS, canvas);
}

BOOL CScanTestDlg::OnInitDialog() {
  // Attaches tabs_ and canvas through DoDataExchange; before this call neither has a window.
  CDialog::OnInitDialog();
  offerAbout();
  const HICON icon = theApp().LoadIcon(IDR_PROGRAM);
  SetIcon(icon, TRUE);
  SetIcon(icon, FALSE);
  canvas.onDragged = [this](const ScanInfo::Area& area) { scanSettings.showArea(area); };
  createPages();
  // The pages must exist by now, because fitDisplay makes them lower, too. It runs before the
  // canvas is opened, which therefore measures the control in its final size.
  application().canvas.open(canvas, fitDisplay());
  application().sendSettings->setFastPath(0);
  application().sendSettings->setOcr(0);
  // Comes last, since it may scan with the settings made above and may end the dialog before it is
  // shown.
  RunStartAction();
  return TRUE;
}

void CScanTestDlg::offerAbout() {
  CString text;
  // FALSE asks for this window's own copy of the system menu, which may be changed. Without a text
  // not even the separator is added.
  CMenu* menu = GetSystemMenu(FALSE);
  if (!menu || !text.LoadString(IDS_ABOUT) || text.IsEmpty()) return;
  menu->AppendMenu(MF_SEPARATOR);
  menu->AppendMenu(MF_STRING, kAboutCommand, text);
}

// Only the first three pages have a tab. The order of the tabs must agree with the list in
// OnSelChangeTab and with the number in askPanel.
void CScanTestDlg::createPages() {
  tabs_.InsertItem(0, "Scan Processing");
  tabs_.InsertItem(1, "Image Processing");
  tabs_.InsertItem(2, "Data Director");
  CRect tab;
  tabs_.GetItemRect(0, &tab);
  const std::pair<CDialog*, UINT> pages[] = {{&scanSettings, IDD_SCAN_SETTINGS},
                                             {&imageProcessing, IDD_IMAGE_PROCESSING},
                                             {&dataDirector, IDD_DATA_DIRECTOR},
                                             {&printerSettings, IDD_PRINTER_SETTINGS},
                                             {&outputSettings, IDD_OUTPUT_SETTINGS}};
  constexpr int kGap = 2;
  for (auto [page, id] : pages) {
    // The tab control is the parent, which is how fitDisplay and ShowPage find the pages among its
    // children.
    page->Create(id, &tabs_);
    page->SetWindowPos(nullptr, tab.left + kGap, tab.bottom + kGap, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
  }
  ShowPage(scanSettings);
}

double CScanTestDlg::fitDisplay() {
  CRect window;
  GetWindowRect(&window);
  const CSize free = freeAreaOf(this).Size();
  const int tooWide = std::max<int>(window.Width() - free.cx, 0),
            tooHigh = std::max<int>(window.Height() - free.cy, 0);
  if (!tooWide && !tooHigh) return 1;

  const CRect picture = placeInParent(canvas), tabs = placeInParent(tabs_);
  // The larger relative excess decides, so the canvas keeps its proportions. If the window is 100
  // too high and the canvas is 400 by 800, the share is 1 - 100 / 800 = 0.875 and the canvas
  // becomes 350 by 700. The tabs then move 50 to the left, and the window becomes 50 narrower and
  // 100 lower.
  const double share = 1 - std::max(1.0 * tooWide / picture.Width(), 1.0 * tooHigh / picture.Height());
  const CSize smaller(static_cast<int>(picture.Width() * share), static_cast<int>(picture.Height() * share));
  const int narrower = picture.Width() - smaller.cx;
  canvas.SetWindowPos(nullptr, 0, 0, smaller.cx, smaller.cy, SWP_NOMOVE | SWP_NOZORDER);
  for (CWnd* page = tabs_.GetWindow(GW_CHILD); page; page = page->GetWindow(GW_HWNDNEXT))
    makeLower(*page, tooHigh);
  tabs_.SetWindowPos(nullptr, tabs.left - narrower, tabs.top, tabs.Width(), tabs.Height() - tooHigh,
                     SWP_NOZORDER);
  SetWindowPos(nullptr, 0, 0, window.Width() - narrower, window.Height() - tooHigh,
               SWP_NOMOVE | SWP_NOZORDER);
  return share;
}

void CScanTestDlg::ShowPage(CDialog& shown) {
  // Asked before the loop hides the page that may have the focus. The tab control is not its own
  // child, so someone who walks along the tabs with the keyboard keeps the focus there.
  const bool isFocusOnPage = ::IsChild(tabs_, ::GetFocus());
  for (CDialog* page : std::initializer_list<CDialog*>{&scanSettings, &imageProcessing, &dataDirector,
                                                       &printerSettings, &outputSettings})
    page->ShowWindow(page == &shown ? SW_SHOWNA : SW_HIDE);
  if (isFocusOnPage) shown.SetFocus();  // which gives it to its first control
}

BOOL CScanTestDlg::PreTranslateMessage(MSG* message) {
  const int turned = pagesTurnedBy(*message), count = tabs_.GetItemCount();
  if (!turned) return CDialog::PreTranslateMessage(message);
  // Adding the count keeps the sum from going negative: from the first of three tabs, one back is
  // (0 - 1 + 3) % 3 = 2. This message, unlike SetCurSel, makes the control send TCN_SELCHANGE, and
  // OnSelChangeTab then shows the page.
  tabs_.SendMessage(TCM_SETCURFOCUS, static_cast<WPARAM>((tabs_.GetCurSel() + turned + count) % count));
  return TRUE;
}

void CScanTestDlg::OnSysCommand(UINT command, LPARAM parameter) {
  if ((command & kCommandMask) == kAboutCommand)
    CAboutDlg().DoModal();
  else
    CDialog::OnSysCommand(command, parameter);
}

void CScanTestDlg::OnSelChangeTab(NMHDR*, LRESULT* result) {
  *result = 0;
  CDialog* const pages[] = {&scanSettings, &imageProcessing, &dataDirector};
  const int chosen = tabs_.GetCurSel();
  // GetCurSel answers -1 when no tab is chosen.
  if (chosen >= 0 && chosen < std::ssize(pages)) ShowPage(*pages[chosen]);
  if (application().currentImage) application().showCurrentImage();
}

void CScanTestDlg::RunStartAction() {
  if (startCode_ == StartCode::kNothing) return;
  if (startCode_ == StartCode::kMinimized || startCode_ == StartCode::kMinimizedToo) ShowWindow(SW_MINIMIZE);
  constexpr int32_t kDpi = 150, kMode = ScanInfo::kColour;
  // Set before the action, whose acquire call is given these scan settings.
  application().scanSettings->setResolution(&kDpi, &kDpi);
  application().scanSettings->setColourMode(&kMode);
  // The minimized starts have no action and answer false, so their window stays. So it does when
  // sending fails or the person turns back.
  if (PerformStartAction()) EndDialog(IDOK);
}

bool CScanTestDlg::PerformStartAction() {
  switch (startCode_) {
    case StartCode::kSendToEmail:
      return sendTo(SCSendInfo::kEmail);
    case StartCode::kSendToFile:
      return sendToFile();
    case StartCode::kAskPanel:
      return askPanel();
    default:
      return false;
  }
}

bool CScanTestDlg::sendTo(SCSendInfo::Destination destination) {
  ApplicationState& state = application();
  state.sendSettings->setDestination(destination);
  // Receives the picture in place of the current image, which stays as it was.
  Image sent;
  return runScanCore(ResultsOf::kSending, [&] {
    return state.scanCore->acquire(sent.address(), state.scanSettings, state.imageSettings,
                                   state.sendSettings);
  });
}

bool CScanTestDlg::sendToFile() {
  SaveDialog dialog(this);
  if (dialog.DoModal() != IDOK) return false;
  application().sendSettings->setFileName(dialog.GetPathName());
  return sendTo(SCSendInfo::kFile);
}

bool CScanTestDlg::askPanel() {
  constexpr int kSend = 0, kEnd = 1;
  // 0 sends to the clipboard and 1 ends the program. Any other answer opens the data director's
  // page and leaves the window open after sending.
  const int answer = application().scanCore->getPanelCodeType(application().scanSettings);
  if (answer == kSend) return sendTo(SCSendInfo::kClipboard);
  if (answer == kEnd) return true;
  // SetCurSel sends no notification, so the page has to be shown explicitly.
  tabs_.SetCurSel(2);
  ShowPage(dataDirector);
  dataDirector.sendToApplication();
  return false;
}

}  // namespace kiv
