// What windows keep: their relations, styles, texts and what programs store in them.

#include <atomic>
#include <cstring>

#include "platform/base/LastError.h"
#include "platform/gui/windows/Activation.h"
#include "platform/gui/windows/Painting.h"
#include "platform/gui/windows/Place.h"
#include "platform/gui/windows/Tree.h"

using namespace platform;

namespace {

template <class Value>
Value* extraOf(Window& window, int index) NEEDS_LOCK(windowsLock) {
  bool isThere = index >= 0 && static_cast<size_t>(index) + sizeof(Value) <= window.extra.size();
  return isThere ? reinterpret_cast<Value*>(window.extra.data() + index) : fail<Value*>(ERROR_INVALID_INDEX);
}

/// What stands under one of the negative indexes.
LONG_PTR read(const Window& window, int index) NEEDS_LOCK(windowsLock) {
  switch (index) {
    case GWL_STYLE:
      return static_cast<LONG>(window.style);
    case GWL_EXSTYLE:
      return static_cast<LONG>(window.extendedStyle);
    case GWLP_ID:
      return window.id;
    case GWLP_WNDPROC:
      return reinterpret_cast<LONG_PTR>(window.procedure);
    case GWLP_HINSTANCE:
      return reinterpret_cast<LONG_PTR>(window.instance);
    case GWLP_USERDATA:
      return window.userData;
    case GWLP_HWNDPARENT:
      return reinterpret_cast<LONG_PTR>(window.parent ? window.parent->handle : window.owner);
    default:
      return fail<LONG_PTR>(ERROR_INVALID_INDEX);
  }
}

void write(Window& window, int index, LONG_PTR value) NEEDS_LOCK(windowsLock) {
  switch (index) {
    case GWL_STYLE:
      window.style = static_cast<DWORD>(value);
      break;
    case GWL_EXSTYLE:
      window.extendedStyle = static_cast<DWORD>(value);
      break;
    case GWLP_ID:
      window.id = value;
      break;
    case GWLP_WNDPROC:
      window.procedure = reinterpret_cast<WNDPROC>(value);
      break;
    case GWLP_HINSTANCE:
      window.instance = reinterpret_cast<HINSTANCE>(value);
      break;
    case GWLP_USERDATA:
      window.userData = value;
      break;
    case GWLP_HWNDPARENT:
      if (!window.parent) window.owner = reinterpret_cast<HWND>(value);
      break;
  }
}

/// Bytes of the window's own may lie anywhere.
template <class Value>
Value exchangeExtra(HWND handle, int index, const Value* next) {
  auto window = findWindow(handle);
  if (!window) return 0;
  WindowsHold hold;
  Value* place = extraOf<Value>(*window, index);
  if (!place) return 0;
  Value old;
  std::memcpy(&old, place, sizeof old);
  if (next) std::memcpy(place, next, sizeof old);
  return old;
}

}  // namespace

LONG_PTR WINAPI GetWindowLongPtrA(HWND handle, int index) {
  if (index >= 0) return exchangeExtra<LONG_PTR>(handle, index, nullptr);
  auto window = findWindow(handle);
  WindowsHold hold;
  return window ? read(*window, index) : 0;
}

LONG_PTR WINAPI SetWindowLongPtrA(HWND handle, int index, LONG_PTR value) {
  if (index >= 0) return exchangeExtra(handle, index, &value);
  auto window = findWindow(handle);
  if (!window) return 0;
  WindowsHold hold;
  LONG_PTR old = read(*window, index);
  write(*window, index, value);
  return old;
}

LONG WINAPI GetWindowLongA(HWND handle, int index) {
  return index >= 0 ? exchangeExtra<LONG>(handle, index, nullptr)
                    : static_cast<LONG>(GetWindowLongPtrA(handle, index));
}

LONG WINAPI SetWindowLongA(HWND handle, int index, LONG value) {
  return index >= 0 ? exchangeExtra(handle, index, &value)
                    : static_cast<LONG>(SetWindowLongPtrA(handle, index, value));
}

BOOL WINAPI EnableWindow(HWND handle, BOOL enable) {
  auto window = findWindow(handle);
  if (!window) return FALSE;
  return static_cast<BOOL>(onThreadOf(window, [=]() -> LRESULT {
    bool wasDisabled;
    {
      WindowsHold hold;
      wasDisabled = window->has(WS_DISABLED);
      window->style = enable ? window->style & ~WS_DISABLED : window->style | WS_DISABLED;
    }
    if (wasDisabled != !enable) window->call(WM_ENABLE, enable != 0, 0);
    if (!enable) dropFocusWithin(window);
    return wasDisabled;
  }));
}

BOOL WINAPI IsWindowEnabled(HWND handle) {
  auto window = findWindow(handle);
  WindowsHold hold;
  return window && !window->has(WS_DISABLED);
}

BOOL WINAPI FlashWindow(HWND window, BOOL invert) {
  const bool isActive = GetForegroundWindow() == window;
  SendMessageA(window, WM_NCACTIVATE, isActive != !!invert, 0);
  return isActive;
}

int WINAPI GetWindowTextA(HWND window, LPSTR buffer, int size) {
  if (!buffer || size <= 0) return 0;
  *buffer = 0;
  return static_cast<int>(
      SendMessageA(window, WM_GETTEXT, static_cast<WPARAM>(size), reinterpret_cast<LPARAM>(buffer)));
}

int WINAPI GetWindowTextLengthA(HWND window) {
  return static_cast<int>(SendMessageA(window, WM_GETTEXTLENGTH, 0, 0));
}

BOOL WINAPI SetWindowTextA(HWND window, LPCSTR text) {
  return SendMessageA(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) != 0;
}

static std::atomic<DWORD> defaultLayout;

BOOL WINAPI SetProcessDefaultLayout(DWORD layout) {
  if (layout & ~LAYOUT_RTL) return fail(ERROR_INVALID_PARAMETER);
  defaultLayout = layout;
  return TRUE;
}

BOOL WINAPI GetProcessDefaultLayout(LPDWORD layout) {
  if (!layout) return fail(ERROR_INVALID_PARAMETER);
  *layout = defaultLayout;
  return TRUE;
}
