#include "ui/install/CConnectPrinterDlg.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CConnectPrinterDlg, CInstallDialog)
  ON_BN_CLICKED(IDC_FIRST_WAY, &CConnectPrinterDlg::OnFirstWay)
  ON_BN_CLICKED(IDC_SECOND_WAY, &CConnectPrinterDlg::OnSecondWay)
END_MESSAGE_MAP()

CConnectPrinterDlg::CConnectPrinterDlg(dialog::Callback* callback)
    : CInstallDialog(IDD_CONNECT, callback),
      isTypical_(installation->product.CompareSetting("IDO_VORN_CONNECTPRINTER_TYPICAL", 1)) {}

void CConnectPrinterDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_CONNECT_TITLE, IDS_CONNECT_SUBTITLE);
  setLabel(IDC_HEADING, IDS_CONNECT_HEADING, true);
  addHelpLink(IDC_CONNECT_HELP, IDS_CONNECT_HELP, 82);
  if (isTypical_) {
    setPicture(IDC_CABLE, IDB_CABLE);
    hide({IDC_HEADING, IDC_FIRST_WAY, IDC_SECOND_WAY});
  } else {
    showChoices();
  }
  isReady_ = ask(dialog::kIsReady);
  enable(IDC_CONTINUE, isReady_);
  if (isReady_)
    hide({IDC_NOT_READY});
  else
    startPolling();
}

void CConnectPrinterDlg::showChoices() {
  setText(IDC_FIRST_WAY, IDS_FIRST_WAY);
  CheckDlgButton(IDC_FIRST_WAY, BST_CHECKED);
  setLabel(IDC_NOT_READY, IDS_NOT_READY);
  const int32_t* hasSecondWay = nullptr;
  if (!ask(dialog::kHasSecondWay, &hasSecondWay) || !hasSecondWay) return;
  if (*hasSecondWay)
    setText(IDC_SECOND_WAY, IDS_SECOND_WAY);
  else
    hide({IDC_SECOND_WAY});
}

void CConnectPrinterDlg::OnFirstWay() {
  if (!isReady_) enable(IDC_CONTINUE, false);
  Invalidate();
}

void CConnectPrinterDlg::OnSecondWay() {
  enable(IDC_CONTINUE, true);
  Invalidate();
}

void CConnectPrinterDlg::OnContinue() {
  if (isChecked(IDC_SECOND_WAY)) {
    stopPolling();
    end(dialog::kNetwork);
  } else if (isReady_) {
    end(dialog::kCable);
  }
}

}  // namespace kiv
