// Device contexts on windows.

#include <algorithm>

#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Pictures.h"
#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

struct OpenContext {
  HDC context;
  HWND window;
  Part part;
  std::optional<raster::Region> within;
};

/// Guarded by the windows' lock.
struct OpenContexts : std::vector<OpenContext> {};

OpenContexts& contexts() NEEDS_LOCK(windowsLock) {
  return immortal<OpenContexts>();
}

/// What contexts draw on that nobody sees. Its size is the screen's for those who ask.
class Nowhere : public gdi::PictureSurface {
public:
  Nowhere() : PictureSurface(raster::Picture({1, 1})) {}
  int capability(int what) const override {
    if (what == HORZRES) return GetSystemMetrics(SM_CXSCREEN);
    if (what == VERTRES) return GetSystemMetrics(SM_CYSCREEN);
    return PictureSurface::capability(what);
  }
};
std::shared_ptr<gdi::Surface> nowhere() {
  static auto& surface = immortal<std::shared_ptr<gdi::Surface>>();
  static std::once_flag once;
  std::call_once(once, [] { surface = std::make_shared<Nowhere>(); });
  return surface;
}

raster::Region outlineOf(const Window& window) NEEDS_LOCK(windowsLock) {
  const raster::Rect whole{0, 0, window.area.width(), window.area.height()};
  return (window.shape ? *window.shape & raster::Region(whole) : raster::Region(whole)) +
         cornerInPicture(window);
}

// What lies above does not count, unless a style says so: texts and pictures are painted by the parent, under controls
// that leave them alone.
raster::Region visiblePart(const Window& window, Part part) NEEDS_LOCK(windowsLock) {
  if (!isSeen(window)) return {};
  raster::Region visible = outlineOf(window);
  for (const Window* next = &window; next; next = next->parent) {
    if (next != &window || part == Part::kClient)
      visible &= raster::Region(clientArea(*next) + cornerInPicture(*next));
    if (next != &window) visible &= outlineOf(*next);
    if (!next->parent || !next->has(WS_CLIPSIBLINGS)) continue;
    for (Window* sibling : next->parent->children) {
      if (sibling == next) break;
      if (sibling->has(WS_VISIBLE)) visible -= outlineOf(*sibling);
    }
  }
  if (part == Part::kClient && window.has(WS_CLIPCHILDREN))
    for (Window* child : window.children)
      if (child->has(WS_VISIBLE)) visible -= outlineOf(*child);
  return visible;
}

struct Place {
  std::shared_ptr<gdi::Surface> surface;
  raster::Point origin;
  raster::Region visible;
};

Place placeOf(Window& window, Part part, const std::optional<raster::Region>& within)
    NEEDS_LOCK(windowsLock) {
  Place place{nullptr, cornerInPicture(window), visiblePart(window, part)};
  if (part == Part::kClient) place.origin = place.origin + clientArea(window).corner();
  if (within) place.visible &= *within + place.origin;
  if (auto& picture = topLevelOf(window).top.picture) place.surface = picture->surface;
  if (!place.surface) place = {nowhere(), {}, {}};
  return place;
}

}  // namespace

HDC openContext(const WindowRef& window, Part part, const raster::Region* within) {
  WindowRef top;
  {
    WindowsHold hold;
    top = topLevelOf(*window).shared_from_this();
    if (!top->has(WS_VISIBLE)) top = nullptr;
  }
  if (top) fitPicture(*top);
  OpenContext open{nullptr, window->handle, part,
                   within ? std::optional(*within) : std::optional<raster::Region>()};
  Place place;
  {
    WindowsHold hold;
    place = placeOf(*window, part, open.within);
  }
  open.context = gdi::openContext(place.surface, place.origin, place.visible);
  WindowsHold hold;
  if (open.context) contexts().push_back(std::move(open));
  return open.context;
}

bool closeContext(HDC context) {
  {
    WindowsHold hold;
    if (!std::erase_if(contexts(), [&](auto& open) { return open.context == context; })) return false;
  }
  return gdi::closeContext(context);
}

void replaceContexts(Window& changed) {
  std::vector<std::pair<HDC, Place>> places;
  {
    WindowsHold hold;
    const Window& top = topLevelOf(changed);
    for (auto& open : contexts())
      if (Window* window = windows().find(open.window); window && &topLevelOf(*window) == &top)
        places.emplace_back(open.context, placeOf(*window, open.part, open.within));
  }
  for (auto& [context, place] : places)
    gdi::placeContext(context, place.surface, place.origin, place.visible);
}

}  // namespace platform

using namespace platform;

HDC WINAPI GetDC(HWND handle) {
  if (!handle) return gdi::openContext(nowhere(), {}, {});
  auto window = findWindow(handle);
  return window ? openContext(window, Part::kClient) : nullptr;
}

HDC WINAPI GetWindowDC(HWND handle) {
  if (!handle) return GetDC(nullptr);
  auto window = findWindow(handle);
  return window ? openContext(window, Part::kWhole) : nullptr;
}

int WINAPI ReleaseDC(HWND window, HDC context) {
  return closeContext(context) || (!window && gdi::closeContext(context));
}
