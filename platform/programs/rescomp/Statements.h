#pragma once
// What stands behind the name and the type of a resource, read and put into the form that programs read.

#include <string>

#include "platform/programs/rescomp/Tokens.h"

namespace rescomp {

/// BEGIN "texts", L"wide ones", 1, 2L END
std::string takeData(Tokens& tokens);

//   0, 0, 136, 100
//   STYLE WS_CHILD | WS_CAPTION   CAPTION "Select Port"   FONT 8, "MS Shell Dlg"   EXSTYLE ...   CLASS "..."
//   BEGIN
//     LTEXT "&Select a port:", -1, 26, 19, 90, 23
//     CONTROL "", 1002, "msctls_progress32", WS_BORDER, 26, 54, 79, 38
//   END
std::string takeDialog(Tokens& tokens);

//   FILEVERSION 1, 2, 3, 4   PRODUCTVERSION 1, 2, 0, 0
//   BEGIN
//     BLOCK "StringFileInfo" BEGIN BLOCK "040904E4" BEGIN VALUE "CompanyName", "Vorn" END END
//   END
std::string takeVersion(Tokens& tokens);

}  // namespace rescomp
