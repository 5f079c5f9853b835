#pragma once
#include <afxwin.h>

namespace kiv {

/// A ring, one pixel wide. The corners between its two colours belong to the second one.
void drawEdge(CDC& dc, const CRect& area, COLORREF topAndLeft, COLORREF bottomAndRight);

}  // namespace kiv
