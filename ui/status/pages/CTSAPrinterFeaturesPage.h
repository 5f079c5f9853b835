#pragma once
#include "ui/status/pages/CentrePage.h"

namespace kiv {

/// What the printer can do, in three lists. The help shows how.
class CTSAPrinterFeaturesPage : public CentrePage {
public:
  explicit CTSAPrinterFeaturesPage(CTSATabDlg& centre);

  /// 1 to 3.
  void openList(int list);

protected:
  DECLARE_MESSAGE_MAP()

private:
  void prepare() override;
  void OnOpened(UINT list);
  void OnGivenUp(UINT list);
  void OnChosen(UINT list);

  bool isOpen_ = false;  // one of the lists
};

}  // namespace kiv
