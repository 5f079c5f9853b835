/*
 * Opens, advances and ends the progress windows. open() hands out a window that owns itself; from
 * then on current_ decides how showStep() draws each step, until PostNcDestroy() clears the
 * owner's pointer and deletes the object.
 */
#include "ui/install/ProgressDlg.h"

namespace kiv {

ProgressDlg* ProgressDlg::open(int type, ProgressDlg*& owner) {
  std::unique_ptr<ProgressDlg> window;
  if (type == dialog::kInstallProgress)
    window = std::make_unique<CInstallProgressDlg>(owner);
  else
    window = std::make_unique<CUninstallProgressDlg>(owner);
  return window->Create(window->id_, nullptr) ? window.release() : nullptr;
}

void ProgressDlg::PostNcDestroy() {
  if (owner_ != this) return;  // it was never opened, and belongs to open()
  // Before the deletion, for owner_ is a member and cannot be used after it.
  owner_ = nullptr;
  delete this;
}

void ProgressDlg::prepare() {
  PaintedDialog::prepare();
  for (int step = 0; step < kSteps; ++step) showStep(step);
}

void ProgressDlg::showStep(int step) {
  // Markers and labels take turns: step 2 has its marker at IDC_STEPS + 4 and its label at
  // IDC_STEPS + 5.
  const int marker = IDC_STEPS + 2 * step;
  setPicture(marker, step < current_    ? IDB_STEP_DONE
                     : step == current_ ? IDB_STEP_CURRENT
                                        : IDB_STEP_PENDING);
  setLabel(marker + 1, firstText_ + static_cast<UINT>(step), step == current_);
}

void ProgressDlg::advance() {
  // At 4 no step is current and all show as done; further calls change nothing.
  if (current_ == kSteps) return;
  ++current_;
  for (int step = 0; step < kSteps; ++step) showStep(step);
  Invalidate();
}

HWND ProgressDlg::bringUp() {
  ShowWindow(SW_SHOWNORMAL);
  UpdateWindow();
  SetActiveWindow();
  return *this;
}

void CInstallProgressDlg::prepare() {
  ProgressDlg::prepare();
  SetWindowText(getText(IDS_SETUP));
  setPicture(IDC_PROGRESS_HEADER, IDB_PROGRESS_HEADER);
  clip_.SubclassDlgItem(IDC_CLIP, this);
  constexpr UINT kToItsEnd = static_cast<UINT>(-1), kForEver = kToItsEnd;
  clip_.Open(IDA_COPYING);
  clip_.Play(0, kToItsEnd, kForEver);
  clip_.ShowWindow(SW_SHOW);
}

void CUninstallProgressDlg::prepare() {
  ProgressDlg::prepare();
  SetWindowText(getText(IDS_REMOVAL));
  setLabel(IDC_SUBTITLE, IDS_UNINSTALLING, true);
}

}  // namespace kiv
