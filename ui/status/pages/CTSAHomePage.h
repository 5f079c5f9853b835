#pragma once
#include "ui/status/pages/CentrePage.h"

namespace kiv {

/// How the printer is, which cartridges it has, and which paper.
class CTSAHomePage : public CentrePage {
public:
  explicit CTSAHomePage(CTSATabDlg& centre);

protected:
  void prepare() override;
  void showStatus() override;

private:
  void showCartridge(int place, DWORD id);
  void showPaper();

  const DWORD style_;                   // that the window was made for
  std::optional<DWORD> cartridges_[2];  // what stands there
};

}  // namespace kiv
