/*
 * Loads a picture of the person's choice through the scan core. It goes into a local image first
 * and is moved only on success, so the current image survives a failure.
 */
#include "ui/scan/OpenDialog.h"

#include "ui/scan/ApplicationState.h"
#include "ui/scan/RunScanCore.h"

namespace kiv {

CString loadImage(CWnd* parent) {
  OpenDialog dialog(parent);
  if (dialog.DoModal() != IDOK) return "";
  ApplicationState& state = application();
  Image loaded;
  const bool isLoaded = runScanCore(
      ResultsOf::kScanning, [&] { return state.scanCore->load(dialog.GetPathName(), loaded.address()); });
  if (!isLoaded) return "";
  state.currentImage = std::move(loaded);
  state.showCurrentImage();
  return dialog.GetPathName();
}

}  // namespace kiv
