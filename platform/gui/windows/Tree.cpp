#include "platform/gui/windows/Tree.h"

#include <algorithm>

#include "platform/base/Immortal.h"
#include "platform/gui/look/Look.h"

namespace platform {

AllWindows& windows() {
  return immortal<AllWindows>();
}

HWND AllWindows::newHandle(DWORD process) {
  HWND handle;
  do {
    if (++last == 0) ++last;
    handle = reinterpret_cast<HWND>(uintptr_t{process << 16 | last});
  } while (byHandle.contains(handle));
  return handle;
}

Window* AllWindows::find(HWND handle) {
  auto found = byHandle.find(handle);
  return found == byHandle.end() ? nullptr : found->second.get();
}

std::vector<Window*>& siblingsOf(const Window& window) {
  return window.parent ? window.parent->children : windows().topLevels;
}

Window& topLevelOf(Window& window) {
  Window* top = &window;
  while (top->parent) top = top->parent;
  return *top;
}

bool isWithin(const Window& inner, const Window& outer) {
  for (const Window* next = &inner; next; next = next->parent)
    if (next == &outer) return true;
  return false;
}

bool isSeen(const Window& window) {
  for (const Window* next = &window; next; next = next->parent)
    if (!next->has(WS_VISIBLE) || (next != &window && next->has(WS_MINIMIZE))) return false;
  return true;
}

bool isEnabled(const Window& window) {
  for (const Window* next = &window; next; next = next->parent)
    if (next->has(WS_DISABLED)) return false;
  return true;
}

void collect(Window& window, std::vector<Window*>& found) {
  found.push_back(&window);
  for (size_t i = window.children.size(); i-- > 0;) collect(*window.children[i], found);
}

raster::Rect clientArea(const Window& window) {
  const raster::Rect whole{0, 0, window.area.width(), window.area.height()};
  if (!window.parent && window.has(WS_MINIMIZE)) return {};
  int frame = look::frameWidth(window.style, window.extendedStyle);
  int caption = window.has(WS_CAPTION) ? GetSystemMetrics(SM_CYCAPTION) : 0;
  raster::Rect client{frame, frame + caption, whole.right - frame, whole.bottom - frame};
  return {client.left, client.top, std::max(client.left, client.right), std::max(client.top, client.bottom)};
}

raster::Point cornerInPicture(const Window& window) {
  if (!window.parent) return {};
  return window.area.corner() + clientArea(*window.parent).corner() + cornerInPicture(*window.parent);
}

raster::Point cornerOnScreen(const Window& window) {
  const Window* top = &window;
  while (top->parent) top = top->parent;
  return top->area.corner() + cornerInPicture(window);
}

raster::Point clientOnScreen(const Window& window) {
  return cornerOnScreen(window) + clientArea(window).corner();
}

void unlink(Window& window) {
  std::erase(siblingsOf(window), &window);
  std::vector<Window*> all;
  collect(window, all);
  std::vector<WindowRef> last;
  for (Window* next : all) {
    next->isGone = true;
    last.push_back(std::move(windows().byHandle[next->handle]));
    windows().byHandle.erase(next->handle);
  }
  for (Window* next : all) {
    next->children.clear();
    next->parent = nullptr;
  }
}

}  // namespace platform
