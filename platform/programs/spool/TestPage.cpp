#include "platform/programs/spool/TestPage.h"

#include <algorithm>
#include <cstdio>

#include "platform/include/winbase.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// Hundredths of an inch, like all that has no other unit.
constexpr int kLeast = 795;  // that the page needs in each direction: on smaller paper all of it is smaller
constexpr int kMargin = 100, kTop = 80, kFacts = 215, kGreys = 440, kLetters = 560;

/// Selected as long as it lives.
class Selected {
public:
  Selected(HDC context, HGDIOBJ object) : context_(context), before_(SelectObject(context, object)) {}
  ~Selected() { DeleteObject(SelectObject(context_, before_)); }
  Selected(const Selected&) = delete;
  Selected& operator=(const Selected&) = delete;

private:
  const HDC context_;
  const HGDIOBJ before_;
};

template <class... Values>
std::u16string print(const char* format, Values... values) {
  char text[100];
  snprintf(text, sizeof text, format, values...);
  return toUtf16(text);
}

std::u16string getComputer() {
  char name[MAX_COMPUTERNAME_LENGTH + 1] = "";
  DWORD size = sizeof name;
  GetComputerNameA(name, &size);
  return toUtf16(name);
}

std::u16string getTime() {
  constexpr const char* kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                     "July",    "August",   "September", "October", "November", "December"};
  SYSTEMTIME now;
  GetLocalTime(&now);
  return print("%d %s %d, %d:%02d", now.wDay, kMonths[now.wMonth - 1], now.wYear, now.wHour, now.wMinute);
}

}  // namespace

TestPage::TestPage(HDC context)
    : context_(context),
      resolution_(GetDeviceCaps(context, LOGPIXELSX)),
      width_(GetDeviceCaps(context, HORZRES)),
      height_(GetDeviceCaps(context, VERTRES)),
      unit_(std::min({resolution_ / 100.0, width_ / 1.0 / kLeast, height_ / 1.0 / kLeast})) {}

void TestPage::draw(const PRINTER_INFO_2W& printer) {
  SetBkMode(context_, TRANSPARENT);
  SetTextAlign(context_, TA_BASELINE);
  drawFrame();
  write(kMargin, kTop + 36, 36, u"Test page", FW_BOLD);
  write(kMargin, kTop + 70, 13, u"All is well between the programs and the paper.");
  drawFacts(printer);
  drawCircle();
  drawGreys();
  drawLetters();
  drawColours();
}

void TestPage::fill(const RECT& area, COLORREF colour) {
  const Selected brush(context_, CreateSolidBrush(colour));
  PatBlt(context_, area.left, area.top, area.right - area.left, area.bottom - area.top, PATCOPY);
}

void TestPage::write(int x, int y, int height, const std::u16string& text, int weight) {
  LOGFONTW description{};
  description.lfHeight = -dots(height) * 7 / 5;  // capitals take about 5/7 of it
  description.lfWeight = weight;
  std::u16string(u"Arial").copy(description.lfFaceName, LF_FACESIZE - 1);
  const Selected font(context_, CreateFontIndirectW(&description));
  TextOutW(context_, dots(x), dots(y), text.c_str(), static_cast<int>(text.size()));
}

/// Along the edges of what can be printed on: who misses a side has other paper than the printer thinks.
void TestPage::drawFrame() {
  const int line = std::max(dots(1), 1);
  fill({0, 0, width_, line}, 0);
  fill({0, height_ - line, width_, height_}, 0);
  fill({0, 0, line, height_}, 0);
  fill({width_ - line, 0, width_, height_}, 0);
}

void TestPage::drawFacts(const PRINTER_INFO_2W& printer) {
  const double width = 1.0 * GetDeviceCaps(context_, PHYSICALWIDTH) / resolution_,
               height = 1.0 * GetDeviceCaps(context_, PHYSICALHEIGHT) / resolution_;
  const std::pair<const char16_t*, std::u16string> kFacts_[] = {
      {u"Printer", printer.pPrinterName},
      {u"Computer", getComputer()},
      {u"Driver", printer.pDriverName},
      {u"Port", printer.pPortName},
      {u"Resolution", print("%d dots per inch", resolution_)},
      {u"Paper", print("%.4g x %.4g inches", width, height)},
      {u"Time", getTime()},
  };
  int y = kFacts;
  for (const auto& [name, value] : kFacts_) {
    write(kMargin, y, 11, name, FW_BOLD);
    write(kMargin + 110, y, 11, value);
    y += 25;
  }
}

/// An inch and a half wide on a large page, if the printer keeps its measures.
void TestPage::drawCircle() {
  const int radius = dots(75), x = width_ - dots(kMargin) - radius, y = dots(kFacts - 11) + radius;
  const Selected brush(context_, GetStockObject(NULL_BRUSH));
  {
    const Selected pen(context_, CreatePen(PS_SOLID, std::max(dots(2), 1), 0));
    Ellipse(context_, x - radius, y - radius, x + radius, y + radius);
  }
  const Selected pen(context_, CreatePen(PS_SOLID, 1, 0));
  MoveToEx(context_, x - radius, y, nullptr);
  LineTo(context_, x + radius, y);
  MoveToEx(context_, x, y - radius, nullptr);
  LineTo(context_, x, y + radius);
}

void TestPage::drawGreys() {
  constexpr int kSteps = 32;
  const int left = dots(kMargin), width = width_ - 2 * left, top = dots(kGreys), bottom = top + dots(50);
  if (bottom + dots(25) > height_ - dots(200)) return;
  for (int i = 0; i < kSteps; ++i) {
    const auto grey = static_cast<DWORD>(i * 255 / (kSteps - 1));
    fill({left + i * width / kSteps, top, left + (i + 1) * width / kSteps, bottom}, RGB(grey, grey, grey));
  }
  const Selected inside(context_, GetStockObject(NULL_BRUSH));
  Rectangle(context_, left, top, left + width, bottom);  // the last one is white
}

void TestPage::drawLetters() {
  int y = kLetters;
  for (int points : {6, 8, 10, 12, 16, 24}) {
    const int height = points;  // of capitals: 1/72 inch times 5/7 is about 1/100
    y += height;
    if (dots(y + 25) > height_ - dots(200)) return;
    write(kMargin, y, height,
          print("%.2g points: sharp from A to z, from 0 to 9", points * unit_ * 100 / resolution_));
    y += height + 4;
  }
}

void TestPage::drawColours() {
  constexpr COLORREF kColours[] = {RGB(0, 0, 0),     RGB(255, 0, 0),   RGB(0, 255, 0),   RGB(0, 0, 255),
                                   RGB(0, 255, 255), RGB(255, 0, 255), RGB(255, 255, 0), RGB(128, 128, 128)};
  const int side = dots(50), top = height_ - dots(200);
  int left = dots(100);
  for (COLORREF colour : kColours) {
    fill({left, top, left + side, top + side}, colour);
    left += side;
  }
  drawLines(left + side, top, side);
}

/// As thin as it can print, and wider ones.
void TestPage::drawLines(int left, int top, int side) {
  for (int width : {1, 2, 4}) {
    if (left + side > width_) return;
    for (int x = 0; x < side; x += 2 * width) fill({left + x, top, left + x + width, top + side}, 0);
    left += side;
  }
}

}  // namespace platform
