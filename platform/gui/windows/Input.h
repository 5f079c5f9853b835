#pragma once
// Whom keys and mouse reach.
//
// What people do comes on the screen's thread. It goes to the thread whose window has captured the mouse or lies under
// the pointer, keys to the one with the focus; but what it means is decided only when that thread takes it, for the
// handlers of all that came before may have changed the answer.

#include <array>

#include "platform/gui/screen/Screen.h"
#include "platform/gui/windows/Window.h"

namespace platform {

/// The last press of a mouse button. A second one soon after it, at the same place, makes a double click, or counts for
/// nothing: what lies there by now nobody has seen when he began it.
struct Press {
  HWND window = nullptr;  // the one below the pointer
  uint32_t key = 0;
  raster::Point point;
  DWORD time = 0;
  bool isSecond = false, isIgnored = false;
};

/// What the process knows of mouse and keyboard.
struct Devices {
  raster::Point pointer GUARDED_BY(windowsLock);
  /// Pressed now, and as of the message that is being handled. By VK_ codes.
  std::array<bool, 256> isDown GUARDED_BY(windowsLock){};
  std::array<bool, 256> wasDown GUARDED_BY(windowsLock){};
  std::array<bool, 256> isOn GUARDED_BY(windowsLock){};  // Caps Lock and its like
  HCURSOR cursor GUARDED_BY(windowsLock) = nullptr;
  Press lastPress GUARDED_BY(windowsLock);
  /// Who wants to hear that the pointer has left it.
  HWND watcher GUARDED_BY(windowsLock) = nullptr;
};
Devices& devices();

/// The message that the calling thread would get for it now. Nothing: it is nobody's, or another thread's, which has
/// it now.
std::optional<MSG> messageOf(const screen::Input& input);
/// It has been taken: brings what comes with it, such as activation and the pointer's shape. False when that is all.
bool accept(const screen::Input& input, MSG& message);
/// Keys that have gone up while no window was there to hear it: Alt+Y has closed the only one, say.
void forgetReleasedKeys() NEEDS_LOCK(windowsLock);

}  // namespace platform
