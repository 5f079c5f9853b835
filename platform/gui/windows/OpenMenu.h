#pragma once
#include "platform/gui/windows/Menus.h"

namespace platform {

/// Opens the menu with its corner there, or as near as the screen allows, and waits until the person has chosen an item
/// or turned to something else: then 0. Mouse and keys are the menu's meanwhile; the active window stays active.
UINT chooseFrom(const Menu& menu, POINT corner);

}  // namespace platform
