#pragma once
#include "ui/prefs/layout/OptionPage.h"

namespace kiv {

/// How many pages go on one sheet, and whether each gets a border.
class NupPropPage : public OptionPage {
  DECLARE_DYNAMIC(NupPropPage)
public:
  NupPropPage();

  /// Also repairs what no page offers.
  void SetSettings(PrinterSettings* settings) override;

protected:
  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  void runMnemonic() override { OnPageBorders(); }
  DECLARE_MESSAGE_MAP()

private:
  void OnPages(UINT control);
  void OnPageBorders();
  /// A click on a picture is one on the choice beside it.
  void OnLButtonDown(UINT flags, CPoint point);
};

}  // namespace kiv
