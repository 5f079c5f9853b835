#pragma once
// Windows, and with them this room: their tree and places, the messages between them, painting, input, frames and
// menus. It builds on the raster core, device contexts and the painter of the look; dialogs and controls know it by its
// documented calls alone.
//
//   Window.h     what a window is                  Painting.h     who paints when, and where
//   Tree.h       how windows lie in each other     Input.h        whom keys and mouse reach
//   Place.h      moving, sizing, stacking          Activation.h   focus and the active window
//   MessageQueue.h, Timers.h                       Foreign.h      windows of other processes
//
// Locks, outermost first: a picture's (Pictures.h), the windows', the wait lock. No procedure runs under any but the
// first, which a thread keeps until it rests.

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/Lock.h"
#include "platform/gui/raster/Region.h"
#include "platform/include/winuser.h"

namespace platform {

class MessageQueue;
namespace screen {
struct WindowPicture;
}

/// Guards all windows of the process. The thread that has it can take it again; calling a procedure with it held ends
/// the process, for that would sooner or later stop two threads for ever.
class LOCK_RULE(capability("lock")) WindowsLock {
public:
  void lock() LOCK_RULE(acquire_capability());
  void unlock() LOCK_RULE(release_capability());
  void assertHeld() const KNOWS_LOCK(this) {}
  static bool isMine();

private:
  std::mutex mutex_;
};
inline WindowsLock windowsLock;

class LOCK_RULE(scoped_lockable) WindowsHold {
public:
  WindowsHold() LOCK_RULE(acquire_capability(windowsLock)) { windowsLock.lock(); }
  ~WindowsHold() LOCK_RULE(release_capability()) { windowsLock.unlock(); }
  WindowsHold(const WindowsHold&) = delete;
  WindowsHold& operator=(const WindowsHold&) = delete;
};

/// A kind of windows, as it was registered.
struct WindowClass {
  std::string name;
  WNDCLASSA given;  // its texts are gone
  ATOM atom;
};

/// What only top-level windows have.
struct TopLevel {
  /// Null until somebody draws in the window or sees it: most hidden ones never need one.
  std::shared_ptr<screen::WindowPicture> picture;
  /// Who had the focus when the window was left. It gets it back, whatever the window makes of WM_ACTIVATE.
  HWND lastFocus = nullptr;
  HMENU systemMenu = nullptr;
  raster::Rect restored;  // where it was before it was minimised
  raster::Point carried;  // by the display, of which its thread has not heard yet
};

/// handle = process (15 bits) | window (16 bits)     both begin at 1; Foreign.h tells how the process is found
///
/// A handle comes back only after 65535 more windows of its process, and 32767 more processes.
///
/// Only its own thread changes a window, so that nothing moves under the feet of its handlers. What other threads want
/// of it travels as a sent message. The one exception is plain data that workers touch all the time: `unpainted`.
struct Window : std::enable_shared_from_this<Window> {
  // These stay as they are:
  HWND handle;
  DWORD thread;
  std::shared_ptr<MessageQueue> queue;  // of that thread
  std::shared_ptr<const WindowClass> kind;

  WNDPROC procedure GUARDED_BY(windowsLock);
  std::string title GUARDED_BY(windowsLock);
  // Styles are never copied: programs change them whenever they like, and from then on they count.
  DWORD style GUARDED_BY(windowsLock) = 0;
  DWORD extendedStyle GUARDED_BY(windowsLock) = 0;
  HINSTANCE instance GUARDED_BY(windowsLock) = nullptr;
  LONG_PTR id GUARDED_BY(windowsLock) = 0;
  LONG_PTR userData GUARDED_BY(windowsLock) = 0;
  std::vector<std::byte> extra GUARDED_BY(windowsLock);
  HICON icons[2] GUARDED_BY(windowsLock) = {};  // of WM_SETICON, the small one first

  Window* parent GUARDED_BY(windowsLock) = nullptr;       // null for a top-level window
  HWND owner GUARDED_BY(windowsLock) = nullptr;           // of a top-level window
  std::vector<Window*> children GUARDED_BY(windowsLock);  // the topmost first
  raster::Rect area GUARDED_BY(windowsLock);              // in the parent's client area, or on the screen
  std::optional<raster::Region> shape GUARDED_BY(windowsLock);  // from its own corner
  TopLevel top GUARDED_BY(windowsLock);

  raster::Region unpainted GUARDED_BY(windowsLock);  // of its client area, from that one's corner
  bool isEraseOwed GUARDED_BY(windowsLock) = false;
  bool isFrameUnpainted GUARDED_BY(windowsLock) = false;

  bool isLeft GUARDED_BY(windowsLock) = false;    // its owner or parent goes, and it shall go too
  bool isEnding GUARDED_BY(windowsLock) = false;  // it has begun to
  std::atomic<bool> isGone = false;

  bool has(DWORD bits) const NEEDS_LOCK(windowsLock) { return (style & bits) == bits; }

  /// On the window's thread. The procedure may destroy the window, and run loops of its own: look afterwards whether it
  /// is gone.
  LRESULT call(UINT message, WPARAM wParam, LPARAM lParam);
};
using WindowRef = std::shared_ptr<Window>;

/// One of this process; null when it is gone, with the last error.
WindowRef findWindow(HWND handle);
/// The same for a call that only the window's own thread may make; 5 for others.
WindowRef findOwnThreadsWindow(HWND handle);
/// Does something with a window on its thread, and waits for it. 0 when the window is gone.
LRESULT onThreadOf(const WindowRef& window, std::function<LRESULT()> step);
/// The same without waiting: done when that thread next serves sent messages.
void laterOnThreadOf(const WindowRef& window, std::function<void()> step);

/// As much as the buffer takes, with a zero behind it; answers the length.
int copyText(std::string_view text, LPSTR buffer, int size);

/// They are gone without a message.
void forgetWindowsOf(DWORD thread);

// What Foreign.cpp brings from other processes, and takes to them; each works on the windows of this process alone.
HWND findOwnWindow(const char* className, const char* title);
void broadcastToOwn(UINT message, WPARAM wParam, LPARAM lParam);
LRESULT sendToOwn(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
bool postToOwn(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

}  // namespace platform
