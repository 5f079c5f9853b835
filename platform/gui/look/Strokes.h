#pragma once
// The few steps from which all of the look is drawn. For this room alone.

#include <initializer_list>

#include "platform/gui/look/Look.h"

namespace platform::look {

/// Colours that only signs have, behind the system's own.
enum SignColour { kSignRed = 64, kSignDarkRed, kSignYellow, kSignBlue };

inline void fill(HDC dc, int left, int top, int width, int height, int colour) {
  RECT area{left, top, left + width, top + height};
  FillRect(dc, &area, brush(colour));
}

inline RECT inside(const RECT& area, int by = 1) {
  return {area.left + by, area.top + by, area.right - by, area.bottom - by};
}
inline RECT moved(const RECT& area, int x, int y) {
  return {area.left + x, area.top + y, area.right + x, area.bottom + y};
}

/// A picture made of letters. A blank leaves what is there, the others are colours:
///
///     # `ink`   W white   g grey   D dark grey   - face
///     r red   m dark red   y yellow   b blue   P `paper`
void sprite(HDC dc, POINT at, std::initializer_list<std::string_view> rows, int ink = COLOR_BTNTEXT,
            int paper = COLOR_WINDOW);
/// The same in grey over white, as disabled texts are.
void engravedSprite(HDC dc, POINT at, std::initializer_list<std::string_view> rows);

}  // namespace platform::look
