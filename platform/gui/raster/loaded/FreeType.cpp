/*
 * Sets up the one FreeType library of the process and turns FreeType's outlines into path steps.
 * FT_Outline_Decompose calls back for each segment, and the callbacks share a Walk that gathers
 * the steps. FreeType's contours are closed without saying so, hence a close step goes before each
 * further move and after the last segment.
 */
#include "platform/gui/raster/loaded/FreeType.h"

#include FT_FREETYPE_H

namespace platform::raster {

FT_Library freeType() {
  // Made on the first call. If that throws, the next call tries again.
  static const FT_Library library = [] {
    FT_Library made;
    check(FT_Init_FreeType(&made), "letters cannot be drawn");
    return made;
  }();
  return library;
}

namespace {
struct Walk {
  std::vector<Path::Step> steps;
  Point (*place)(const FT_Vector& point);
  // The end of the last segment in FreeType's own units, before `place` rounds it; a conic curve
  // needs it as its beginning.
  FT_Vector pen = {};

  void add(Path::Kind kind, const FT_Vector& point) { steps.push_back({kind, place(point)}); }
  void close() {
    // Nothing is open before the first contour, and an empty outline yields no steps at all.
    if (!steps.empty()) steps.push_back({Path::Kind::kClose, {}});
  }
};
}  // namespace

std::vector<Path::Step> stepsOf(FT_Outline& outline, Point (*place)(const FT_Vector& point)) {
  const FT_Outline_Funcs functions = {
      .move_to =
          [](const FT_Vector* to, void* user) {
            auto& walk = *static_cast<Walk*>(user);
            walk.close();
            walk.add(Path::Kind::kMove, walk.pen = *to);
            // Zero lets FreeType go on; another value would end the walk with an error.
            return 0;
          },
      .line_to =
          [](const FT_Vector* to, void* user) {
            auto& walk = *static_cast<Walk*>(user);
            walk.add(Path::Kind::kLine, walk.pen = *to);
            return 0;
          },
      .conic_to =
          [](const FT_Vector* middle, const FT_Vector* to, void* user) {
            auto& walk = *static_cast<Walk*>(user);
            // The same curve with two middle points: each lies two thirds of the way to the one.
            const auto towards = [middle](const FT_Vector& end) {
              // From 0 by way of 30 to 60 the two middle points are 20 and 40.
              return FT_Vector{(end.x + 2 * middle->x) / 3, (end.y + 2 * middle->y) / 3};
            };
            // The pen must still be at the curve's beginning here; it moves on only with the third
            // point.
            walk.add(Path::Kind::kCurve, towards(walk.pen));
            walk.add(Path::Kind::kCurve, towards(*to));
            walk.add(Path::Kind::kCurve, walk.pen = *to);
            return 0;
          },
      .cubic_to =
          [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
            auto& walk = *static_cast<Walk*>(user);
            walk.add(Path::Kind::kCurve, *first);
            walk.add(Path::Kind::kCurve, *second);
            walk.add(Path::Kind::kCurve, walk.pen = *to);
            return 0;
          },
      .shift = 0,
      .delta = 0};
  Walk walk = {.steps = {}, .place = place};
  check(FT_Outline_Decompose(&outline, &functions, &walk), "an outline cannot be read");
  walk.close();
  return std::move(walk.steps);
}

}  // namespace platform::raster
