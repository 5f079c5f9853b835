#pragma once
// What is done with a picture once it is scanned.

#include <string>
#include <vector>

#include "outside/scw/Progress.h"
#include "ui/scan/image/Image.h"

namespace kiv {

// Files are BMP without compression. Both throw an Exception with SCANCORE_DIB_ERROR.

/// Without a resolution it is one of 75 dpi.
Image loadPicture(const std::string& path);
/// A picture of that name gives way only to a whole one.
void savePicture(HGLOBAL image, const std::string& path);

struct Processing {
  int colourMode = ImgInfo::kColour;  // changes nothing
  bool isInverted = false;
};
Image process(HGLOBAL image, const Processing& processing, Progress& progress);

// Where something lies, in pixels from the upper left corner; right and bottom lie outside. An Exception with
// SCANCORE_DIB_ERROR says that it is no picture.

/// Around all pixels of which a colour is so much darker than white. Empty when there is none.
RECT findCrop(HGLOBAL image, int tolerance);
/// The parts that white rows and columns separate, from top to bottom. White is every colour from there on.
std::vector<RECT> findParts(HGLOBAL image, int white);

}  // namespace kiv
