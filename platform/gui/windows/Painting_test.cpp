#include "platform/gui/windows/WindowFixture.h"

using namespace platform;

TEST_F(Windows, PaintAndAreClicked) {
  open(300, 200);
  HWND child = add(10, 20, 50, 30);
  std::string log;
  on(child, WM_PAINT, [&](HWND window, WPARAM, LPARAM) {
    PAINTSTRUCT paint;
    HDC dc = BeginPaint(window, &paint);
    RECT all{0, 0, 50, 30};
    FillRect(dc, &all, GetSysColorBrush(COLOR_HIGHLIGHT));
    EndPaint(window, &paint);
    return 0;
  });
  on(child, WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM where) {
    log = std::to_string(LOWORD(where)) + " " + std::to_string(HIWORD(where));
    return 0;
  });
  rest();
  EXPECT_EQ(colourAt(child, 0, 0), 0x0A246Au);
  EXPECT_EQ(colourAt(child, 49, 29), 0x0A246Au);
  EXPECT_EQ(colourAt(child, 50, 30), 0xD4D0C8u);
  press(child, 7, 8);
  EXPECT_EQ(log, "7 8");
}
