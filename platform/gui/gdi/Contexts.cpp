/*
 * Opens, moves and ends device contexts, and answers the calls that set their origins and their
 * clip. Functions that read or change a context hold a ContextInUse, which keeps it locked until
 * they return, and leave the work on regions and surfaces to State. Without such a context they
 * answer FALSE, 0, null or ERROR.
 */
#include "platform/gui/gdi/DeviceContext.h"

#include "platform/gui/gdi/Context.h"

namespace platform::gdi {

HDC openContext(std::shared_ptr<Surface> surface, raster::Point origin, raster::Region visible) {
  return make<HDC, Context>(std::move(surface), origin, std::move(visible));
}

void placeContext(HDC handle, std::shared_ptr<Surface> surface, raster::Point origin,
                  raster::Region visible) {
  if (ContextInUse context(handle); context) context->place(std::move(surface), origin, std::move(visible));
}

void restartContext(HDC handle) {
  if (ContextInUse context(handle); context) context->restart();
}

bool closeContext(HDC handle) {
  // The handle must be a context's before it is withdrawn, so that DeleteDC on a pen answers false
  // and leaves the pen alone.
  return find<Context>(handle) && withdraw(handle);
}

std::shared_ptr<Surface> surfaceOf(HDC handle) {
  ContextInUse context(handle);
  return context ? context->surface() : nullptr;
}

}  // namespace platform::gdi

using namespace platform;
using namespace platform::gdi;

namespace {

BOOL setPoint(HDC handle, raster::Point State::*point, int x, int y, LPPOINT previous) {
  ContextInUse context(handle);
  if (!context) return FALSE;
  const auto before = std::exchange((*context).*point, {x, y});
  if (previous) *previous = {before.x, before.y};
  return TRUE;
}

}  // namespace

HDC WINAPI CreateCompatibleDC(HDC like) {
  if (like && !find<Context>(like)) return nullptr;
  return make<HDC, Context>();
}

BOOL WINAPI DeleteDC(HDC handle) {
  if (const auto surface = surfaceOf(handle)) surface->leaves(handle);
  return closeContext(handle);
}

int WINAPI GetDeviceCaps(HDC handle, int what) {
  auto surface = surfaceOf(handle);
  return surface ? surface->capability(what) : 0;
}

BOOL WINAPI SetWindowOrgEx(HDC handle, int x, int y, LPPOINT previous) {
  return setPoint(handle, &State::windowOrigin, x, y, previous);
}

BOOL WINAPI SetBrushOrgEx(HDC handle, int x, int y, LPPOINT previous) {
  return setPoint(handle, &State::brushOrigin, x, y, previous);
}

int WINAPI GetClipBox(HDC handle, LPRECT box) {
  ContextInUse context(handle);
  if (!context || !box) return ERROR;
  // Where the program's zero lies on the surface; taking it away turns the clip back into the
  // program's coordinates. With the window origin at (2, 1) in memory, corner is (-2, -1), and a 4
  // by 2 bitmap answers 2, 1, 6, 3.
  const auto corner = context->toSurface(0, 0);
  const auto [left, top, right, bottom] = context->clip().bounds();
  if (context->clip().isEmpty())
    *box = {};
  else
    *box = {left - corner.x, top - corner.y, right - corner.x, bottom - corner.y};
  return kindOf(context->clip());
}

int WINAPI SelectClipRgn(HDC handle, HRGN region) {
  std::optional<raster::Region> chosen;
  // A null region takes away the one chosen before, while a handle that is none leaves the clip as
  // it was.
  if (region && !(chosen = regionOf(region))) return ERROR;
  ContextInUse context(handle);
  if (!context) return ERROR;
  context->clipTo(std::move(chosen));
  return kindOf(context->clip());
}
