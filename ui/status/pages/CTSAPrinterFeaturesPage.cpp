#include "ui/status/pages/CTSAPrinterFeaturesPage.h"

#include <utility>

#include "ui/status/resources/help.h"
#include "ui/status/resources/pages.h"
#include "ui/util/services/Help.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CTSAPrinterFeaturesPage, CentrePage)
  ON_CONTROL_RANGE(CBN_DROPDOWN, IDC_LIST_1, IDC_LIST_3, &CTSAPrinterFeaturesPage::OnOpened)
  ON_CONTROL_RANGE(CBN_SELENDCANCEL, IDC_LIST_1, IDC_LIST_3, &CTSAPrinterFeaturesPage::OnGivenUp)
  ON_CONTROL_RANGE(CBN_SELENDOK, IDC_LIST_1, IDC_LIST_3, &CTSAPrinterFeaturesPage::OnChosen)
END_MESSAGE_MAP()

CTSAPrinterFeaturesPage::CTSAPrinterFeaturesPage(CTSATabDlg& centre) : CentrePage(IDD_FEATURES, centre) {}

void CTSAPrinterFeaturesPage::prepare() {
  prepareHeading(IDC_FEATURES_HEADING);
  for (const auto& [list, text] :
       {std::pair(IDC_LIST_1, UINT{IDS_LIST_1}), {IDC_LIST_2, IDS_LIST_2}, {IDC_LIST_3, IDS_LIST_3}})
    for (UINT next = text;; ++next) {
      const CString row = getText(next);
      if (row.IsEmpty()) break;
      SendDlgItemMessage(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(row.GetString()));
    }
}

void CTSAPrinterFeaturesPage::openList(int list) {
  GetDlgItem(list)->SetFocus();
  SendDlgItemMessage(list, CB_SHOWDROPDOWN, TRUE);
}

void CTSAPrinterFeaturesPage::OnOpened(UINT) {
  isOpen_ = true;
}

void CTSAPrinterFeaturesPage::OnGivenUp(UINT) {
  isOpen_ = false;
}

// The arrows choose in a closed list, too, at each step on the way to another row.
void CTSAPrinterFeaturesPage::OnChosen(UINT) {
  if (!std::exchange(isOpen_, false)) return;
  ZunoWinHelp(m_hWnd, getHelpFile(), HELP_CONTEXT, IDH_FEATURES, centre.serialNumber());
}

}  // namespace kiv
