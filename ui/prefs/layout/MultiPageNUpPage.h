#pragma once
#include "ui/prefs/layout/PagesPerSheetPage.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/controls/COwnButton.h"

namespace kiv {

/// The task's options for several pages on a sheet. They reach the settings only by Apply.
class MultiPageNUpPage : public PagesPerSheetPage {
  DECLARE_DYNAMIC(MultiPageNUpPage)
public:
  MultiPageNUpPage() : PagesPerSheetPage(5301, IDC_TASK_2_PAGES) {}

  void SetSettings(PrinterSettings* settings) override;
  void Apply();

protected:
  Sheet getSheet() const override { return sheet_; }
  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  void drawFrame(PageBackground&) override {}
  DECLARE_MESSAGE_MAP()

private:
  void OnPages(UINT control) { change({pagesOf(control), sheet_.isPortrait, sheet_.hasBorders}); }
  void OnPageBorders() { change({sheet_.pages, sheet_.isPortrait, !sheet_.hasBorders}); }
  void OnPortrait() { turn(true); }
  void OnLandscape() { turn(false); }
  void turn(bool isPortrait);
  void change(const Sheet& sheet);
  /// As the sheet would be either way.
  void showDirections();

  Sheet sheet_{};
  bool isTurned_ = false;
  COwnButton portrait_, landscape_;
};

}  // namespace kiv
