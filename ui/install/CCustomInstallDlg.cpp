#include "ui/install/CCustomInstallDlg.h"

#include "framework/base/Exception.h"
#include "ui/util/registry/CRegistry.h"
#include "ui/util/services/QnlMessageBox.h"

namespace kiv {

static constexpr char kValue[] = "InstallSoftwareFlag";

BEGIN_MESSAGE_MAP(CCustomInstallDlg, CInstallDialog)
  ON_BN_CLICKED(IDC_SOFTWARE, &CCustomInstallDlg::OnFirstItem)
END_MESSAGE_MAP()

// ---- start --------------------------------------------------------------------------------------------------

void CCustomInstallDlg::prepare() {
  CInstallDialog::prepare();
  setTitle(IDS_CUSTOM_TITLE);
  setLabel(IDC_HEADING, IDS_CUSTOM_HEADING, true);
  for (int item = 0; item < kItems; ++item)
    setText(IDC_SOFTWARE + item, IDS_SOFTWARE + static_cast<UINT>(item));
  addBackButton();
  checkItems(read(), ask(dialog::kIsReady));
  if (installation->product.CompareSetting("IDO_APP2_JAPANESE", 0) && getText(IDS_LANGUAGE) == "japanese") {
    CheckDlgButton(IDC_SOFTWARE + 2, BST_UNCHECKED);
    enable(IDC_SOFTWARE + 2, false);
  }
  hideItems();
}

void CCustomInstallDlg::checkItems(DWORD stored, bool isFirstFree) {
  constexpr DWORD kAllButTheFirstTwo = 0xFC;
  DWORD checked = stored ? stored : kAllButTheFirstTwo;
  if (!isFirstFree) checked |= 1;
  for (int item = 0; item < kItems; ++item) CheckDlgButton(IDC_SOFTWARE + item, checked >> item & 1);
  isFirstChecked_ = checked & 1;
  enable(IDC_SOFTWARE, isFirstFree);
  enable(IDC_SOFTWARE + 1, isFirstChecked_);
}

/// What the product lacks goes, and the items below it move up.
void CCustomInstallDlg::hideItems() {
  constexpr int kFirst = 2;
  auto place = [this](int item) { return placeInParent(*GetDlgItem(IDC_SOFTWARE + item)); };
  for (int item = kFirst; item < kItems; ++item) {
    CString option;
    option.Format("IDO_INS_ADVANCED_APP%d", item - kFirst + 1);
    if (!installation->product.CompareSetting(option, 0)) continue;
    CheckDlgButton(IDC_SOFTWARE + item, BST_UNCHECKED);
    hide({IDC_SOFTWARE + item});
    if (item + 1 == kItems) break;
    const int height = place(item + 1).top - place(item).top;
    for (int below = item + 1; below < kItems; ++below)
      GetDlgItem(IDC_SOFTWARE + below)->MoveWindow(place(below) - CPoint(0, height));
  }
}

// ---- what the user does -------------------------------------------------------------------------------------

void CCustomInstallDlg::OnFirstItem() {
  isFirstChecked_ = !isFirstChecked_;
  enable(IDC_SOFTWARE + 1, isFirstChecked_);
  if (!isFirstChecked_) CheckDlgButton(IDC_SOFTWARE + 1, BST_UNCHECKED);
}

void CCustomInstallDlg::OnContinue() {
  DWORD choice = 0;
  for (int item = 0; item < kItems; ++item) choice |= DWORD{isChecked(IDC_SOFTWARE + item)} << item;
  try {
    store(choice);
  } catch (CRegistryException* refusal) {
    const int code = refusal->m_lResult;
    refusal->Delete();
    CString text;
    text.Format("Registry Error\n\nError Code: %d\nDescription: %s", code, getSystemMessage(code).c_str());
    QnlMessageBox(*this, text, getText(IDS_SETUP), MB_OK);
    return;
  }
  end(!(choice & 1) ? 1 : choice & 2 ? dialog::kFirstTwoItems : dialog::kFirstItem);
}

// ---- registry -----------------------------------------------------------------------------------------------

CString CCustomInstallDlg::key() const {
  return installation->product.getText("IDO_OEM_INKJET_IDENT") + "\\CustomInstall\\vrkb";
}

DWORD CCustomInstallDlg::read() const {
  CRegistry registry;
  if (!registry.Open(HKEY_LOCAL_MACHINE, key(), 0, KEY_ALL_ACCESS)) return 0;
  DWORD choice = 0, size = sizeof choice, type = 0;
  try {
    registry.Read(reinterpret_cast<BYTE*>(&choice), &size, &type, kValue);
  } catch (CRegistryException* missing) {
    missing->Delete();
    return 0;
  }
  return choice;
}

void CCustomInstallDlg::store(DWORD choice) const {
  CRegistry registry;
  DWORD disposition = 0;
  registry.Create(disposition, HKEY_LOCAL_MACHINE, key(), 0, KEY_ALL_ACCESS, nullptr);
  registry.Write(kValue, reinterpret_cast<const BYTE*>(&choice), sizeof choice, REG_BINARY);
}

}  // namespace kiv
