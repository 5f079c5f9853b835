#pragma once
#include "ui/status/pages/CentrePage.h"

namespace kiv {

/// New ink, and the care of cartridges or, in printers with tanks, of the print heads.
class CTSAInkPage : public CentrePage {
public:
  explicit CTSAInkPage(CTSATabDlg& centre);

protected:
  DECLARE_MESSAGE_MAP()

private:
  void prepare() override;
  void OnButton(UINT button);
  void OnOrderInk() { ink.LaunchReorderInkApp(); }
};

}  // namespace kiv
