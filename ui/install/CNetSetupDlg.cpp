#include "ui/install/CNetSetupDlg.h"

#include "ui/install/QuestionDialogs.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {

static bool hasFirewall() {
  return CRegistry::GetOSVer() == CRegistry::kWinXp;
}

void CNetSetupDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_NET_TITLE, IDS_NET_SUBTITLE);
  setLabel(IDC_HEADING, IDS_NET_HEADING, true);
  setText(IDC_PEER_PATH, IDS_PEER_PATH);
  setLabel(IDC_PEER_TEXT, IDS_PEER_TEXT);
  addHelpLink(IDC_PEER_HELP, IDS_PEER_HELP, 223);
  setText(IDC_NET_PATH, IDS_NET_PATH);
  setLabel(IDC_NET_TEXT, IDS_NET_TEXT);
  addHelpLink(IDC_NET_HELP, IDS_NET_HELP, 999);
  CheckDlgButton(IDC_PEER_PATH, BST_CHECKED);
  if (hasFirewall()) {
    setText(IDC_FIREWALL, IDS_FIREWALL);
    setLabel(IDC_FIREWALL_TEXT, IDS_FIREWALL_TEXT);
    CheckDlgButton(IDC_FIREWALL, BST_CHECKED);
  } else {
    hide({IDC_FIREWALL, IDC_FIREWALL_TEXT});
  }
  addBackButton();
  startPolling();
}

void CNetSetupDlg::OnContinue() {
  stopPolling();
  const bool isPeer = isChecked(IDC_PEER_PATH), isAllowed = isChecked(IDC_FIREWALL);
  if (!isPeer && installation->product.CompareSetting("IDO_AIO_VORNOEM", 1) &&
      CNoticeDlg(callback(), this).DoModal() != IDOK)
    return end(dialog::kCancelled);
  if (!hasFirewall()) return end(isPeer ? dialog::kPeer : dialog::kNetwork);
  if (isPeer) return end(isAllowed ? dialog::kPeerAllowed : dialog::kPeerDeclined);
  end(isAllowed ? dialog::kNetworkAllowed : dialog::kNetworkDeclined);
}

}  // namespace kiv
