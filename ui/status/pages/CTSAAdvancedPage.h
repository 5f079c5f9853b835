#pragma once
#include "ui/status/pages/CentrePage.h"

namespace kiv {

/// The less frequent settings and tools. What this product, this computer or this port does not have takes no room.
class CTSAAdvancedPage : public CentrePage {
public:
  explicit CTSAAdvancedPage(CTSATabDlg& centre);

protected:
  DECLARE_MESSAGE_MAP()

private:
  void prepare() override;
  BOOL OnSetActive() override;

  void hideWhatIsMissing();
  void closeGaps();
  void prepareTools();
  /// Close and Help, or OK, Cancel and Help as soon as there is something to keep. Products that order ink here have a
  /// button for that, and keep nothing.
  void showCommonButtons();
  void UpdateParticipationText();

  void OnSoftware();
  void OnDos();
  void OnOneWay();
  void OnWebUpdate();
  void OnNetwork();
  void OnJobWindow();
  void OnVersions();
  void OnPatronLinkButton();
  void OnApplication();
  void OnCommonButton(UINT button);

  CString application_;  // of the printer's seller: its command line
};

}  // namespace kiv
