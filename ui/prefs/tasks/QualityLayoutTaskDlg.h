#pragma once
#include "ui/prefs/layout/PageLayout.h"
#include "ui/prefs/tasks/TaskDialog.h"

namespace kiv {

/// Saves paper and ink: a lower quality, several pages on a sheet, both sides.
class QualityLayoutTaskDlg : public TaskDialog {
  DECLARE_DYNAMIC(QualityLayoutTaskDlg)
public:
  explicit QualityLayoutTaskDlg(PrinterSettings& settings) : TaskDialog(5211, IDH_QUALITY_TASK, settings) {}

protected:
  BOOL OnInitDialog() override;
  void apply() override;
  void drawOn(CDC& dc) override;
  DECLARE_MESSAGE_MAP()

private:
  void prepareQuality();
  void preparePages();
  void prepareDuplex();

  void OnPages();
  void OnPageBorders();
  void OnDuplex();
  void enablePages(bool areEnabled);
  bool isUpright() const { return getPagesOrientation(settings_) == DMORIENT_PORTRAIT; }

  LONG quality_ = 0, pages_ = 0, duplex_ = 0;
};

}  // namespace kiv
