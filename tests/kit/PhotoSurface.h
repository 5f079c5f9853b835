#pragma once
#include <winddi.h>

#include <string>

namespace kiv {

/// A picture of 24 bits with the same pixels in each row, as a driver gets it. Rows have whole 32 bits.
class PhotoSurface : public SURFOBJ {
public:
  PhotoSurface(const std::string& row, LONG height) : SURFOBJ{} {
    for (LONG i = 0; i < height; ++i) rows_ += row;
    sizlBitmap = {static_cast<LONG>(row.size()) / 3, height};
    pvScan0 = rows_.data();
    lDelta = static_cast<LONG>(row.size());
    iBitmapFormat = BMF_24BPP;
  }
  PhotoSurface(const PhotoSurface&) = delete;

  RECT area() const { return {0, 0, sizlBitmap.cx, sizlBitmap.cy}; }

private:
  std::string rows_;
};

}  // namespace kiv
