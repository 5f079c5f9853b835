#pragma once
#include <string>

#include "platform/include/wingdi.h"
#include "platform/include/winspool.h"

namespace platform {

/// A page that shows whether a printer does what it should: edges, letters, shapes, greys and colours. It fits any
/// paper: what has no room there is smaller, or left out.
class TestPage {
public:
  explicit TestPage(HDC context);
  void draw(const PRINTER_INFO_2W& printer);

private:
  void fill(const RECT& area, COLORREF colour);
  /// With the height of its letters, from the one's foot to the other's head. Lengths are in hundredths of an inch
  /// on a large page.
  void write(int x, int y, int height, const std::u16string& text, int weight = FW_NORMAL);
  int dots(int hundredths) const { return static_cast<int>(hundredths * unit_); }

  void drawFrame();
  void drawFacts(const PRINTER_INFO_2W& printer);
  void drawCircle();
  void drawGreys();
  void drawLetters();
  void drawColours();
  void drawLines(int left, int top, int side);

  const HDC context_;
  const int resolution_, width_, height_;
  const double unit_;  // a hundredth of an inch, in dots, or less
};

}  // namespace platform
