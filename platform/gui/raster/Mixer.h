#pragma once
#include "platform/gui/raster/Draw.h"

namespace platform::raster {

/// Carries out an operation on rows of pixels. With a given brush each of the 256 codes is the same formula,
///
///     result = constant ^ (destination & D) ^ (source & S) ^ (both & S & D)
///
/// in which only the four masks differ: one of each for a plain brush, eight in a row for a pattern.
class Mixer {
public:
  Mixer(Operation operation, const Brush& brush);

  /// Changes the pixels of a row, whose first one lies at this point. Without a source the row
  /// is its own; one that touches the row must be it.
  void mix(Point at, int count, Colour* row, const Colour* source) const;

private:
  static constexpr int kPeriod = 8;
  struct Masks {
    Colour constant[kPeriod];
    Colour destination[kPeriod];
    Colour source[kPeriod];
    Colour both[kPeriod];
  };
  Masks masksAt(Point at) const;

  const Operation operation_;
  const Brush& brush_;
  Masks plain_;
};

}  // namespace platform::raster
