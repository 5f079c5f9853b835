#pragma once
#include <afxwin.h>

namespace kiv {

/// "8.5 x 11.0 in" or "210 x 297 mm", for a size in 1/300 inch and the units of dmCustomPaperUnits.
CString FormatCustomPaperSize(float width, float length, LONG units);

}  // namespace kiv
