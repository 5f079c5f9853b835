#pragma once
#include "ui/status/wizard/pages/InstallPage.h"

namespace kiv {

/// The second page. There is one for each way in which printers align their cartridges; some of them need nobody for
/// it.
class AlignmentStep : public InstallPage {
protected:
  explicit AlignmentStep(UINT templateId) : InstallPage(templateId, kAlignment) {}

  BOOL OnInitDialog() override;
  void OnContinue() override;
  void OnExit() override;

  /// Tells the printer what people have seen. False when the page has to stay.
  virtual bool send() { return true; }

private:
  /// Who leaves now would miss the programs that come next.
  bool mustStay() const;
};

class CInstallBackendPage2 : public AlignmentStep {
public:
  CInstallBackendPage2();
};

class CInstallBackendCartPage2 : public AlignmentStep {
public:
  CInstallBackendCartPage2();
};

class CInstallBackendAutoAlignPage2 : public AlignmentStep {
public:
  CInstallBackendAutoAlignPage2();
};

}  // namespace kiv
