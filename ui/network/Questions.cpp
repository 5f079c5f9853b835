/*
 * Checks typed addresses before a dialog may close with OK. On bad input both OnOK methods return
 * through refuse(), which skips CDialog::OnOK and leaves the dialog open for another try.
 */
#include "ui/network/Questions.h"

#include <sstream>

#include "ui/network/typedAddress.h"
#include "ui/util/dialogs/getText.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {

void Question::refuse(UINT text) {
  QnlMessageBox(*this, getText(text), getText(IDS_CAPTION), MB_ICONEXCLAMATION);
}

// ---- an address ---------------------------------------------------------------------------------------------

BOOL AddressDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  SetDlgItemText(IDC_WHOSE_ADDRESS, getText(IDS_WHOSE_ADDRESS) + printer_ + ":");
  field_.SubclassDlgItem(IDC_NEW_ADDRESS, this);
  if (auto address = parseTypedAddress(getField(address_))) field_.SetAddress(*address);
  field_.SetFocus();
  // FALSE keeps the focus that was just set; TRUE would give it to the first control.
  return FALSE;
}

void AddressDlg::OnOK() {
  BYTE a, b, c, d;
  // GetAddress returns how many of the four fields are filled.
  if (field_.GetAddress(a, b, c, d) < 4) return refuse(IDS_NO_ADDRESS);
  snprintf(address_, sizeof address_, "%d.%d.%d.%d", a, b, c, d);
  CDialog::OnOK();
}

// ---- networks -----------------------------------------------------------------------------------------------

BOOL NetworksDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  CString text;
  for (const GuiSubnet& network : networks_)
    text += (text.IsEmpty() ? "" : " ") + CString(getField(network.address).c_str());
  SetDlgItemText(IDC_OTHER_NETWORKS, text);
  return TRUE;
}

void NetworksDlg::OnOK() {
  CString text;
  GetDlgItemText(IDC_OTHER_NETWORKS, text);
  std::vector<GuiSubnet> typed;
  std::istringstream words(text.GetString());
  for (std::string word; words >> word;) {
    if (word.size() >= sizeof(GuiSubnet::address) || !parseTypedAddress(word)) return refuse(IDS_NO_NETWORK);
    setField(typed.emplace_back().address, word);
  }
  // Stored only after every word has passed, so a refusal changes nothing.
  networks_ = typed;
  CDialog::OnOK();
}

}  // namespace kiv
