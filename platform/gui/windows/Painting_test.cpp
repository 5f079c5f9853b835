#include "platform/gui/windows/WindowFixture.h"

using namespace platform;

TEST_F(Windows, PaintParentsFirstAndThenChildrenFromTheBottomUp) {
  HWND window = open(300, 200);
  HWND top = add(10, 10, 50, 50), below = add(30, 30, 50, 50);
  paintIn(window, COLOR_WINDOW);
  paintIn(top, COLOR_HIGHLIGHT);
  paintIn(below, COLOR_BTNSHADOW);
  rest();
  EXPECT_EQ(colourAt(window, 5, 5), kWhite);
  EXPECT_EQ(colourAt(window, 35, 35), kBlue);
  EXPECT_EQ(colourAt(window, 65, 65), 0x808080u);
}

// Labels draw bare text over what the parent has painted, and parents paint buttons where their children lie.
TEST_F(Windows, ShareOnePictureWithTheirChildren) {
  HWND window = open(300, 200);
  HWND child = add(10, 10, 50, 50);
  on(child, WM_ERASEBKGND, [](HWND, WPARAM, LPARAM) { return TRUE; });
  paintIn(window, COLOR_WINDOW);
  rest();
  HDC dc = GetDC(child);
  BitBlt(dc, 3, 3, 1, 1, dc, 4, 4, NOTSRCCOPY);
  PatBlt(dc, 60, 60, 1, 1, BLACKNESS);  // outside
  ReleaseDC(child, dc);
  EXPECT_EQ(colourAt(window, 13, 13), 0u);
  EXPECT_EQ(colourAt(window, 70, 70), kWhite);
}

TEST_F(Windows, EraseAgainWhateverTheyPaintForAsLongAsNobodyHasErased) {
  HWND window = open(300, 200);
  HWND child = add(10, 10, 50, 50);
  int erased = 0, painted = 0;
  LRESULT answer = FALSE;
  on(window, WM_ERASEBKGND, [&](HWND, WPARAM, LPARAM) {
    ++erased;
    return answer;
  });
  note(window, WM_PAINT, [&](WPARAM, LPARAM) { ++painted; });
  rest();  // what is owed makes no message by itself: this ends
  EXPECT_EQ(std::pair(erased, painted), std::pair(1, 1));
  InvalidateRect(child, nullptr, TRUE);
  rest();
  EXPECT_EQ(erased, 1) << "a child's painting is its own affair";
  answer = TRUE;
  InvalidateRect(window, nullptr, FALSE);
  rest();
  EXPECT_EQ(erased, 2);
  InvalidateRect(window, nullptr, FALSE);
  rest();
  EXPECT_EQ(std::pair(erased, painted), std::pair(2, 3));
}

TEST_F(Windows, StayInvalidWhereTheirHandlersInvalidateThem) {
  HWND window = open(300, 200);
  std::vector<LONG> widths;
  on(window, WM_ERASEBKGND, [&](HWND, WPARAM dc, LPARAM) {
    RECT clip;
    GetClipBox(reinterpret_cast<HDC>(dc), &clip);
    widths.push_back(clip.right - clip.left);
    RECT again{0, 0, 100 - 10 * static_cast<LONG>(widths.size()), 10};
    if (widths.size() < 4) InvalidateRect(window, &again, TRUE);
    return TRUE;
  });
  rest();
  EXPECT_EQ(widths, (std::vector<LONG>{300, 90, 80, 70}));
}

TEST_F(Windows, PassErasingOnToTheirChildrenAtAnyDepth) {
  HWND outer = open(300, 200), inner = outer;
  std::vector<HWND> all;
  for (int i = 0; i < 4; ++i) all.push_back(inner = add(10, 10, 200, 100, inner));
  rest();
  int painted = 0;
  for (HWND window : all) note(window, WM_PAINT, [&](WPARAM, LPARAM) { ++painted; });
  const RECT deep{45, 45, 50, 50}, shallow{12, 12, 15, 15};
  for (auto& [area, erase, expected] : {std::tuple(deep, TRUE, 4), {shallow, TRUE, 1}, {deep, FALSE, 0}}) {
    painted = 0;
    InvalidateRect(outer, &area, erase);
    rest();
    EXPECT_EQ(painted, expected);
  }
  SetWindowLongA(all[1], GWL_STYLE, GetWindowLongA(all[1], GWL_STYLE) | static_cast<LONG>(WS_CLIPCHILDREN));
  for (auto& [window, expected] : {std::pair(all[1], 1), {outer, 4}}) {
    painted = 0;
    InvalidateRect(window, nullptr, TRUE);
    rest();
    EXPECT_EQ(painted, expected) << "it spares its children, but nobody above it does";
  }
}

