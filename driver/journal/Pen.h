#pragma once
#include <winddi.h>

#include <vector>

namespace kiv::journal {

/// A pen as a journal has it: in dots.
struct Pen {
  /// `transform` is that of the program's units.
  static Pen of(const LINEATTRS& line, XFORMOBJ* transform);

  DWORD style;  // PS_
  DWORD width;
  std::vector<DWORD> lengths;  // drawn and left out, in turn
};

}  // namespace kiv::journal
