#include "ui/status/pages/CTSAPrinterFeaturesPage.h"

#include <utility>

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
      const CString question = getText(next);
      if (question.IsEmpty()) break;
      const LRESULT row =
          SendDlgItemMessage(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(question.GetString()));
      SendDlgItemMessage(list, CB_SETITEMDATA, static_cast<WPARAM>(row), next);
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

// The arrows choose in a closed list, too, at each step on the way to another row. The help file has the answers under
// the numbers of the questions' texts.
void CTSAPrinterFeaturesPage::OnChosen(UINT list) {
  if (!std::exchange(isOpen_, false)) return;
  const int control = static_cast<int>(list);
  const auto row = static_cast<WPARAM>(SendDlgItemMessage(control, CB_GETCURSEL));
  const auto topic = static_cast<DWORD_PTR>(SendDlgItemMessage(control, CB_GETITEMDATA, row));
  ZunoWinHelp(m_hWnd, getHelpFile(), HELP_CONTEXT, topic, centre.serialNumber());
}

}  // namespace kiv
