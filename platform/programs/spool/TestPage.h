#pragma once
#include <string>

#include "platform/include/wingdi.h"
#include "platform/include/winspool.h"

namespace platform {

/// A page that shows whether a printer does what it should: edges, letters, shapes, greys and colours. It is as large as the
/// paper; what has no room there is left out.
class TestPage {
public:
  explicit TestPage(HDC context);
  void draw(const PRINTER_INFO_2W& printer);

private:
  void fill(const RECT& area, COLORREF colour);
  /// With the height of its letters, from the one's foot to the other's head. Lengths are in hundredths of an inch.
  void write(int x, int y, int height, const std::u16string& text, int weight = FW_NORMAL);
  int dots(int hundredths) const { return hundredths * resolution_ / 100; }

  void drawFrame();
  void drawFacts(const PRINTER_INFO_2W& printer);
  void drawCircle();
  void drawGreys();
  void drawLetters();
  void drawColours();
  void drawLines(int left, int top, int side);

  const HDC context_;
  const int resolution_, width_, height_;
};

}  // namespace platform
