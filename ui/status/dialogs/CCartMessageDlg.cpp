/*
 * Fills a message window with its pictures, heading, explanation and advice as it opens. Its one
 * button closes it by way of OnCancel.
 */
#include "ui/status/dialogs/CCartMessageDlg.h"

#include "ui/status/resources/dialogs.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CCartMessageDlg, CentreDialog)
  ON_BN_CLICKED(IDC_MESSAGE_CLOSE, &CCartMessageDlg::OnClosed)
END_MESSAGE_MAP()

CCartMessageDlg::CCartMessageDlg(CTSATabDlg& centre)
    : WhiteWindow(IDD_CARTRIDGE_MESSAGE, kPageDialog, centre) {}

BOOL CCartMessageDlg::OnInitDialog() {
  // The base's answer is handed back at the end, for it tells Windows whether to set the first
  // focus.
  const BOOL result = WhiteWindow::OnInitDialog();
  SetWindowText(getText(IDS_MESSAGE_HEADING));
  setPicture(IDC_BANNER, IDB_MESSAGE_BANNER, CTransStaticBmp::TopLeft);
  setPicture(IDC_MESSAGE_PICTURE, IDB_MESSAGE_PICTURE);
  setLabel(IDC_MESSAGE_HEADING, IDS_MESSAGE_HEADING, true).SetSize(getSize(IDS_TITLE_SIZE));
  setLabel(IDC_MESSAGE_EXPLANATION, IDS_MESSAGE_EXPLANATION);
  setLabel(IDC_MESSAGE_ADVICE, IDS_MESSAGE_ADVICE, true);
  setButton(IDC_MESSAGE_CLOSE, IDS_READ);
  return result;
}

}  // namespace kiv
