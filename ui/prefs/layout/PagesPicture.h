#pragma once
#include <windows.h>

namespace kiv {

/// The small picture of 2, 3, 4 or 8 pages on a sheet; 0 for any other number.
UINT getPagesPicture(LONG pages, bool isPortrait, bool hasBorders);

}  // namespace kiv
