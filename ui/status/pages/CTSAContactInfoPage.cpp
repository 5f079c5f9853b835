#include "ui/status/pages/CTSAContactInfoPage.h"

#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/pages.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CTSAContactInfoPage, CentrePage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_SUPPORT, IDC_TECHNICIANS, &CTSAContactInfoPage::OnLink)
END_MESSAGE_MAP()

CTSAContactInfoPage::CTSAContactInfoPage(CTSATabDlg& centre) : CentrePage(IDD_CONTACT, centre) {}

void CTSAContactInfoPage::prepare() {
  constexpr int kBesidePicture = 24;
  prepareHeading(IDC_CONTACT_HEADING);
  setLink(IDC_SUPPORT, IDS_SUPPORT, IDB_WEB_LINK, kBesidePicture);
  setLink(IDC_TECHNICIANS, IDS_TECHNICIANS, IDB_WEB_LINK, kBesidePicture);
}

void CTSAContactInfoPage::OnLink(UINT id) {
  const char* option = id == IDC_SUPPORT ? "IDO_SUPPORT_SUBURL" : "IDO_CONTACTTECH_SUBURL";
  link(static_cast<int>(id)).FollowLink(getOption(option), centre.serialNumber(), TRUE);
}

}  // namespace kiv
