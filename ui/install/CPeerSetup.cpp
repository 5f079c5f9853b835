/*
 * Takes a computer name and a share name from two fields and lets the caller's callback judge the
 * path made of them. An empty field is answered here, without the callback. Acceptance ends the
 * step with 1; another answer brings a message and leaves the fields open for a new try.
 */
#include "ui/install/CPeerSetup.h"

namespace kiv {

void CPeerSetup::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_PEER_TITLE, IDS_PEER_SUBTITLE);
  setLabel(IDC_COMPUTER_LABEL, IDS_COMPUTER_LABEL);
  setLabel(IDC_COMPUTER_HINT, IDS_COMPUTER_HINT);
  addHelpLink(IDC_COMPUTER_HELP, IDS_COMPUTER_HELP, 223);
  setLabel(IDC_SHARE_LABEL, IDS_SHARE_LABEL);
  setLabel(IDC_SHARE_HINT, IDS_SHARE_HINT);
  addHelpLink(IDC_SHARE_HELP, IDS_SHARE_HELP, 223);
  addBackButton();
  startPolling();
}

CString CPeerSetup::nameIn(int control) const {
  CString name;
  GetDlgItemText(control, name);
  name.Remove('\\');
  return name;
}

// ReleaseBuffer() measures the text again, because the callback had a writable pointer into it.
int CPeerSetup::check(CString share) {
  CSpy& spy = installation->spy;
  spy.OutputData("CPeerSetup::OnContinue making callback to validate share.");
  spy.OutputData("Shared printer name = ");
  spy.OutputData(share.GetString());
  char* name = share.GetBuffer(0);
  const int answer = ask(dialog::kCheckShare, &name);
  share.ReleaseBuffer();
  spy.trace("Shared Printer Name = %s, iRC = %x", share.GetString(), static_cast<unsigned>(answer));
  return answer;
}

void CPeerSetup::OnContinue() {
  const CString computer = nameIn(IDC_COMPUTER), share = nameIn(IDC_SHARE);
  // Typed as \\OFFICE and \Ink, the names still make \\OFFICE\Ink, since nameIn() has dropped the
  // backslashes.
  const int answer = computer.IsEmpty() ? dialog::kNoSuchComputer
                     : share.IsEmpty()  ? dialog::kNoSuchPrinter
                                        : check("\\\\" + computer + "\\" + share);
  // The step may have ended while the callback ran; then neither a message nor a second end may
  // follow.
  if (hasEnded()) return;
  if (answer == dialog::kAccepted) {
    stopPolling();
    return end(1);
  }
  say(answer == dialog::kNoSuchPrinter ? IDS_NO_SUCH_PRINTER
      : answer == dialog::kNoNetwork   ? IDS_NO_NETWORK
      : answer == dialog::kOtherModel  ? IDS_OTHER_MODEL
                                       : IDS_NO_SUCH_COMPUTER,
      IDS_SETUP);
}

}  // namespace kiv
