#pragma once
// Windows paths and the files behind them: C:\WINDOWS\system32 is drives/c/WINDOWS/system32 of this computer.

#include <string>
#include <string_view>

#include "platform/base/Root.h"

namespace platform {

/// Where a Windows path lies, whether or not the file exists. Each component is found in any case; one that
/// does not exist is named as given. Names are Windows-1252 there and UTF-8 here. ".." ends at the drive's
/// root, and a path without a drive or not from the root begins at C:\ or the drive's root.
///
/// Empty for what is no place on a drive: no path at all, "\\server\share", a character that no name may
/// have.
PLATFORM_INNER std::string linuxPath(std::string_view windowsPath, const std::string& computer = root());

/// The way back, for an absolute path without links. A file outside the drives, such as a program started
/// from where it was built, shows as if it stood in C:\ itself: no Linux path ever reaches the product.
std::string windowsPath(std::string_view linuxPath);

}  // namespace platform
