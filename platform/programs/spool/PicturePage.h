#pragma once
#include "platform/include/wingdi.h"
#include "platform/programs/spool/pictures/PictureFile.h"

namespace platform {

/// A picture in the middle of a page, as large as there is room, and never distorted.
class PicturePage {
public:
  PicturePage(HDC context, raster::Size picture);
  /// Whether there would be more room for it on a page that lies the other way.
  bool isLargerTurned() const;
  void draw(PictureFile& picture) const;

private:
  /// Inches for each of its dots, on a page of so many inches.
  double scaleOn(double width, double height) const;

  const HDC context_;
  const raster::Size picture_;
  const double across_, down_;  // dots of the printer in an inch
  const int width_, height_;    // of the page
};

}  // namespace platform
