#pragma once
// Tultest, the scan test application: it shows what lies on the glass, cuts it, and sends it on its way, all through
// the scan core that lies beside it.
//
//   CScanTestApp        finds the scan core, and runs the main window
//     CScanTestDlg      the main window: the canvas, the pages, and what the command line asks for
//       StaticEdit      the canvas, and the rectangle that people drag on it
//       CScanSettingsPage, CImageProcessingPage, CDataDirectorPage, CPrinterSettingsPage, COutputSettingsPage
//   ApplicationState    what all of them share
//   CProgressDlg        how far the scan core is
//   ScanCore            its interface; image/ knows its pictures and where on them something lies
//
// There is one thread: the scan core works on it, and comes back when it is done. Only for the scanner's state, which
// can take long, another one waits.

#include "ui/scan/Canvas.h"
#include "ui/scan/ScanCore.h"
#include "ui/scan/image/Image.h"

namespace kiv {

struct ApplicationState {
  HMODULE module = nullptr;  // the scan core's
  ScanCore* scanCore = nullptr;
  ImgInfo* imageSettings = nullptr;
  ScanInfo* scanSettings = nullptr;
  SCSendInfo* sendSettings = nullptr;

  /// The one that shows and is sent.
  Image currentImage;
  Canvas canvas;

  /// Clears the canvas, and draws the current image if there is one.
  void showCurrentImage(Resolution* drawn = nullptr);
};

ApplicationState& application();

}  // namespace kiv
