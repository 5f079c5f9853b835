// The programs of these stories, each in a process of its own.

#include "framework/base/StringBuilder.h"
#include "platform/computer/Bytes.h"
#include "platform/computer/TestProgram.h"
#include "tests/driver/drawings.h"

namespace kiv {
namespace {

using platform::bytesOf;

/// Two black bars on the first page; two red lines, cut off at 60, and a small photo on the second one.
TEST_PROGRAM(drawsTwoPages) {
  Drawing drawing;
  if (!drawing.start(words.size() > 1 ? toWideString(words[1]).c_str() : nullptr)) return 1;
  bool isDone = drawing.page([&] {
    drawing.fill(100, 200, 300, 50);
    drawing.fill(100, 300, 300, 50);
  });
  isDone &= drawing.page([&] {
    const HRGN clip = CreateRectRgn(0, 0, 60, 1000);
    SelectClipRgn(drawing, clip);
    DeleteObject(clip);
    const HGDIOBJ before = SelectObject(drawing, CreatePen(PS_SOLID, 0, RGB(255, 0, 0)));
    for (int y : {20, 40}) {
      MoveToEx(drawing, 10, y, nullptr);
      LineTo(drawing, 110, y);
    }
    DeleteObject(SelectObject(drawing, before));
    SelectClipRgn(drawing, nullptr);
    const std::string row = bytesOf("FF*15 00 00 FF 00 00 FF 00 00 FF"), rows = row + row;
    const BITMAPINFO info{{sizeof(BITMAPINFOHEADER), 8, 2, 1, 24, BI_RGB, 0, 0, 0, 0, 0}, {}};
    SetDIBitsToDevice(drawing, 500, 600, 8, 2, 0, 0, 0, 2, rows.data(), &info, DIB_RGB_COLORS);
  });
  return isDone && drawing.end() ? 0 : 2;
}

/// One black bar on each page: at 100, 200, 300...
bool drawBars(Drawing& drawing, int first, int last) {
  bool isDone = true;
  for (int page = first; page <= last; ++page)
    isDone &= drawing.page([&] { drawing.fill(100, 100 * page, 300, 50); });
  return isDone;
}

TEST_PROGRAM(turnsThePaper) {
  Drawing drawing;
  if (!drawing.start() || !drawBars(drawing, 2, 2)) return 1;
  DEVMODEW landscape = wish(DM_ORIENTATION);
  landscape.dmOrientation = DMORIENT_LANDSCAPE;
  return ResetDCW(drawing, &landscape) && drawBars(drawing, 2, 2) && drawing.end() ? 0 : 2;
}

/// With a word, the program changes its mind behind the first page.
TEST_PROGRAM(drawsOnBothSides) {
  DEVMODEW settings = wish(DM_DUPLEX);
  settings.dmDuplex = DMDUP_VERTICAL;
  Drawing drawing(&settings);
  if (!drawing.start() || !drawBars(drawing, 1, 1)) return 1;
  settings.dmDuplex = DMDUP_SIMPLEX;
  if (words.size() > 1 && !ResetDCW(drawing, &settings)) return 2;
  return drawBars(drawing, 2, 3) && drawing.end() ? 0 : 3;
}

/// So many pages of noise: nothing makes them smaller.
TEST_PROGRAM(drawsPhotos) {
  const Noise noise(600, 300);
  Drawing drawing;
  bool isDone = drawing.start();
  for (int page = 0; isDone && page < std::stoi(words[1]); ++page)
    isDone = drawing.page([&] { noise.draw(drawing, 100, 100); });
  return isDone && drawing.end() ? 0 : 1;
}

}  // namespace
}  // namespace kiv
