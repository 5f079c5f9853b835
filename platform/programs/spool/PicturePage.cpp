#include "platform/programs/spool/PicturePage.h"

#include <algorithm>
#include <stdexcept>

namespace platform {

PicturePage::PicturePage(HDC context, raster::Size picture)
    : context_(context),
      picture_(picture),
      across_(GetDeviceCaps(context, LOGPIXELSX)),
      down_(GetDeviceCaps(context, LOGPIXELSY)),
      width_(GetDeviceCaps(context, HORZRES)),
      height_(GetDeviceCaps(context, VERTRES)) {}

double PicturePage::scaleOn(double width, double height) const {
  return std::min(width / picture_.width, height / picture_.height);
}

bool PicturePage::isLargerTurned() const {
  const double width = width_ / across_, height = height_ / down_;
  return scaleOn(height, width) > scaleOn(width, height);
}

void PicturePage::draw(PictureFile& picture) const {
  const double scale = scaleOn(width_ / across_, height_ / down_);
  const auto dotsOf = [&](int length, double resolution, int most) {
    return std::clamp(static_cast<int>(length * scale * resolution + 0.5), 1, most);
  };
  const int width = dotsOf(picture_.width, across_, width_), height = dotsOf(picture_.height, down_, height_);
  const int left = (width_ - width) / 2, top = (height_ - height) / 2;
  const auto placeOf = [&](int row) {
    return top + static_cast<int>(int64_t{row} * height / picture_.height);
  };

  SetStretchBltMode(context_, HALFTONE);
  for (int row = 0; row < picture_.height;) {
    const raster::Pixels rows = picture.readRows();
    const int next = row + rows.size.height;
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = rows.size.width;
    info.bmiHeader.biHeight = -rows.size.height;
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = static_cast<WORD>(bitsOf(rows.format));
    if (!StretchDIBits(context_, left, placeOf(row), width, placeOf(next) - placeOf(row), 0, 0,
                       rows.size.width, rows.size.height, rows.top, &info, DIB_RGB_COLORS, SRCCOPY))
      throw std::runtime_error("the picture cannot be drawn");
    row = next;
  }
}

}  // namespace platform
