#pragma once
#include <winddi.h>

#include <cmath>

namespace kiv::journal {

/// In dots, with the page's y axis.
inline POINT transform(XFORMOBJ* transform, float x, float y) {
  XFORML matrix;
  XFORMOBJ_iGetXform(transform, &matrix);
  return {static_cast<LONG>(std::lround(x * matrix.eM11 + y * matrix.eM21)),
          static_cast<LONG>(std::lround(x * matrix.eM12 + y * matrix.eM22))};
}

/// Rounded up.
inline LONG lengthOf(POINT vector) {
  return static_cast<LONG>(std::ceil(std::hypot(vector.x, vector.y)));
}

}  // namespace kiv::journal
