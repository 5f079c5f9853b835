#pragma once
#include <string>

#include "ui/scan/ScanCore.h"
#include "ui/scan/image/Image.h"

namespace kiv {

/// Which part of the glass becomes a picture, and how.
struct Sampling {
  ScanInfo::Area area;
  int xDpi, yDpi;
  ScanInfo::ColourMode mode;

  int columns() const;
  int rows() const;
  /// White. Its header has the resolution.
  Image makeImage(int rows) const;
};

/// What lies on the glass, piece by piece from the top. A binary PNM picture with 8 bits fills all of it:
///
///   P6 850 1100 255\n   red, green and blue of each pixel, row by row         (P5: one grey)
///
/// Bytes without such a head are grey rows of 64 pixels.
class Glass {
public:
  static constexpr double kWidth = 8.5, kHeight = 11;  // in inches

  void add(const std::string& bytes);
  /// Nothing comes any more. Throws an Exception with SCANCORE_DIB_ERROR when that is not what the head promised.
  void finish();
  /// In per cent, as far as that is known.
  int progress() const;
  bool reaches(double inches) const;

  /// Into a row of such an image.
  void sample(const Sampling& sampling, int row, BYTE* pixels) const;

private:
  void readHead();

  std::string bytes_;
  int width_ = 0, height_ = 0, channels_ = 1;  // once the head is known
  size_t begin_ = 0;
};

/// As scanners and cameras weigh them.
constexpr int greyOf(int red, int green, int blue) {
  return (299 * red + 587 * green + 114 * blue + 500) / 1000;
}
constexpr int kWhiteFrom = 128;  // of the greys that become black or white

}  // namespace kiv
