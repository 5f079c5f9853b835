#pragma once
#include <afxwin.h>

namespace kiv {

/// The text, cut and with "..." behind it when it does not fit in that width with the font that is selected. One
/// character always stays.
CString FitText(CDC& dc, const CString& text, int width);

}  // namespace kiv
