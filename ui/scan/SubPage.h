#pragma once
#include "ui/scan/ScanPage.h"

namespace kiv {

class CScanTestDlg;

/// A page behind a button of the data director, to which its own two buttons lead back. Cancel brings its first values
/// back before.
class SubPage : public ScanPage {
protected:
  explicit SubPage(CScanTestDlg& main) : main_(main) {}

  BOOL OnInitDialog() override;
  /// Escape cancels the page, and not the program with what it has scanned; Enter is its OK, but on another button. An
  /// open list comes first.
  BOOL PreTranslateMessage(MSG* message) override;
  virtual void restore() = 0;
  void OnReturn();
  void OnRestore();

private:
  CScanTestDlg& main_;
};

}  // namespace kiv
