#pragma once
// One picture in three scales: pixels of the image, pixels of the canvas that shows it, and inches on the glass. And
// the rectangle on the canvas that people drag to say which part to scan.

#include <afxwin.h>

#include "ui/scan/ScanCore.h"

namespace kiv {

/// In dots per inch.
struct Resolution {
  double x = 75, y = 75;

  /// 75 where the header has none.
  static Resolution of(const BITMAPINFOHEADER& header);
};

// ---- image to canvas ------------------------------------------------------------------------------------

/// How long so many pixels of an image are on the canvas: pages of 75, 150 and 300 dpi fill it.
int DrawnLength(int pixels, double resolution);

/// The canvas in the eyes of those who place rectangles on it.
constexpr CSize canvasOf(CSize page) {
  return {page.cx + 70, page.cy + 20};
}

/// A crop of an image, counted from above, that shows the area.
CRect MapCropToCanvas(const RECT& crop, const Resolution& resolution, const ScanInfo::Area& area,
                      CSize canvas);
/// The same for a region of a preview, which has 75 dpi.
CRect MapRegionToCanvas(const RECT& region, const ScanInfo::Area& area, CSize canvas);
/// A region of a preview, counted from above.
ScanInfo::Area RegionInInches(const RECT& region);

// ---- canvas to glass ------------------------------------------------------------------------------------

constexpr ScanInfo::Area kPage{0, 0, 8.5, 11};

/// The canvas is the control with its frame. Right and bottom belong to the rectangle.
ScanInfo::Area RectInInches(const RECT& rect, CSize canvas);
/// With one decimal place, halves away from zero.
float RoundToTenth(float value);
/// As the fields show it: "0" or "2.5".
CString TextOfInches(float value);

// ---- dragging -------------------------------------------------------------------------------------------

/// Where the pointer is at a rectangle, and so what it drags.
enum class Hit {
  kOutside,
  kLeft,
  kRight,
  kTop,
  kBottom,
  kTopLeft,
  kTopRight,
  kBottomRight,
  kBottomLeft,
  kInside
};

/// Edges are hit along their whole lines, far beyond the corners, too.
Hit HitTest(const RECT& rect, POINT pointer);

struct Drag {
  Hit hit;
  POINT press, last;
};
/// The rectangle after the pointer has moved, which has to be on the canvas. `canvas` is the control with its frame, in
/// coordinates of what lies in it.
CRect DragRect(const RECT& rect, const Drag& drag, POINT pointer, const RECT& canvas);
/// Where on the canvas the pointer is, or would be.
CPoint ClampToCanvas(POINT pointer, const RECT& canvas);

}  // namespace kiv
