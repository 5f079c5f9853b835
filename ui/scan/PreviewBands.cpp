/*
 * Handles a preview that arrives in bands from top to bottom. AppendBand joins each band to the
 * picture above it, and BandPainter draws a band below those already painted, by way of a reduced
 * bitmap from BandToBitmap.
 */
#include "ui/scan/PreviewBands.h"

#include <cstring>

#include "framework/base/Exception.h"
#include "ui/scan/ApplicationState.h"
#include "ui/scan/ScanResults.h"

namespace kiv {
namespace {

/// As large as memory allows. False when there is none at all.
bool BandToBitmap(const ImageView& band, CDC& canvas, CBitmap& bitmap, CSize& size) {
  constexpr double kStart = 7.5, kStep = 0.1, kLeast = 0.001;
  constexpr int64_t kLarge = 1'000'000;
  // The loop multiplies by 0.1 before its first try. A band of 1000 by 800 is below the limit and
  // starts at 0.75, or 750 by 600; one of 2000 by 1000 starts at 0.1, or 200 by 100. The product
  // is taken in 64 bits so that it cannot overflow.
  double scale = int64_t{band.width()} * band.height() < kLarge ? kStart : 1;
  do {
    scale *= kStep;
    size = {static_cast<int>(band.width() * scale), static_cast<int>(band.height() * scale)};
    if (!bitmap.CreateCompatibleBitmap(&canvas, size.cx, size.cy)) continue;
    CDC memory;
    memory.CreateCompatibleDC(&canvas);
    memory.SelectObject(&bitmap);
    memory.SetStretchBltMode(HALFTONE);
    if (::StretchDIBits(memory, 0, 0, size.cx, size.cy, 0, 0, band.width(), band.height(), band.rows(),
                        band.info(), DIB_RGB_COLORS, SRCCOPY))
      return true;
  } while (scale >= kLeast);
  return false;
}

}  // namespace

Image AppendBand(Image band, const Image& above) {
  const ImageView lower(band), upper(above);
  const bool isFirst = !above;
  // The first band has nothing above it, so the header above is read only when there is one.
  const bool fits =
      lower.isWhole() &&
      (isFirst || (upper.header().biBitCount == lower.header().biBitCount && upper.width() == lower.width()));
  if (!fits) throw Exception("AppendBand()", SCANCORE_DIB_ERROR);
  if (isFirst) return band;

  Image both = Image::make(lower.width(), lower.height() + upper.height(), lower.header().biBitCount);
  const ImageView view(both);
  const size_t lowerSize = lower.rowSize() * static_cast<size_t>(lower.height()),
               upperSize = upper.rowSize() * static_cast<size_t>(upper.height());
  // Kept because the copy below overwrites the header. The lower band provides the rest of the
  // head, but height and size must be those of the joined picture.
  const BITMAPINFOHEADER made = view.header();
  std::memcpy(&view.header(), &lower.header(), lower.headSize());
  view.header().biHeight = made.biHeight;
  view.header().biSizeImage = made.biSizeImage;
  // The lowest rows come first.
  std::memcpy(view.rows(), lower.rows(), lowerSize);
  std::memcpy(view.rows() + lowerSize, upper.rows(), upperSize);
  return both;
}

void BandPainter::paint(const Image& band) {
  CDC* canvas = application().canvas.context();
  const ImageView view(band);
  CBitmap bitmap;
  CSize size;
  if (!canvas || !view.isWhole() || !BandToBitmap(view, *canvas, bitmap, size)) return;
  CDC memory;
  memory.CreateCompatibleDC(canvas);
  // Possible only because BandToBitmap's own device context is gone by now; a bitmap can be
  // selected into one at a time.
  memory.SelectObject(&bitmap);
  canvas->SetStretchBltMode(HALFTONE);
  const int height = application().canvas.scaled(size.cy);
  canvas->StretchBlt(0, top_, application().canvas.getWidth(), height, &memory, 0, 0, size.cx, size.cy,
                     SRCCOPY);
  // Moves on only after a band was ready to draw; one that returns early leaves no gap.
  top_ += height;
}

}  // namespace kiv
