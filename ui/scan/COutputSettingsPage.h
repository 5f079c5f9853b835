#pragma once
#include "ui/scan/SubPage.h"

namespace kiv {

/// Nobody asks for what is chosen here.
class COutputSettingsPage : public SubPage {
public:
  explicit COutputSettingsPage(CScanTestDlg& main) : SubPage(main) {}

private:
  void restore() override;

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
