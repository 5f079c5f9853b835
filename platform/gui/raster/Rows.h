#pragma once
#include <vector>

#include "platform/gui/raster/Pixels.h"

namespace platform::raster {

/// A picture's rows in 32-bit colours, whatever its format: all drawing works on these. A picture that has them in
/// memory is worked on in place.
class Rows {
public:
  explicit Rows(const Pixels& pixels) : pixels_(pixels) {}

  /// These pixels, until the next call.
  const Colour* read(Point from, int count);
  /// Likewise, to be changed and then stored.
  Colour* edit(Point from, int count) { return const_cast<Colour*>(read(from, count)); }
  void store(Point to, int count, const Colour* colours);

private:
  uint8_t nearest(Colour colour);

  const Pixels& pixels_;
  std::vector<Colour> row_;
  /// Entries found before: colour and number, at a place that follows from the colour. Pictures have few colours, and
  /// neighbours are mostly alike.
  struct Found {
    Colour colour = ~Colour{0};
    uint8_t entry = 0;
  };
  std::vector<Found> found_;
};

/// Whether parts of two pictures lie in the same memory.
bool overlap(const Pixels& one, const Rect& part, const Pixels& other, const Rect& otherPart);

}  // namespace platform::raster
