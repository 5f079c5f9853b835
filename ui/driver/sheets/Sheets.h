#pragma once
#include <compstui.h>
#include <winddiui.h>

namespace kiv {

// What the common sheet asks the driver: see compstui.h. They answer 0 or less when they cannot.

/// Settings of a document. Without a sheet they are only changed as the header says.
LONG serveDocumentSheet(PROPSHEETUI_INFO* sheet, LPARAM parameter);
/// What belongs to the printer itself.
LONG serveDeviceSheet(PROPSHEETUI_INFO* sheet, LPARAM parameter);

/// Shows a sheet of one of these functions. Below 0 when it cannot; else its result.
LONG showSheet(HWND owner, PFNPROPSHEETUI pages, LPARAM header);

}  // namespace kiv
