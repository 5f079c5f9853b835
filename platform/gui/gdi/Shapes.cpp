/*
 * Turns the line and shape calls of GDI into raster paths. Points go from the context's
 * coordinates to pixel middles on the surface, a path is built of them, and the context draws it.
 * LineTo, PolylineTo and PolyBezierTo share drawTo, which starts at the current position and moves
 * it; Polyline, PolyBezier and Polygon share drawFigure, and Rectangle and Ellipse drawInside,
 * which both leave the position alone. The dash count and the flag for an open figure live in the
 * context and tie consecutive calls together.
 */
#include "platform/gui/gdi/Context.h"

using namespace platform;
using namespace platform::gdi;

namespace {

std::vector<raster::Point> middlesOf(const State& context, const POINT* points, size_t count) {
  std::vector<raster::Point> places;
  for (const POINT& point : std::span(points, count))
    places.push_back(middle(context.toSurface(point.x, point.y)));
  return places;
}

void addLines(raster::Path& path, std::span<const raster::Point> points) {
  for (auto point : points) path.lineTo(point);
}
void addCurves(raster::Path& path, std::span<const raster::Point> points) {
  // Each curve takes three points, its start being where the path stands: six points give curves
  // at 0 and 3. One or two left over would be dropped, so callers check the count first.
  for (size_t i = 0; i + 2 < points.size(); i += 3) path.curveTo(points[i], points[i + 1], points[i + 2]);
}

/// From the current point on, which moves to the last one. In a path the figure goes on.
BOOL drawTo(HDC handle, const POINT* points, size_t count, decltype(addLines) add) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  if (!points || count == 0) return fail(ERROR_INVALID_PARAMETER);
  // The exchange runs only while a path is being recorded. It marks the figure as open and tells
  // whether it was so before: the first LineTo after MoveToEx still gets its starting point, the
  // second continues without one.
  const bool goesOn =
      context->path && context->path->isOpen && std::exchange(context->path->isFigureOpen, true);
  raster::Path path;
  if (!goesOn) path.moveTo(middle(context->toSurface(context->position.x, context->position.y)));
  add(path, middlesOf(*context, points, count));
  context->draw(path, false);
  // Kept in the context's coordinates, not the surface's, so that a later change of the mapping
  // applies to it as well.
  context->position = {points[count - 1].x, points[count - 1].y};
  return TRUE;
}

/// With a beginning of its own.
BOOL drawFigure(HDC handle, const POINT* points, size_t count, decltype(addLines) add,
                bool isClosed = false) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  if (!points || count < 2) return fail(ERROR_INVALID_PARAMETER);
  const auto places = middlesOf(*context, points, count);
  raster::Path path;
  path.moveTo(places[0]);
  add(path, std::span(places).subspan(1));
  if (isClosed) path.close();
  if (context->path) context->path->isFigureOpen = false;
  // The figure counts its dashes from 0, and afterwards the old count returns, so a Polygon
  // between two LineTo calls does not shift their dashes.
  const int64_t walked = std::exchange(context->walked, 0);
  context->draw(path, isClosed);
  context->walked = walked;
  return TRUE;
}

/// Shapes in a rectangle. Their line has its outermost pixels; a path, which is nothing but an outline, the borders.
BOOL drawInside(HDC handle, const RECT& corners,
                void (*add)(raster::Path& path, const raster::Rect& borders)) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  // The corners may come in either order; sorted, they give the same shape.
  const auto area =
      context->toSurface(RECT{std::min(corners.left, corners.right), std::min(corners.top, corners.bottom),
                              std::max(corners.left, corners.right), std::max(corners.top, corners.bottom)});
  if (area.isEmpty()) return TRUE;
  // For an area from 0 to 4 the last point is the middle of pixel 3, so that the line covers
  // pixels 0 to 3. While a path is recorded it is taken at 4, the border itself.
  const int line = context->path && context->path->isOpen ? 0 : 1;
  const auto first = middle(area.corner()), last = middle({area.right - line, area.bottom - line});
  raster::Path path;
  add(path, {first.x, first.y, last.x, last.y});
  if (context->path) context->path->isFigureOpen = false;
  const int64_t walked = std::exchange(context->walked, 0);
  context->draw(path, true);
  context->walked = walked;
  return TRUE;
}

}  // namespace

BOOL WINAPI MoveToEx(HDC handle, int x, int y, LPPOINT previous) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  // Dashes begin anew here, and the next line drawn into a path starts a figure of its own.
  context->walked = 0;
  if (context->path) context->path->isFigureOpen = false;
  const auto before = std::exchange(context->position, {x, y});
  if (previous) *previous = {before.x, before.y};
  return TRUE;
}

BOOL WINAPI LineTo(HDC handle, int x, int y) {
  const POINT end{x, y};
  return drawTo(handle, &end, 1, addLines);
}
BOOL WINAPI PolylineTo(HDC handle, const POINT* points, DWORD count) {
  return drawTo(handle, points, count, addLines);
}
BOOL WINAPI PolyBezierTo(HDC handle, const POINT* points, DWORD count) {
  // A count of 0 passes this test, but drawTo refuses it.
  return count % 3 == 0 ? drawTo(handle, points, count, addCurves) : fail(ERROR_INVALID_PARAMETER);
}
BOOL WINAPI Polyline(HDC handle, const POINT* points, int count) {
  // A negative count would become a huge size_t; as 0 it is refused in drawFigure.
  return drawFigure(handle, points, std::max(count, 0), addLines);
}
BOOL WINAPI PolyBezier(HDC handle, const POINT* points, DWORD count) {
  // One point to start from and three for each curve. A count of 1 passes here and fails in
  // drawFigure, so 4 is the least that draws.
  return count % 3 == 1 ? drawFigure(handle, points, count, addCurves) : fail(ERROR_INVALID_PARAMETER);
}
BOOL WINAPI Polygon(HDC handle, const POINT* points, int count) {
  return drawFigure(handle, points, std::max(count, 0), addLines, true);
}

BOOL WINAPI Rectangle(HDC handle, int left, int top, int right, int bottom) {
  return drawInside(handle, {left, top, right, bottom}, [](raster::Path& path, const raster::Rect& borders) {
    path.moveTo(borders.corner());
    path.lineTo({borders.right, borders.top});
    path.lineTo({borders.right, borders.bottom});
    path.lineTo({borders.left, borders.bottom});
    path.close();
  });
}

BOOL WINAPI Ellipse(HDC handle, int left, int top, int right, int bottom) {
  return drawInside(handle, {left, top, right, bottom},
                    [](raster::Path& path, const raster::Rect& borders) { path.addEllipse(borders); });
}

int WINAPI SetPolyFillMode(HDC handle, int mode) {
  if (mode != ALTERNATE && mode != WINDING) return fail(ERROR_INVALID_PARAMETER, 0);
  return exchange(handle, &State::fillMode, mode, 0);
}
int WINAPI SetROP2(HDC handle, int operation) {
  if (operation < R2_BLACK || operation > R2_WHITE) return fail(ERROR_INVALID_PARAMETER, 0);
  return exchange(handle, &State::binaryOperation, operation, 0);
}
BOOL WINAPI SetMiterLimit(HDC handle, FLOAT limit, FLOAT* previous) {
  // Written as a negation so that NaN, for which each comparison is false, is refused too.
  if (!(limit >= 1)) return fail(ERROR_INVALID_PARAMETER);
  const FLOAT before = exchange(handle, &State::mitreLimit, limit, FLOAT{0});
  if (previous) *previous = before;
  // Limits below 1 are turned away above, which leaves 0 free to mean failure.
  return before != 0;
}
