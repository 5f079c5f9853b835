// Progress bars and sliders.

#include <algorithm>

#include "platform/gui/look/Strokes.h"

namespace platform::look {

void progressBar(HDC dc, const RECT& area, int filledWidth) {
  thinEdge(dc, area);
  RECT rest = inside(area), filled = rest;
  // Both parts share this border, so no gap can open between them. With an area from 0 to 102 and
  // a width of 30, the highlight goes from 1 to 31 and the face from 31 to 101. A larger width
  // ends at the inner border.
  filled.right = rest.left = std::min(rest.left + filledWidth, int{rest.right});
  FillRect(dc, &filled, brush(COLOR_HIGHLIGHT));
  FillRect(dc, &rest, brush(COLOR_BTNFACE));
}

void sliderChannel(HDC dc, const RECT& area) {
  sunkenEdge(dc, area);
}

void sliderThumb(HDC dc, const RECT& area, bool isUpright, States states) {
  // As if it lay: one that points to the right is the same with x and y exchanged.
  int breadth = isUpright ? area.bottom - area.top : area.right - area.left;
  int length = isUpright ? area.right - area.left : area.bottom - area.top;
  int point = breadth / 2;
  auto line = [&](int across, int along, int size, int colour) {
    if (size <= 0) return;
    if (isUpright)
      fill(dc, area.left + along, area.top + across, 1, size, colour);
    else
      fill(dc, area.left + across, area.top + along, size, 1, colour);
  };
  for (int along = 0; along < length; ++along) {
    // The sides stay straight until the last `point` rows, then each row loses a pixel on both.
    // With breadth 11 and length 20, row 14 still has cut 0, and row 19 has cut 5 and last 5: the
    // tip is one pixel.
    int cut = std::max(0, along - (length - 1 - point)), last = breadth - 1 - cut;
    line(cut, along, last - cut, along ? COLOR_BTNFACE : COLOR_BTNHIGHLIGHT);
    if (along) line(cut, along, 1, COLOR_BTNHIGHLIGHT);
    if (along && last - 1 >= cut) line(last - 1, along, 1, COLOR_BTNSHADOW);
    // After the light side, so that the tip, where both fall on the same pixel, is dark.
    line(last, along, 1, COLOR_3DDKSHADOW);
  }
  if (!(states & kDisabled)) return;
  for (int along = 2; along < length - point; ++along)  // every second pixel pale
    for (int across = 1 + along % 2; across < breadth - 2; across += 2)
      line(across, along, 1, COLOR_BTNHIGHLIGHT);
}

void sliderTick(HDC dc, POINT at, bool isUpright) {
  constexpr int kLength = 4;
  fill(dc, at.x, at.y, isUpright ? kLength : 1, isUpright ? 1 : kLength, COLOR_BTNTEXT);
}

}  // namespace platform::look
