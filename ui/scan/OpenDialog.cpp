#include "ui/scan/OpenDialog.h"

#include "ui/scan/ApplicationState.h"
#include "ui/scan/CProgressDlg.h"
#include "ui/scan/ShowScanCoreResult.h"

namespace kiv {

CString loadImage(CWnd* parent) {
  OpenDialog dialog(parent);
  if (dialog.DoModal() != IDOK) return "";
  ApplicationState& state = application();
  Image loaded;
  const int result = state.scanCore->load(dialog.GetPathName(), loaded.address());
  CProgressDlg::CloseAll();
  if (result) {
    ShowScanCoreResult(result, ResultsOf::kScanning);
    return "";
  }
  state.currentImage = std::move(loaded);
  state.showCurrentImage();
  return dialog.GetPathName();
}

}  // namespace kiv
