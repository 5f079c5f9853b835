#include <algorithm>

#include "platform/gui/look/Strokes.h"

namespace platform::look {
namespace {

int colourOf(char letter, int ink, int paper) {
  switch (letter) {
    case 'W':
      return COLOR_BTNHIGHLIGHT;
    case 'g':
      return COLOR_BTNSHADOW;
    case 'D':
      return COLOR_3DDKSHADOW;
    case '-':
      return COLOR_BTNFACE;
    case 'r':
      return kSignRed;
    case 'm':
      return kSignDarkRed;
    case 'y':
      return kSignYellow;
    case 'b':
      return kSignBlue;
    case 'P':
      return paper;
    default:
      return ink;
  }
}

void drawText(HDC dc, RECT area, std::string_view text, UINT format, int by) {
  area = moved(area, by, by);
  DrawTextA(dc, text.data(), static_cast<int>(text.size()), &area, format);
}

}  // namespace

void sprite(HDC dc, POINT at, std::initializer_list<std::string_view> rows, int ink, int paper) {
  int y = at.y;
  for (std::string_view row : rows) {
    for (size_t begin = 0, end; begin < row.size(); begin = end) {
      end = std::min(row.find_first_not_of(row[begin], begin), row.size());
      if (row[begin] != ' ')
        fill(dc, at.x + static_cast<int>(begin), y, static_cast<int>(end - begin), 1,
             colourOf(row[begin], ink, paper));
    }
    ++y;
  }
}

void engravedSprite(HDC dc, POINT at, std::initializer_list<std::string_view> rows) {
  sprite(dc, {at.x + 1, at.y + 1}, rows, COLOR_BTNHIGHLIGHT);
  sprite(dc, at, rows, COLOR_GRAYTEXT);
}

void text(HDC dc, const RECT& area, std::string_view text, UINT format, States states) {
  int oldMode = SetBkMode(dc, TRANSPARENT);
  if (states & kDisabled) {
    COLORREF oldColour = SetTextColor(dc, GetSysColor(COLOR_BTNHIGHLIGHT));
    drawText(dc, area, text, format, 1);
    SetTextColor(dc, GetSysColor(COLOR_GRAYTEXT));
    drawText(dc, area, text, format, 0);
    SetTextColor(dc, oldColour);
  } else {
    drawText(dc, area, text, format, 0);
  }
  SetBkMode(dc, oldMode);
}

void markedText(HDC dc, const RECT& area, std::string_view letters) {
  FillRect(dc, &area, brush(COLOR_HIGHLIGHT));
  COLORREF oldColour = SetTextColor(dc, GetSysColor(COLOR_HIGHLIGHTTEXT));
  text(dc, area, letters, DT_SINGLELINE | DT_NOPREFIX | DT_NOCLIP);
  SetTextColor(dc, oldColour);
}

void caret(HDC dc, int x, int top, int height) {
  fill(dc, x, top, 1, height, COLOR_WINDOWTEXT);
}

SIZE textSize(HDC dc, std::string_view text, UINT format) {
  RECT area{};
  DrawTextA(dc, text.data(), static_cast<int>(text.size()), &area, format | DT_CALCRECT);
  return {area.right, area.bottom};
}

void focus(HDC dc, const RECT& area) {
  DrawFocusRect(dc, &area);
}

void arrow(HDC dc, const RECT& area, Way way, States states) {
  bool isUpright = way == Way::kUp || way == Way::kDown;
  int width = area.right - area.left, height = area.bottom - area.top;
  // Small buttons have a smaller arrow.
  bool isSmall = (isUpright ? height : width) < 14;
  int length = isSmall ? 3 : 4, breadth = isSmall ? 5 : 7;
  POINT at{area.left + (width - (isUpright ? breadth : length - 1)) / 2,
           area.top + (height - (isUpright ? length - 1 : breadth)) / 2};
  auto draw = [&](int by, int colour) {
    for (int i = 0; i < length; ++i) {
      int along = way == Way::kUp || way == Way::kLeft ? length - 1 - i : i;
      int line = breadth - 2 * i;
      if (isUpright)
        fill(dc, at.x + i + by, at.y + along + by, line, 1, colour);
      else
        fill(dc, at.x + along + by, at.y + i + by, 1, line, colour);
    }
  };
  if (states & kDisabled) draw(1, COLOR_BTNHIGHLIGHT);
  draw(0, states & kDisabled ? COLOR_GRAYTEXT : COLOR_BTNTEXT);
}

}  // namespace platform::look
