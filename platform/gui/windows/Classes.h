#pragma once
#include "platform/gui/windows/Window.h"

namespace platform {

/// By its name in any capitals: the module's own, else anybody's.
std::shared_ptr<const WindowClass> findClass(const char* name, HINSTANCE module);

}  // namespace platform
