#pragma once
#include <memory>
#include <string>

#include "driver/PageSetup.h"
#include "driver/device/DrawnDocument.h"

namespace kiv {

/// The driver's side of one device context: its settings, and the document that is drawn on it. The system gets its
/// address and gives it back with every call.
struct PDEV {
  /// Whose call it is; null, with the last error 87, when it is none of this driver's.
  static PDEV* from(DHPDEV device);
  static PDEV* from(const SURFOBJ* surface) { return from(surface ? surface->dhpdev : nullptr); }

  DWORD mark = kMark;
  static constexpr DWORD kMark = 0x56454450;

  PageSetup setup;
  HDEV handle = nullptr;
  HANDLE printer = nullptr;
  std::string portName, deviceName;
  std::u16string documentName;
  HWND progress = nullptr;  // the window that shows how far a document is
  HPALETTE palette = nullptr;
  bool isPageChanged = false;  // paper, source or orientation differ from those of the device before it
  /// Never null. It goes on to the next device when a program changes its settings in the middle of a document.
  std::unique_ptr<DrawnDocument> document;
};

}  // namespace kiv
