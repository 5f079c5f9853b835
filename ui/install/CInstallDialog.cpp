#include "ui/install/CInstallDialog.h"

#include <cstdlib>

#include "ui/install/CWaitDlg.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CInstallDialog, PaintedDialog)
  ON_BN_CLICKED(IDC_CONTINUE, &CInstallDialog::OnContinue)
  ON_BN_CLICKED(IDC_CANCEL, &CInstallDialog::OnCancel)
  ON_BN_CLICKED(IDC_BACK, &CInstallDialog::OnBack)
  ON_WM_HELPINFO()
  ON_WM_TIMER()
  ON_WM_DESTROY()
END_MESSAGE_MAP()

// ---- controls -----------------------------------------------------------------------------------------------

void CInstallDialog::prepare() {
  PaintedDialog::prepare();
  SetWindowText(getText(IDS_SETUP));
  setPicture(IDC_PRINTER, IDB_PRINTER);
  setPicture(IDC_BANNER, IDB_BANNER, CTransStaticBmp::TopLeft);
  setPicture(IDC_RULE, IDB_RULE);
  CGUIButton& next = addButton(IDC_CONTINUE, IDS_CONTINUE, IDB_CONTINUE);
  if (installation->product.CompareSetting("IDO_LARGE_CONTINUE_BUTTON_OPTION", 1)) {
    next.SetTextSize(std::atoi(getText(IDS_CONTINUE_SIZE)) * 10);
    CRect place = next.GetTextRect();
    place.right = place.left + place.Width() * 160 / 193;
    next.SetTextRect(place);
  }
  addButton(IDC_CANCEL, IDS_CANCEL);
  if (const auto& place = installation->place)
    SetWindowPos(nullptr, place->x, place->y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void CInstallDialog::OnDestroy() {
  CRect area;
  GetWindowRect(area);
  installation->place = area.TopLeft();
  PaintedDialog::OnDestroy();
}

void CInstallDialog::setTitle(UINT title, UINT subtitle) {
  transbkstatic& shown = setLabel(IDC_TITLE, title, true);
  shown.SetSize(std::atoi(getText(IDS_TITLE_SIZE)) * 10);
  shown.SetTextColor(RGB(132, 132, 132));
  if (subtitle)
    setLabel(IDC_SUBTITLE, subtitle);
  else
    hide({IDC_SUBTITLE});
}

CGUIButton& CInstallDialog::addButton(int control, UINT text, UINT pictures) {
  CGUIButton& button = setButton(control, getText(text), pictures, pictures + 1);
  button.SetDisabledBitmap(pictures + 2, kTransparent);
  return button;
}

void CInstallDialog::addHelpLink(int control, UINT text, DWORD topic) {
  constexpr int kTextStart = 20;
  topics_[control] = topic;
  setLink(control, getText(text), IDB_HELP, kTextStart);
}

// ---- what the user does -------------------------------------------------------------------------------------

BOOL CInstallDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  if (auto help = topics_.find(LOWORD(wParam)); help != topics_.end() && HIWORD(wParam) == BN_CLICKED) {
    showHelp(getOwnFolder(), help->second);
    return TRUE;
  }
  return PaintedDialog::OnCommand(wParam, lParam);
}

/// F1 is the first of the links.
BOOL CInstallDialog::OnHelpInfo(HELPINFO*) {
  constexpr DWORD kInstallation = 81;
  showHelp(getOwnFolder(), topics_.empty() ? kInstallation : topics_.begin()->second);
  return TRUE;
}

void CInstallDialog::showHelp(const CString& folder, DWORD topic) {
  WinHelpA(*this, folder + "vrkbtsa.hlp", HELP_CONTEXT, topic);
}

void CInstallDialog::OnBack() {
  stopPolling();
  end(dialog::kBack);
}

// ---- polling ------------------------------------------------------------------------------------------------

void CInstallDialog::startPolling() {
  constexpr UINT kSecond = 1000;
  SetTimer(kPolling, kSecond);
}

/// The windows that a tick opens let further ticks through.
void CInstallDialog::OnTimer(UINT_PTR id) {
  if (id != kPolling || std::exchange(isAsking_, true)) return;
  poll();
  isAsking_ = false;
}

void CInstallDialog::poll() {
  if (ask(dialog::kShallQuit)) {
    stopPolling();
    if (!hasEnded() && agreesToQuit()) end(dialog::kQuit);
    return;
  }
  if (hasEnded() || !ask(dialog::kIsBusy) || hasEnded()) return;
  ShowWindow(SW_HIDE);
  CWaitDlg(callback(), this).DoModal();
  if (!hasEnded()) ShowWindow(SW_SHOW);
}

bool CInstallDialog::agreesToQuit() {
  return say(IDS_QUIT, IDS_QUIT_CAPTION, MB_YESNO) == IDYES;
}

}  // namespace kiv
