/*
 * Makes a pen in dots from the system's line attributes: a geometric line has its shape taken over
 * and its lengths transformed, another keeps its lengths as they are.
 */
#include "driver/journal/Pen.h"

#include "driver/journal/transform.h"

namespace kiv::journal {
namespace {

DWORD shapeOf(const LINEATTRS& line) {
  // Round joins and ends are 0 in PS_, so they need no case.
  const DWORD join = line.iJoin == JOIN_BEVEL ? PS_JOIN_BEVEL : line.iJoin == JOIN_MITER ? PS_JOIN_MITER : 0;
  const DWORD end = line.iEndCap == ENDCAP_SQUARE ? PS_ENDCAP_SQUARE
                    : line.iEndCap == ENDCAP_BUTT ? PS_ENDCAP_FLAT
                                                  : 0;
  return PS_GEOMETRIC | join | end;
}

}  // namespace

Pen Pen::of(const LINEATTRS& line, XFORMOBJ* transform) {
  const bool isGeometric = line.fl & LA_GEOMETRIC;
  // FLOAT_LONG is a union: `e` holds for geometric lines, `l` for the others. Measured along x:
  // 1.5 units at 3 dots each are 4.5, rounded to 5.
  auto inDots = [=](FLOAT_LONG length) {
    return static_cast<DWORD>(isGeometric ? lengthOf(journal::transform(transform, length.e, 0)) : length.l);
  };
  Pen pen{isGeometric ? shapeOf(line) : 0, inDots(line.elWidth), {}};
  if (line.pstyle)
    pen.style |= PS_USERSTYLE;
  else if (line.fl & LA_ALTERNATE)
    pen.style |= PS_ALTERNATE;
  for (ULONG i = 0; line.pstyle && i < line.cstyle; ++i) pen.lengths.push_back(inDots(line.pstyle[i]));
  return pen;
}

}  // namespace kiv::journal
