#pragma once
#include <afxwin.h>

#include "ui/scan/image/Image.h"

namespace kiv {

/// Puts a band below what came before it, if anything did. Throws an Exception with the result to show when there is
/// less of a picture than its header says.
Image AppendBand(Image band, const Image& above);

/// Draws the bands of a preview on the canvas, one below the other.
class BandPainter {
public:
  void paint(const Image& band);

private:
  int top_ = 0;
};

}  // namespace kiv
