#pragma once
#include <windows.h>
#include <winuser.h>

namespace kiv {

/// What a CColourPicker tells its parent, with the colour and its own number. Its popup tells it the first and the last
/// two.
enum ColourMessage : UINT {
  kColourChanged = WM_USER + 1001,  // in the open popup
  kPopupOpened,
  kPopupClosed,
  kColourChosen,
  kColourCancelled,
};

}  // namespace kiv
