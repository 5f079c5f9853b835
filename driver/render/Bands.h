#pragma once
#include <windows.h>

#include <functional>
#include <optional>

#include "driver/PageSetup.h"

namespace kiv {

/// What can be printed on of a page, as it is drawn: rows of dots from the top.
struct PageArea {
  explicit PageArea(const PageSetup& setup)
      : width(setup.devMode.geometry.width),
        height(setup.devMode.geometry.length),
        isLandscape(setup.isLandscape()),
        // Banners come out as they are drawn.
        isFromRight(isLandscape && setup.devMode.preferences.dmMirror == 1 && !setup.isBanner()),
        isMirrored(!isLandscape && setup.devMode.preferences.dmMirror == 1),
        bitCount(setup.isBlackAndWhite() ? 1 : 24) {}

  /// In bytes, for so many dots.
  int64_t rowSize(int dots) const { return bitCount == 1 ? (dots + 31) / 32 * 4 : (dots + 3) / 4 * 12; }
  /// The engine's lines: they run across a portrait page, and up a landscape one, which it gets turned.
  int lineCount() const { return isLandscape ? width : height; }
  int lineLength() const { return isLandscape ? height : width; }

  int width, height;
  bool isLandscape;
  bool isFromRight;  // the engine gets the right edge first
  bool isMirrored;   // each line is turned round
  int bitCount;
};

/// How a page is drawn, part by part, when memory is too short for all of it: in bands of some rows, or of some columns
/// when it lies on its side.
struct Bands {
  /// The largest that memory holds. `canCreate` tries a bitmap. Nothing when not even one line has room.
  static std::optional<Bands> find(const PageArea& page, int64_t memory,
                                   const std::function<bool(SIZE)>& canCreate);

  int lines;  // of one band, the last of which may have fewer
  int count;

  SIZE bitmapSize(const PageArea& page) const {
    return page.isLandscape ? SIZE{lines, page.height} : SIZE{page.width, lines};
  }
  /// Where a band begins on the page; the first is 0.
  POINT origin(const PageArea& page, int band) const;
  int linesOf(const PageArea& page, int band) const {
    return band + 1 < count ? lines : page.lineCount() - (count - 1) * lines;
  }
};

}  // namespace kiv