// Texts on pictures are refreshed by hiding and showing them.
TEST_F(Windows, LetTheirParentPaintWhereTheyWere) {
  HWND window = open(300, 200);
  HWND child = add(10, 10, 50, 50);
  paintIn(child, COLOR_HIGHLIGHT);
  rest();
  MoveWindow(child, 100, 10, 50, 50, TRUE);
  EXPECT_EQ(colourAt(window, 110, 20), kBlue) << "at once";
  rest();
  EXPECT_EQ(colourAt(window, 20, 20), kFace);
  ShowWindow(child, SW_HIDE);
  rest();
  EXPECT_EQ(colourAt(window, 110, 20), kFace);
  HDC dc = GetDC(child);
  PatBlt(dc, 1, 1, 1, 1, BLACKNESS);
  ReleaseDC(child, dc);
  EXPECT_EQ(colourAt(window, 101, 11), kFace) << "hidden ones draw nothing";
}

TEST_F(Windows, ShowTheirIconOnTheCaption) {
  HWND window = open(200, 100, WS_POPUP | WS_VISIBLE | WS_CAPTION | WS_SYSMENU);
  rest();
  const auto isOnCaption = [&] { return colourAt(window, 10, -8) == 0xFF0000; };  // in the middle of the icon
  EXPECT_FALSE(isOnCaption());
  HICON stop = LoadIconA(nullptr, IDI_ERROR);
  EXPECT_EQ(SendMessageA(window, WM_SETICON, ICON_BIG, reinterpret_cast<LPARAM>(stop)), 0);
  rest();
  EXPECT_NE(colourAt(window, 3, -10), kBlue);
  EXPECT_TRUE(isOnCaption());
  EXPECT_EQ(SendMessageA(window, WM_GETICON, ICON_BIG, 0), reinterpret_cast<LRESULT>(stop));
}

TEST_F(Windows, KeepWhatIsPaintedWhenTheyGrow) {
  HWND window = open(100, 100);
  int painted = 0;
  on(window, WM_PAINT, [&](HWND, WPARAM, LPARAM) {
    PAINTSTRUCT paint;
    BeginPaint(window, &paint);
    FillRect(paint.hdc, &paint.rcPaint, GetSysColorBrush(painted++ ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    EndPaint(window, &paint);
    return 0;
  });
  rest();
  SetWindowPos(window, nullptr, 0, 0, 150, 100, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  rest();
  EXPECT_EQ(colourAt(window, 99, 50), kWhite);
  EXPECT_EQ(colourAt(window, 100, 50), kBlue);
  open(400, 400);
  rest();
  ShowWindow(window, SW_HIDE);
  ShowWindow(window, SW_SHOW);
  painted = 5;
  SetWindowPos(window, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
  SetWindowPos(window, HWND_TOP, 300, 300, 0, 0, SWP_NOSIZE | SWP_NOACTIVATE);
  rest();
  EXPECT_EQ(painted, 6) << "once for being shown, never for being covered or moved";
}

// A menu slides open: 20 pixels a step, without a loop, in a shape that grows with it.
TEST_F(Windows, PaintBeforeTheCallsReturnThatPromiseIt) {
  HWND below = open(400, 400);
  rest();
  int paintedBelow = 0;
  note(below, WM_PAINT, [&](WPARAM, LPARAM) { ++paintedBelow; });
  HWND menu = open(150, 0, WS_POPUP);
  HWND label = add(10, 80, 100, 17);
  paintIn(label, COLOR_HIGHLIGHT);
  std::vector<LONG> heights;
  note(menu, WM_PAINT, [&](WPARAM, LPARAM) {
    RECT all;
    GetClientRect(menu, &all);
    heights.push_back(all.bottom);
  });
  SetWindowRgn(menu, CreateRectRgn(0, 0, 0, 0), FALSE);
  ShowWindow(menu, SW_SHOW);
  for (int height : {20, 40, 60, 80, 97}) {
    MoveWindow(menu, 100, 100, 150, height, FALSE);
    SetWindowRgn(menu, CreateRectRgn(0, 0, 150, height), TRUE);
    Sleep(1);
    EXPECT_EQ(colourAt(menu, 149, height - 1), kFace);
  }
  EXPECT_EQ(heights, (std::vector<LONG>{20, 40, 60, 80, 97}));
  EXPECT_EQ(colourAt(menu, 10, 96), kBlue);
  rest();
  EXPECT_EQ(paintedBelow, 0);
}
