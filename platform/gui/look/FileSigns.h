#pragma once
#include "platform/include/wingdi.h"

namespace platform::look {

/// The small pictures of what the shell shows, 16 x 16, in this order in its list.
enum class FileSign { kDrive, kFolder, kOpenFolder, kDocument, kPrinter, kComputer, kCount };

void fileSign(HDC dc, POINT at, FileSign sign);

}  // namespace platform::look
