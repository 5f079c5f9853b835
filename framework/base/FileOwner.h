#pragma once
#include <windows.h>

namespace kiv {

/// Whether an open file belongs to an administrator or to this process's own user. Everybody may put files into C:\.
bool isOfTrustedOwner(HANDLE file);

}  // namespace kiv
