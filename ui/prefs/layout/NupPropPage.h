#pragma once
#include "ui/prefs/layout/PagesPerSheetPage.h"

namespace kiv {

/// How many pages go on one sheet, and whether each gets a border.
class NupPropPage : public PagesPerSheetPage {
  DECLARE_DYNAMIC(NupPropPage)
public:
  NupPropPage();

  /// Also repairs what no page offers.
  void SetSettings(PrinterSettings* settings) override;

protected:
  Sheet getSheet() const override;
  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnPages(UINT control);
  void OnPageBorders();
};

}  // namespace kiv
