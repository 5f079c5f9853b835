#pragma once
#include <afxcmn.h>

#include "ui/install/PaintedDialog.h"

namespace kiv {

/// Four steps, of which one is under way. Nothing in it can be pressed: only its program closes it.
class ProgressDlg : public PaintedDialog {
public:
  /// Opens the window of that type; null when it cannot be made. It lives until its window is destroyed, and then
  /// clears the place where its owner keeps it.
  static ProgressDlg* open(int type, ProgressDlg*& owner);

  /// Behind the last step all are done.
  void advance();
  /// Shows it in front.
  HWND bringUp();
  /// For the log.
  virtual const char* name() const = 0;

protected:
  ProgressDlg(UINT id, UINT steps, ProgressDlg*& owner)
      : PaintedDialog(id), id_(id), firstText_(steps), owner_(owner) {}
  void prepare() override;

private:
  static constexpr int kSteps = 4;

  void showStep(int step);
  void OnOK() override {}
  void OnCancel() override {}
  void PostNcDestroy() override;

  const UINT id_, firstText_;
  ProgressDlg*& owner_;
  int current_ = 0;
};

/// Plays a clip, too.
class CInstallProgressDlg : public ProgressDlg {
public:
  explicit CInstallProgressDlg(ProgressDlg*& owner)
      : ProgressDlg(IDD_INSTALL_PROGRESS, IDS_INSTALL_STEPS, owner) {}
  const char* name() const override { return "Install"; }

private:
  void prepare() override;

  CAnimateCtrl clip_;
};

class CUninstallProgressDlg : public ProgressDlg {
public:
  explicit CUninstallProgressDlg(ProgressDlg*& owner)
      : ProgressDlg(IDD_UNINSTALL_PROGRESS, IDS_UNINSTALL_STEPS, owner) {}
  const char* name() const override { return "unInstall"; }

private:
  void prepare() override;
};

}  // namespace kiv
