#include "ui/status/pages/CTSAInkPage.h"

#include "ui/status/centre/Topics.h"
#include "ui/status/resources/pages.h"
#include "ui/util/services/StatusTopic.h"

namespace kiv {

BEGIN_MESSAGE_MAP(CTSAInkPage, CentrePage)
  ON_BN_CLICKED(IDC_ORDER_INK, &CTSAInkPage::OnOrderInk)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_SUPPLIES, IDC_VERIFY, &CTSAInkPage::OnButton)
END_MESSAGE_MAP()

CTSAInkPage::CTSAInkPage(CTSATabDlg& centre)
    : CentrePage(centre.hasTanks() ? UINT{IDD_TANK_PAGE} : IDD_CARTRIDGE_PAGE, centre) {}

void CTSAInkPage::prepare() {
  prepareHeading(IDC_INK_HEADING);
  if (isOption("IDO_ORDER_INKCART_BUTTONS_OPTION")) return;
  for (int control : {IDC_ORDER_INK, IDC_ORDER_INK_TEXT}) GetDlgItem(control)->ShowWindow(SW_HIDE);
}

void CTSAInkPage::OnButton(UINT button) {
  constexpr int kTopics[] = {StatusTopic::kSupplies, 206, StatusTopic::kAlignment,
                             StatusTopic::kCleaning, 0,   216};  // in the order of the buttons
  showTopic(centre, kTopics[button - IDC_SUPPLIES]);
}

}  // namespace kiv
