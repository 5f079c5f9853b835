/*
 * Widens lines and curves with FreeType's stroker and returns the outlines as path steps.
 * outlineOf splits the steps into figures and feeds them one after another to a single stroker: a
 * figure without length as a dot, a very long one in overlapping parts. For each piece the pen is
 * chosen, the piece added and its outline taken, in that order, since taking it also empties the
 * stroker for the next. Points become FreeType's 64ths on the way in and 16ths again on the way
 * out.
 */
#include "platform/gui/raster/loaded/Stroker.h"

#include <algorithm>
#include <memory>

#include "platform/gui/raster/loaded/FreeType.h"

#include FT_STROKER_H

namespace platform::raster {

using Steps = std::span<const Path::Step>;

static FT_Vector vector(Point point) {
  return {FT_Pos{point.x} * kFiner, FT_Pos{point.y} * kFiner};
}

/// One figure: the steps after its first point, without the one that closes it.
static void add(FT_Stroker stroker, Point begin, Steps steps, bool isClosed) {
  FT_Vector start = vector(begin);
  // The last argument says whether the line is open: an open one gets ends, a closed one a corner
  // where it meets its beginning.
  check(FT_Stroker_BeginSubPath(stroker, &start, !isClosed), "a line begins wrongly");
  for (size_t i = 0; i < steps.size(); i++) {
    FT_Vector point = vector(steps[i].point);
    if (steps[i].kind == Path::Kind::kLine) {
      check(FT_Stroker_LineTo(stroker, &point), "a line cannot be widened");
    } else {
      // A curve is three steps in a row, two middle points and the end, so a curve step must have
      // two more behind it.
      FT_Vector second = vector(steps[i + 1].point), end = vector(steps[i + 2].point);
      check(FT_Stroker_CubicTo(stroker, &point, &second, &end), "a curve cannot be widened");
      i += 2;
    }
  }
  check(FT_Stroker_EndSubPath(stroker), "a line ends wrongly");
}

/// What has no length has no direction either, in which FreeType could put ends: it gets one, too short to be seen.
static void addDot(FT_Stroker stroker, Point middle) {
  // One 64th of a pixel to the right.
  FT_Vector start = vector(middle), end = {start.x + 1, start.y};
  check(FT_Stroker_BeginSubPath(stroker, &start, true), "a dot begins wrongly");
  check(FT_Stroker_LineTo(stroker, &end), "a dot cannot be widened");
  check(FT_Stroker_EndSubPath(stroker), "a dot ends wrongly");
}

/// A figure in parts of which each fits into an outline of FreeType's: that holds 32767 points. The last line of one is
/// the first of the next, so that the corner between them is drawn, too.
struct Part {
  Point begin;
  Typeface::Steps steps;
};

static std::vector<Part> partsOf(Point begin, Steps figure, bool isClosed) {
  constexpr size_t kMostSteps = 1000;
  if (figure.size() <= kMostSteps) return {{begin, {figure.begin(), figure.end()}}};
  // Parts grow by whole lines or whole curves, so no cut falls inside a curve.
  const auto lengthAt = [](Steps steps, size_t i) { return steps[i].kind == Path::Kind::kLine ? 1 : 3; };
  Typeface::Steps all(figure.begin(), figure.end());
  // The parts of a closed figure are drawn as open lines. The closing line and a repeat of the
  // first segment are therefore added, which gives the corners at both ends of the closing line.
  if (isClosed) {
    all.push_back({Path::Kind::kLine, begin});
    all.insert(all.end(), figure.begin(), figure.begin() + lengthAt(figure, 0));
  }
  std::vector<Part> parts;
  // `last` is the beginning of the part's last segment and `end` the step after it. Of 1500 lines
  // the first part takes steps 0 to 999; the second starts again with step 999, from the point of
  // step 998, and runs to 1499. A part that ends with a curve may have up to 1002 steps.
  for (size_t first = 0, last = 0; last < all.size();) {
    size_t end = first;
    while (end < all.size() && end - first < kMostSteps) end += lengthAt(all, last = end);
    parts.push_back(
        {first == 0 ? begin : all[first - 1].point,
         {all.begin() + static_cast<ptrdiff_t>(first), all.begin() + static_cast<ptrdiff_t>(end)}});
    if (end == all.size()) break;
    first = last;
  }
  return parts;
}

static Typeface::Steps takeOutline(FT_Stroker stroker) {
  FT_UInt points, contours;
  check(FT_Stroker_GetCounts(stroker, &points, &contours), "a line has no outline");
  FT_Outline outline;
  // FreeType gives memory for exactly the counted points, and refuses more than an outline can
  // hold.
  check(FT_Outline_New(freeType(), points, static_cast<FT_Int>(contours), &outline), "a line is too long");
  const auto done = [](FT_Outline* made) { FT_Outline_Done(freeType(), made); };
  const std::unique_ptr<FT_Outline, decltype(done)> owner(&outline, done);
  // Export appends behind what the outline already counts, so the counts that came with the memory
  // go back to zero.
  outline.n_points = outline.n_contours = 0;
  FT_Stroker_Export(stroker, &outline);
  FT_Stroker_Rewind(stroker);
  return stepsOf(outline, [](const FT_Vector& point) {
    // Rounded to the nearest 16th, halves upwards: 5 becomes 1, 6 becomes 2 and -6 becomes -1.
    return Point{static_cast<int>((point.x + kFiner / 2) >> 2),
                 static_cast<int>((point.y + kFiner / 2) >> 2)};
  });
}

Typeface::Steps outlineOf(Steps steps, const Path::Stroke& stroke) {
  // Indexed by the values of Path::End and Path::Corner, so the order here must follow theirs.
  constexpr FT_Stroker_LineCap kEnds[] = {FT_STROKER_LINECAP_BUTT, FT_STROKER_LINECAP_SQUARE,
                                          FT_STROKER_LINECAP_ROUND};
  constexpr FT_Stroker_LineJoin kCorners[] = {FT_STROKER_LINEJOIN_MITER_FIXED, FT_STROKER_LINEJOIN_BEVEL,
                                              FT_STROKER_LINEJOIN_ROUND};
  FT_Stroker made;
  check(FT_Stroker_New(freeType(), &made), "lines cannot be widened");
  const std::unique_ptr<FT_StrokerRec_, decltype(&FT_Stroker_Done)> stroker(made, FT_Stroker_Done);
  const auto choose = [&](FT_Stroker_LineCap end) {
    // FreeType wants the radius, half the width: 16, one pixel, becomes 32 of its 64ths. The mitre
    // limit is in 16.16 fixed point.
    FT_Stroker_Set(made, FT_Fixed{stroke.width} * kFiner / 2, end, kCorners[static_cast<int>(stroke.corner)],
                   static_cast<FT_Fixed>(stroke.mitreLimit * 65536));
  };

  Typeface::Steps outline;
  const auto take = [&] {
    const Typeface::Steps wide = takeOutline(made);
    outline.insert(outline.end(), wide.begin(), wide.end());
  };
  // Kept after a close: steps that follow without a move begin where the closed figure began.
  Point begin;
  while (!steps.empty()) {
    if (steps.front().kind == Path::Kind::kMove) {
      begin = steps.front().point;
      steps = steps.subspan(1);
    }
    const auto end = std::find_if(steps.begin(), steps.end(), [](const Path::Step& step) {
      return step.kind == Path::Kind::kMove || step.kind == Path::Kind::kClose;
    });
    const bool isClosed = end != steps.end() && end->kind == Path::Kind::kClose;
    const Steps figure = steps.first(end - steps.begin());
    // The closing step is used up with its figure, whereas a move stays for the next round.
    steps = steps.subspan(figure.size() + isClosed);
    if (figure.empty()) continue;
    if (std::ranges::all_of(figure, [begin](const Path::Step& step) { return step.point == begin; })) {
      // A closed figure has no ends, so its corners decide the dot's shape. Anything not round
      // gives a square, flat ends included.
      const bool isRound = isClosed ? stroke.corner == Path::Corner::kRound : stroke.end == Path::End::kRound;
      choose(isRound ? FT_STROKER_LINECAP_ROUND : FT_STROKER_LINECAP_SQUARE);
      addDot(made, begin);
      take();
      continue;
    }
    const auto parts = partsOf(begin, figure, isClosed);
    for (const Part& part : parts) {
      // Both ends of an inner part lie within the figure, so they are flat and nothing juts out
      // there. Parts are told apart by address, hence the loop by reference.
      const bool isInner = &part != &parts.front() && &part != &parts.back();
      choose(isInner ? FT_STROKER_LINECAP_BUTT : kEnds[static_cast<int>(stroke.end)]);
      // Only a figure in one piece is closed by FreeType; a divided one already carries its
      // closing line.
      add(made, part.begin, part.steps, isClosed && parts.size() == 1);
      take();
    }
  }
  return outline;
}

}  // namespace platform::raster
