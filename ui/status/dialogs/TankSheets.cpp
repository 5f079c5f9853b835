/*
 * Shows a wizard frame without pages that holds one text and a Close button, both created by hand
 * when the window opens. The two sheets differ only in window kind, title and text. The button,
 * Escape and the close box all end in leave(), which here closes without asking the host to close
 * its session.
 */
#include "ui/status/dialogs/TankSheets.h"

#include "ui/status/resources/dialogs.h"

namespace kiv {

BEGIN_MESSAGE_MAP(TankSheet, CentreWizard)
  ON_BN_CLICKED(IDC_TANKS_CLOSE, &TankSheet::OnClosed)
END_MESSAGE_MAP()

BOOL TankSheet::OnInitDialog() {
  useColoursOf(IDB_COLOURS);
  const BOOL result = PaintedWindow::OnInitDialog();
  // It has no page to take its size from.
  SetWindowPos(nullptr, 0, 0, 300, 120, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  CRect area;
  // Measured only after the resize, since the button is placed from the right and bottom edges. In
  // an area 290 wide it would run from 203 to 278.
  GetClientRect(area);
  constexpr int kMargin = 12, kButtonWidth = 75, kButtonHeight = 23;
  const CRect button(area.right - kMargin - kButtonWidth, area.bottom - kMargin - kButtonHeight,
                     area.right - kMargin, area.bottom - kMargin);
  label_.Create(getText(text_), WS_CHILD | WS_VISIBLE | SS_LEFT,
                CRect(kMargin, kMargin, area.right - kMargin, button.top), this);
  close_.Create(getText(IDS_CLOSE), WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_PUSHBUTTON, button, this,
                IDC_TANKS_CLOSE);
  // Controls made with Create start in the old system font, so each is given the one for dialogs.
  for (CWnd* control : {static_cast<CWnd*>(&label_), static_cast<CWnd*>(&close_)})
    control->SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), FALSE);
  close_.SetFocus();
  return result;
}

CTankInstallSheet::CTankInstallSheet(CTSATabDlg& centre)
    : TankSheet(kTankInstallation, IDS_TANKS_INSTALL_TITLE, IDS_TANKS_INSTALL, centre) {}

CTankVerificationSheet::CTankVerificationSheet(CTSATabDlg& centre)
    : TankSheet(kTankVerification, IDS_TANKS_VERIFY_TITLE, IDS_TANKS_VERIFY, centre) {}

}  // namespace kiv
