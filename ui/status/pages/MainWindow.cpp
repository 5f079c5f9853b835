#include "ui/status/pages/MainWindow.h"

#include <algorithm>
#include <utility>

#include "ui/status/resources/help.h"
#include "ui/status/resources/pages.h"
#include "ui/util/services/Help.h"

namespace kiv {
namespace {

constexpr struct {
  UINT control, picture, hot, down, tip;
  DWORD help;
} kTabs[] = {
    {IDC_HOME_TAB, IDB_HOME_TAB, IDB_HOME_TAB_HOT, IDB_HOME_TAB_DOWN, IDS_HOME_TIP, IDH_HOME},
    {IDC_FEATURES_TAB, IDB_FEATURES_TAB, IDB_FEATURES_TAB_HOT, IDB_FEATURES_TAB_DOWN, IDS_FEATURES_TIP,
     IDH_FEATURES},
    {IDC_TROUBLE_TAB, IDB_TROUBLE_TAB, IDB_TROUBLE_TAB_HOT, IDB_TROUBLE_TAB_DOWN, IDS_TROUBLE_TIP,
     IDH_TROUBLE},
    {IDC_INK_TAB, IDB_INK_TAB, IDB_INK_TAB_HOT, IDB_INK_TAB_DOWN, IDS_CARTRIDGES_TIP, IDH_INK},
    {IDC_CONTACT_TAB, IDB_CONTACT_TAB, IDB_CONTACT_TAB_HOT, IDB_CONTACT_TAB_DOWN, IDS_CONTACT_TIP,
     IDH_CONTACT},
    {IDC_ADVANCED_TAB, IDB_ADVANCED_TAB, IDB_ADVANCED_TAB_HOT, IDB_ADVANCED_TAB_DOWN, IDS_ADVANCED_TIP,
     IDH_ADVANCED},
};

constexpr UINT_PTR kListTimer = 1, kStatusTimer = 20;

}  // namespace

BEGIN_MESSAGE_MAP(MainWindow, CentreDialog)
  ON_COMMAND_RANGE(IDC_HOME_TAB, IDC_ADVANCED_TAB, &MainWindow::OnTab)
  ON_WM_ACTIVATE()
  ON_WM_SIZE()
  ON_WM_TIMER()
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

MainWindow::MainWindow(CTSATabDlg& centre, Page page, int list)
    : WhiteWindow(UINT{IDD_MAIN}, kMainWindow, centre), first_(page), list_(list) {}

/// Somebody wants to see it, though the host may stand in the background.
bool MainWindow::show() {
  if (!WhiteWindow::show()) return false;
  bringToFront();
  return true;
}

BOOL MainWindow::OnInitDialog() {
  WhiteWindow::OnInitDialog();
  SetWindowText(getText(IDS_MAIN_TITLE) + " - " + centre.printer());
  SetIcon(LoadIconA(AfxFindResourceHandle(MAKEINTRESOURCEA(IDI_STATUS), RT_GROUP_ICON),
                    MAKEINTRESOURCEA(IDI_STATUS)),
          TRUE);
  ModifyStyleEx(0, WS_EX_APPWINDOW);
  setPicture(IDC_FRAME, IDB_FRAME, CTransStaticBmp::TopLeft);
  prepareTabs();

  sheet_ = std::make_unique<CTSAPageSheet>(centre, *this);
  sheet_->Create(this, WS_CHILD | WS_VISIBLE, WS_EX_CONTROLPARENT);
  showPagesBelowTabs();
  ShowPage(first_);
  if (list_) SetTimer(kListTimer, 750);
  tabs_[first_].SetFocus();
  return FALSE;
}

void MainWindow::prepareTabs() {
  constexpr int kWidth = 100, kHeight = 60;
  for (int i = 0; i < 6; ++i) {
    const auto& [control, picture, hot, down, tip, help] = kTabs[i];
    CTSAButton& tab = tabs_[i];
    tab.SubclassDlgItem(control, this);
    tab.MoveWindow(i * kWidth, 0, kWidth,
                   kHeight);  // one beside the other, as units of dialogs cannot say it
    tab.Initialize(picture, hot, down, kTransparent, RGB(255, 255, 255));
    const bool isOfTanks = i == kInk && centre.hasTanks();
    tab.SetToolTip(this, getText(isOfTanks ? IDS_TANKS_TIP : tip), GetSysColor(COLOR_INFOTEXT),
                   GetSysColor(COLOR_INFOBK), 0);
    // Below its tab: beside it the tip would lie on the next one.
    tab.SetToolTipLocation(10, kHeight + 4);
  }
}

/// The sheet fills the window, but not where the frame's picture covers it.
void MainWindow::showPagesBelowTabs() {
  CRect whole;
  GetClientRect(whole);
  CRgn shown, frame;
  CBitmap picture;
  picture.LoadBitmap(IDB_FRAME);
  frame.Attach(CTransparentBmp::BitmapToRegion(picture, kTransparent, &whole));
  shown.CreateRectRgnIndirect(whole);
  shown.CombineRgn(&shown, &frame, RGN_DIFF);
  const CPoint corner = placeInParent(*sheet_).TopLeft();
  shown.OffsetRgn(-corner.x, -corner.y);
  sheet_->SetWindowRgn(static_cast<HRGN>(shown.Detach()), FALSE);
}

void MainWindow::ShowPage(int page) {
  const HWND focus = ::GetFocus();
  const bool isOnTabs = std::ranges::find(tabs_, focus, &CWnd::m_hWnd) != std::end(tabs_);
  for (int i = 0; i < 6; ++i) {
    CTSAButton& tab = tabs_[i];
    i == page ? tab.LowerButton(FALSE) : tab.RaiseButton(FALSE);
    tab.ModifyStyle(WS_TABSTOP, i == page ? WS_TABSTOP : 0);
    RedrawUnder(tab);
  }
  if (sheet_->GetCurrentPage() != page) sheet_->ShowPageNumber(page);
  // The sheet gives the focus to its page. It stays where it was, be it in another window.
  const bool isHere = ::IsChild(m_hWnd, focus);
  if (isOnTabs || (isHere && !::IsWindowVisible(focus)))
    tabs_[page].SetFocus();
  else if (::IsWindowVisible(focus) && ::GetFocus() != focus)
    ::SetFocus(focus);
  hasTurnedMeanwhile_ |= !isHere;
}

void MainWindow::OnTab(UINT id) {
  constexpr WORD kAsksForHelp = 24594;
  const int page = static_cast<int>(id - IDC_HOME_TAB);
  if (page == kTroubleshooting) shared().usage.WriteData(kAsksForHelp, centre.serialNumber());
  ShowPage(page);
}

void MainWindow::bringToFront() {
  constexpr UINT kStay = SWP_NOMOVE | SWP_NOSIZE;
  SetWindowPos(&wndTopMost, 0, 0, 0, 0, kStay);
  ShowWindow(SW_RESTORE);
  SetWindowPos(&wndNoTopMost, 0, 0, 0, 0, kStay);
}

// ---- news from the printer ----------------------------------------------------------------------------------

void MainWindow::watch(bool isSeen) {
  constexpr UINT kUsual = 10'000, kOverNetwork = 60'000;
  if (isSeen)
    SetTimer(kStatusTimer, centre.isOnNetwork() ? kOverNetwork : kUsual);
  else
    KillTimer(kStatusTimer);
}

void MainWindow::OnActivate(UINT state, CWnd*, BOOL isMinimized) {
  Default();
  watch(state != WA_INACTIVE && !isMinimized);
  // What had the focus here belongs to a page that was left.
  if (state != WA_INACTIVE && !isMinimized && std::exchange(hasTurnedMeanwhile_, false))
    tabs_[sheet_->GetCurrentPage()].SetFocus();
}

void MainWindow::OnSize(UINT how, int, int) {
  Default();
  watch(how != SIZE_MINIMIZED && GetActiveWindow() == this);
}

void MainWindow::OnTimer(UINT_PTR timer) {
  if (timer == kListTimer) {
    KillTimer(kListTimer);
    sheet_->openList(list_);
  } else if (timer == kStatusTimer) {
    centre.DoCallback(CBGetStatus, &centre.m_InfoStruct);
    centre.OnUpdate(CTSATabDlg::kOnlyStatus, &centre.m_InfoStruct);
  }
}

// ---- help ---------------------------------------------------------------------------------------------------

BOOL MainWindow::OnHelpInfo(HELPINFO*) {
  showHelp();
  return TRUE;
}

void MainWindow::showHelp() {
  ZunoWinHelp(m_hWnd, getHelpFile(), HELP_CONTEXT, kTabs[sheet_->GetCurrentPage()].help,
              centre.serialNumber());
}

}  // namespace kiv
