#pragma once
// What lies between the windows of a process and its screen.
//
// A thread paints into its windows' pictures as long as it works. When it rests, all that it has painted comes to the
// screen at once, so nobody sees half a window. A picture is locked while its thread works: what another window has
// uncovered of it waits until that one rests.
//
//   windows/   shownWindows   takeInput            isAtRest
//                 |               ^                    ^
//   Stage      showChanges  ->  Screen (its thread)    |  Door.h: Desk asks here
//
// Locks, outermost first: the stage, one picture. No window procedure runs under either.

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/gui/gdi/PictureSurface.h"
#include "platform/gui/screen/Screen.h"
#include "platform/include/winuser.h"

namespace platform::screen {

/// The one picture of a top-level window, its frame and children included.
struct WindowPicture {
  /// Its thread holds it from the first stroke after a rest until the next rest.
  std::mutex busy;
  /// Guarded by it. Another one when the window's size changes.
  std::shared_ptr<gdi::PictureSurface> surface;
};

/// A top-level window that can be seen.
struct Shown {
  HWND window;
  std::string title;
  raster::Point corner;    // on the computer's screen
  raster::Region outline;  // from its corner; what SetWindowRgn has left of it
  std::shared_ptr<WindowPicture> picture;
};

// For windows/ to call:

/// Brings to the screen what has changed since the last time: pictures, and which windows stand where. For a thread
/// that comes to rest, after it has let go its pictures; when neither has changed there is no need to call it.
void showChanges();
void setPointer(Pointer pointer);
/// Tells those who watch that they should look again. For a thread that begins to wait for messages when none is there:
/// after isAtRest() has become true, before it sleeps. Costs nothing when nobody watches.
void tellOfRest();
/// A window of this process becomes the active one by itself, not by a click: where no display decides it, the process
/// now comes before all others, and the one that did before gets Input::kBehind.
void comeToFront();
/// On a display: brings all windows of this process before those of others. Who types there goes on typing there.
void rise();
/// On a display: the keys come to this process. Only for what a person has just called: else the Enter of a letter
/// would press a button here.
void takeKeys();
/// Whether somebody could answer a question: at a display, or a Desk. If not, a message box answers with its default
/// button and a dialog gets its Cancel, after showChanges().
bool isAnybodyThere();
/// Somebody sat at the display, and it has gone: from then on windows are asked to close as soon as they show, and
/// dialogs that cannot be cancelled answer for themselves.
bool hasDisplayGone();

// Written by windows/, for any thread:

/// Those in front first.
PLATFORM_INNER std::vector<Shown> shownWindows();
/// Puts it into the input queue of the process.
PLATFORM_INNER void takeInput(const Input& input);
/// Whoever could have closed them has gone: each gets what Alt+F4 does, once its thread rests.
void closeWindows();
/// What has the attention of the process, as GetFocus and its sisters say it for one thread.
struct Attention {
  HWND active, focus;
};
Attention attention();
/// Whether the window's thread waits for messages, none is there, no input either, and none of its windows is
/// unpainted. Also when the window has gone.
bool isAtRest(HWND window);
/// The message that the window's thread works on, and for which window; none when it works outside of them.
struct Work {
  HWND window;
  UINT message;
};
Work workOf(HWND window);

}  // namespace platform::screen
