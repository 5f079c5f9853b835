/*
 * Prints a picture as a single page and reports a failed step as an exception. printPicture()
 * checks the picture, opens the default printer and then calls begin(), draw() and end() in this
 * order. Page owns the device context, and isOpen_ tells its destructor whether an unfinished
 * document has to be aborted.
 */
#include "outside/scw/printPicture.h"

#include <winspool.h>

#include <algorithm>

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

void check(bool isDone, const char* what) {
  if (!isDone) throw Exception(what, SCANCORE_ERROR_SENDINGTOPRINTER);
}

std::u16string getDefaultPrinter() {
  DWORD size = 0;
  // This call only asks for the size, which counts the closing null; that is cut off again below.
  GetDefaultPrinterW(nullptr, &size);
  std::u16string name(size, 0);
  check(GetDefaultPrinterW(name.data(), &size), "There is no default printer");
  return name.substr(0, name.find(u'\0'));
}

/// A document of one page. It is lost unless it is ended.
class Page {
public:
  explicit Page(const std::u16string& printer)
      : context_(CreateDCW(nullptr, printer.c_str(), nullptr, nullptr)) {
    check(context_, "The printer cannot be drawn on");
  }
  ~Page() {
    if (isOpen_) AbortDoc(context_);
    DeleteDC(context_);
  }
  Page(const Page&) = delete;

  void begin(const std::u16string& title) {
    DOCINFOW document{};
    document.cbSize = sizeof document;
    document.lpszDocName = title.c_str();
    check(StartDocW(context_, &document) > 0, "The document does not begin");
    // Set before the page begins, so that a failure there already aborts the document.
    isOpen_ = true;
    check(StartPage(context_) > 0, "The page does not begin");
  }
  void draw(const ImageView& picture) const {
    const int pageWidth = GetDeviceCaps(context_, HORZRES), pageHeight = GetDeviceCaps(context_, VERTRES);
    // Up to a common factor: the picture's dots may be higher than wide, and the printer's, too.
    const BITMAPINFOHEADER& header = picture.header();
    // With equal resolutions both ways, 850 by 1100 dots on a page of 4800 by 6600 are limited by
    // the width: they become 4800 by 6212, with 194 rows free above. A resolution of 0 counts as
    // 1, which avoids a division by zero.
    const double across = 1.0 * picture.width() * GetDeviceCaps(context_, LOGPIXELSX) /
                          std::max<LONG>(header.biXPelsPerMeter, 1),
                 down = 1.0 * picture.height() * GetDeviceCaps(context_, LOGPIXELSY) /
                        std::max<LONG>(header.biYPelsPerMeter, 1);
    const double scale = std::min(pageWidth / across, pageHeight / down);
    const int width = std::clamp(static_cast<int>(across * scale + 0.5), 1, pageWidth),
              height = std::clamp(static_cast<int>(down * scale + 0.5), 1, pageHeight);
    SetStretchBltMode(context_, HALFTONE);
    check(StretchDIBits(context_, (pageWidth - width) / 2, (pageHeight - height) / 2, width, height, 0, 0,
                        picture.width(), picture.height(), picture.rows(), picture.info(), DIB_RGB_COLORS,
                        SRCCOPY),
          "The picture cannot be drawn");
  }
  void end() {
    check(EndPage(context_) > 0, "The page does not end");
    // Once the page has ended, a failing EndDoc() is no longer followed by AbortDoc().
    isOpen_ = false;
    check(EndDoc(context_) > 0, "The document does not end");
  }

private:
  const HDC context_;
  bool isOpen_ = false;
};

}  // namespace

void printPicture(HGLOBAL image, const std::string& title) {
  const ImageView picture(image);
  check(picture.isWhole(), "This is no picture");
  Page page(getDefaultPrinter());
  page.begin(toWideString(title));
  page.draw(picture);
  page.end();
}

}  // namespace kiv
