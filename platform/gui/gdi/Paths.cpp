/*
 * Collects drawing into a context's path and then fills, outlines or clips with it. BeginPath
 * opens a path, EndPath finishes it, and what uses it up demands a finished one. Both states go
 * through withPath, which refuses a call that comes at the wrong time.
 */
#include "platform/gui/gdi/Context.h"

using namespace platform;
using namespace platform::gdi;

namespace {

/// The context with its path, which is open, or finished and goes with this call.
template <class Use>
BOOL withPath(HDC handle, bool isOpen, Use use) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  if (!context->path || context->path->isOpen != isOpen) return fail(ERROR_INVALID_PARAMETER);
  if (isOpen) {
    use(*context, context->path->path);
  } else {
    // Taken out of the context before its use, so a second FillPath finds no path and fails.
    auto path = std::exchange(context->path, {})->path;
    use(*context, path);
  }
  return TRUE;
}

// Gives each figure an end before it is filled: move, line, line, move, line becomes move, line,
// line, close, move, line, close. Figures that are closed already get no second one.
raster::Path closed(const raster::Path& path) {
  using enum raster::Path::Kind;
  std::vector<raster::Path::Step> steps;
  for (const auto& step : path.steps()) {
    if (step.kind == kMove && !steps.empty() && steps.back().kind != kClose) steps.push_back({kClose, {}});
    steps.push_back(step);
  }
  if (!steps.empty() && steps.back().kind != kClose) steps.push_back({kClose, {}});
  return raster::Path(std::move(steps));
}

BOOL drawPath(HDC handle, bool isFilled, bool isOutlined) {
  return withPath(handle, false, [=](State& context, const raster::Path& path) {
    context.walked = 0;
    // StrokeAndFillPath outlines the closed path, too; StrokePath alone leaves open figures open.
    context.draw(isFilled ? closed(path) : path, isFilled, isOutlined);
  });
}

}  // namespace

BOOL WINAPI BeginPath(HDC handle) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  context->path.emplace();
  return TRUE;
}

BOOL WINAPI CloseFigure(HDC handle) {
  return withPath(handle, true, [](State& context, raster::Path& path) {
    // Closing twice adds nothing, but still succeeds.
    if (std::exchange(context.path->isFigureOpen, false)) path.close();
  });
}

BOOL WINAPI EndPath(HDC handle) {
  return withPath(handle, true, [](State& context, raster::Path&) { context.path->isOpen = false; });
}

BOOL WINAPI AbortPath(HDC handle) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  // Works for open and finished paths alike, and succeeds without one.
  context->path.reset();
  return TRUE;
}

BOOL WINAPI FillPath(HDC handle) {
  return drawPath(handle, true, false);
}
BOOL WINAPI StrokePath(HDC handle) {
  return drawPath(handle, false, true);
}
BOOL WINAPI StrokeAndFillPath(HDC handle) {
  return drawPath(handle, true, true);
}

BOOL WINAPI SelectClipPath(HDC handle, int how) {
  // Checked before the path is taken, so that a wrong mode does not use it up.
  if (how < RGN_AND || how > RGN_COPY) return fail(ERROR_INVALID_PARAMETER);
  return withPath(handle, false, [how](State& context, const raster::Path& path) {
    const auto filling =
        context.fillMode == WINDING ? raster::Path::Filling::kWinding : raster::Path::Filling::kAlternate;
    context.clipTo(path.inside(filling), how);
  });
}
