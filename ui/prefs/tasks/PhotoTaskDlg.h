#pragma once
#include "ui/prefs/tasks/TaskDialog.h"
#include "ui/prefs/window/NumberList.h"

namespace kiv {

/// Prints a photo: on photo paper of its size, with a border or without. The settings are those of a photo from the
/// start, and conflicts are asked about at each click; Cancel puts all of them back.
class PhotoTaskDlg : public TaskDialog {
  DECLARE_DYNAMIC(PhotoTaskDlg)
public:
  explicit PhotoTaskDlg(PrinterSettings& settings) : TaskDialog(5212, IDH_PHOTO_PAPER, settings) {}

protected:
  BOOL OnInitDialog() override;
  void OnChoice() override;
  void apply() override;
  void OnCancel() override;
  void drawOn(CDC& dc) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnBorderless();
  void OnSize();

  void takePhotoPaper();
  /// With the current one chosen, or the first where that is not offered.
  void showSizes();
  void rememberForReturn();

  SettingsValues before_;
  LONG quality_ = 0, size_ = 0;
  NumberList sizes_;
};

}  // namespace kiv
