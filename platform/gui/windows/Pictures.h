#pragma once
// Each top-level window has one picture, and its children have none: frame, window and children paint into the same
// pixels. So texts stand on what lies under them, and what a window above uncovers is still there: nobody is asked to
// paint it again.
//
// A thread takes a picture with its first stroke and keeps it until it rests; then the screen shows all at once what it
// has painted. Nobody ever sees half a window.

#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/windows/Window.h"

namespace platform {

/// The one of the top-level window, which shows or is about to: made, or made larger, when it is not as large as the
/// window. A new one has the face's colour; what was painted stays. On the window's thread.
void fitPicture(Window& top);

/// Lets go all pictures that the calling thread has painted in, and brings what has changed to the screen.
void showPictures();
/// The same when some time has passed since the last: for threads that look for messages and never rest.
void showPicturesNowAndThen();
/// Windows were shown, hidden, moved, raised or shaped: the next thread that rests tells the screen.
void stageHasChanged();

/// Where a context of the window draws: all of it, or its client area.
enum class Part { kClient, kWhole };

/// A context on the window's part of the picture. `within`: no more than this, from the part's own corner. That of a
/// hidden window draws nothing.
HDC openContext(const WindowRef& window, Part part, const raster::Region* within = nullptr);
/// False when it is no window's.
bool closeContext(HDC context);
/// Contexts stay open while windows move, come and go: brings those in the window's top-level window to where they are
/// now.
void replaceContexts(Window& window);

}  // namespace platform
