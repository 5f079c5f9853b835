#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "driver/PageSetup.h"
#include "driver/device/DrawnDocument.h"

namespace kiv {

/// The driver's side of one device context: its settings, and the document that is drawn on it. The system gets its
/// address and gives it back with every call.
struct PDEV {
  /// Throws when the settings can't be this driver's, or the printer was never set up.
  static std::unique_ptr<PDEV> make(const DEVMODEW* settings, LPCWSTR port, HANDLE printer);
  PDEV(const PDEV&) = delete;
  PDEV& operator=(const PDEV&) = delete;

  /// Whose call it is; null, with the last error 87, when it is none of this driver's.
  static PDEV* from(DHPDEV device);
  static PDEV* from(const SURFOBJ* surface) { return from(surface ? surface->dhpdev : nullptr); }

  /// What the spooler is to call the document that begins now. Empty when that is up to whoever prints it.
  std::u16string_view chooseDatatype();

  static constexpr DWORD kMark = 0x56454450;
  DWORD mark = kMark;

  PageSetup setup;
  const HANDLE printer;
  HDEV handle = nullptr;
  std::string portName;
  /// Of the window, another program's, that shows how far a document is. It may be empty.
  std::string progressTitle;
  HWND progress = nullptr;  // that window, once pages are made
  struct PaletteDeleter {
    void operator()(HPALETTE palette) const { EngDeletePalette(palette); }
  };
  std::unique_ptr<std::remove_pointer_t<HPALETTE>, PaletteDeleter> palette;

  /// It goes on to the next device when a program changes its settings in the middle of a document. The one that it
  /// leaves has none from then on, and only ends.
  std::unique_ptr<DrawnDocument> document;
  std::unique_ptr<DeviceSurface> surface;  // null until there is a document to draw

private:
  PDEV(const PageSetup& setup, HANDLE printer) : setup(setup), printer(printer) {}
};

}  // namespace kiv
