#pragma once
#include "ui/prefs/paper/PaperPage.h"

namespace kiv {

/// Plain paper, envelopes, banners and borderless paper, each in its sizes; and the trays of a printer that has two.
/// The second one takes Letter and A4 alone: while it is in use, nothing else can be chosen.
class PaperPropPage : public PaperPage {
  DECLARE_DYNAMIC(PaperPropPage)
public:
  PaperPropPage();

  void UpdateFromSettings() override;

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

  const Kind* getKind() const override;
  void showSizes() override;
  void showSettings() override;
  UINT getHeading() const override;

private:
  /// What another program has put together, and no printer can do.
  void putRight();
  bool canChoose(const Kind& kind) const;

  void OnKind(UINT control);
  void OnBorderless();
  void OnTray(UINT control);
  void OnBothTrays();

  bool hasTwoTrays_ = false;
  transbkstatic sourceHeading_;
};

}  // namespace kiv
