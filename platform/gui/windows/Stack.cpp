#include "platform/gui/windows/Stack.h"

#include <algorithm>

#include "platform/gui/windows/Tree.h"

namespace platform {
namespace {

using Order = std::vector<Window*>;

Window* ownerOf(const Window& window) NEEDS_LOCK(windowsLock) {
  return windows().find(window.owner);
}

bool isOwnedBy(const Window& window, const Window& owner) NEEDS_LOCK(windowsLock) {
  for (const Window* next = &window; next; next = ownerOf(*next))
    if (next == &owner) return true;
  return false;
}

bool isTopmost(const Window& window) NEEDS_LOCK(windowsLock) {
  for (const Window* next = &window; next; next = ownerOf(*next))
    if (next->extendedStyle & WS_EX_TOPMOST) return true;
  return false;
}

/// Takes the window out of the order, and all that it owns, as they lie.
Order takeGroup(Order& order, const Window& window) NEEDS_LOCK(windowsLock) {
  Order group, rest;
  for (Window* next : order) (isOwnedBy(*next, window) ? group : rest).push_back(next);
  order = std::move(rest);
  return group;
}

/// Its owner comes up at its side, below.
void bringUp(Order& order, Window& window, bool withOwner) NEEDS_LOCK(windowsLock) {
  if (Window* owner = withOwner ? ownerOf(window) : nullptr) bringUp(order, *owner, true);
  Order group = takeGroup(order, window);
  auto isBelow = [&](Window* other) {
    windowsLock.assertHeld();
    return isTopmost(window) || !isTopmost(*other);
  };
  order.insert(std::ranges::find_if(order, isBelow), group.begin(), group.end());
}

}  // namespace

bool stack(Window& window, HWND behind, bool withOwner) {
  Order& order = siblingsOf(window);
  const Order before = order;
  const bool isTop = behind == HWND_TOP || behind == HWND_TOPMOST || behind == HWND_NOTOPMOST;
  if (!window.parent && behind == HWND_TOPMOST) window.extendedStyle |= WS_EX_TOPMOST;
  if (!window.parent && behind == HWND_NOTOPMOST) window.extendedStyle &= ~WS_EX_TOPMOST;
  if (isTop && !window.parent) {
    bringUp(order, window, withOwner);
    return order != before;
  }
  Order group = takeGroup(order, window);
  auto place = isTop ? order.begin() : order.end();
  if (!isTop && behind != HWND_BOTTOM) {
    auto other = std::ranges::find(order, windows().find(behind));
    if (other != order.end()) place = other + 1;
  }
  order.insert(place, group.begin(), group.end());
  return order != before;
}

}  // namespace platform
