#pragma once
#include <winddi.h>

#include <span>
#include <vector>

#include "driver/render/Bands.h"

namespace kiv {

/// Takes the engine's lines out of a band that is drawn: rows of a portrait page, columns of a landscape one from the
/// bottom up. Each has three bytes a dot, red first, and is as long as the page.
class BandLines {
public:
  explicit BandLines(const PageArea& page) : page_(page), line_(size_t{3} * page.lineLength()) {}

  /// In the engine's order. Empty for a white one; else good until the next call.
  std::span<const unsigned char> read(const SURFOBJ& band, int index, int count);

private:
  std::span<const unsigned char> readRow(const unsigned char* row);
  void gather(const SURFOBJ& band, POINT first, POINT step);

  const PageArea page_;
  std::vector<unsigned char> line_;
};

}  // namespace kiv
