#pragma once
#include "ui/status/pages/CentrePage.h"

namespace kiv {

/// What people can do when the printer does not do what it should.
class CTSATroubleshootingPage : public CentrePage {
public:
  explicit CTSATroubleshootingPage(CTSATabDlg& centre);

protected:
  DECLARE_MESSAGE_MAP()

private:
  void prepare() override;
  void showStatus() override;
  void OnCancelJob();
  void OnResumeJob();
};

}  // namespace kiv
