#pragma once
#include "platform/gui/screen/Seen.h"
#include "platform/include/winuser.h"

namespace platform::screen {

enum class Detail {
  kAlone,    // without what lies in it
  kPlaces,   // what is known without asking the window's thread
  kContents  // also texts and rows, for which controls are asked: their thread must rest
};

/// What can be seen of a window of this process.
Seen look(HWND window, Detail detail);

}  // namespace platform::screen
