// The one table of colours and sizes.

#include <array>
#include <cstring>

#include "platform/base/Immortal.h"
#include "platform/gui/gdi/DeviceContext.h"
#include "platform/gui/look/Strokes.h"
#include "platform/gui/screen/Screens.h"

namespace platform::look {
namespace {

// For colours the value is 0xRRGGBB, for sizes it is in pixels.
struct Entry {
  int number;
  DWORD value;
};

/// Written as people read them: red first.
constexpr Entry kColours[] = {
    {COLOR_SCROLLBAR, 0xD4D0C8},
    {COLOR_BACKGROUND, 0x3A6EA5},
    {COLOR_ACTIVECAPTION, 0x0A246A},
    {COLOR_INACTIVECAPTION, 0x808080},
    {COLOR_MENU, 0xD4D0C8},
    {COLOR_WINDOW, 0xFFFFFF},
    {COLOR_WINDOWFRAME, 0x000000},
    {COLOR_MENUTEXT, 0x000000},
    {COLOR_WINDOWTEXT, 0x000000},
    {COLOR_CAPTIONTEXT, 0xFFFFFF},
    {COLOR_ACTIVEBORDER, 0xD4D0C8},
    {COLOR_INACTIVEBORDER, 0xD4D0C8},
    {COLOR_APPWORKSPACE, 0x808080},
    {COLOR_HIGHLIGHT, 0x0A246A},
    {COLOR_HIGHLIGHTTEXT, 0xFFFFFF},
    {COLOR_BTNFACE, 0xD4D0C8},
    {COLOR_BTNSHADOW, 0x808080},
    {COLOR_GRAYTEXT, 0x808080},
    {COLOR_BTNTEXT, 0x000000},
    {COLOR_INACTIVECAPTIONTEXT, 0xD4D0C8},
    {COLOR_BTNHIGHLIGHT, 0xFFFFFF},
    {COLOR_3DDKSHADOW, 0x404040},
    {COLOR_3DLIGHT, 0xD4D0C8},
    {COLOR_INFOTEXT, 0x000000},
    {COLOR_INFOBK, 0xFFFFE1},
    {COLOR_HOTLIGHT, 0x000080},
    {COLOR_GRADIENTACTIVECAPTION, 0xA6CAF0},
    {COLOR_GRADIENTINACTIVECAPTION, 0xC0C0C0},
    {kSignRed, 0xFF0000},
    {kSignDarkRed, 0x800000},
    {kSignYellow, 0xFFFF00},
    {kSignBlue, 0x0000C0},
};

// The screen's own size is not here, as GetSystemMetrics takes it from the monitors.
constexpr Entry kSizes[] = {
    {SM_CXVSCROLL, 16},   {SM_CYHSCROLL, 16},   {SM_CYVSCROLL, 16},    {SM_CXHSCROLL, 16},
    {SM_CYCAPTION, 19},   {SM_CXBORDER, 1},     {SM_CYBORDER, 1},      {SM_CXDLGFRAME, 3},
    {SM_CYDLGFRAME, 3},   {SM_CXFRAME, 3},      {SM_CYFRAME, 3},       {SM_CXICON, 32},
    {SM_CYICON, 32},      {SM_CXCURSOR, 32},    {SM_CYCURSOR, 32},     {SM_CYMENU, kMenuRow},
    {SM_CXSIZE, 18},      {SM_CYSIZE, 18},      {SM_CXDOUBLECLK, 4},   {SM_CYDOUBLECLK, 4},
    {SM_CXEDGE, 2},       {SM_CYEDGE, 2},       {SM_CXSMICON, 16},     {SM_CYSMICON, 16},
    {SM_CXMENUSIZE, 18},  {SM_CYMENUSIZE, 18},  {SM_CXMINIMIZED, 160}, {SM_CYMINIMIZED, 24},
    {SM_CXMENUCHECK, 13}, {SM_CYMENUCHECK, 13},
};

template <size_t count>
DWORD valueOf(const Entry (&table)[count], int number) {
  // A number that the table lacks gives 0, which callers cannot tell from an entry of 0: as a
  // colour it is black, as a size nothing.
  for (auto& entry : table)
    if (entry.number == number) return entry.value;
  return 0;
}

/// What everybody shares and nobody can delete.
struct Stock {
  // The index is the colour's number, so there are 68 places, up to kSignBlue at 67. Numbers that
  // kColours leaves out, such as those between the system's colours and 64, stay null.
  std::array<HBRUSH, kSignBlue + 1> brushes{};
  HFONT fonts[2];

  Stock() {
    for (auto [number, value] : kColours) {
      // RGB takes the low byte of each argument. 0x0A246A gives red 0x0A, green 0x24 and blue
      // 0x6A, which a COLORREF holds the other way round, as 0x6A240A.
      brushes[static_cast<size_t>(number)] = CreateSolidBrush(RGB(value >> 16, value >> 8, value));
      gdi::makeStock(brushes[static_cast<size_t>(number)]);
    }
    for (bool isBold : {false, true}) {
      LOGFONTA description{};
      // Negative means the height of the letters themselves, 11 pixels, and not that of the whole
      // cell.
      description.lfHeight = -11;
      description.lfWeight = isBold ? FW_BOLD : FW_NORMAL;
      strcpy(description.lfFaceName, "MS Shell Dlg");
      // The bool is the index: 0 is normal, 1 is bold. font() relies on it.
      fonts[isBold] = CreateFontIndirectA(&description);
      gdi::makeStock(fonts[isBold]);
    }
  }
};

}  // namespace

HBRUSH brush(int colour) {
  auto& brushes = immortal<Stock>().brushes;
  // Null for a number out of range and for a gap in the table, so callers with numbers of their
  // own get no stray handle.
  return colour >= 0 && colour < static_cast<int>(brushes.size()) ? brushes[static_cast<size_t>(colour)]
                                                                  : nullptr;
}

HFONT font(bool isBold) {
  return immortal<Stock>().fonts[isBold];
}

HBRUSH paper(HDC dc, UINT message) {
  bool isField = message == WM_CTLCOLOREDIT || message == WM_CTLCOLORLISTBOX;
  int colour = isField ? COLOR_WINDOW : message == WM_CTLCOLORSCROLLBAR ? COLOR_SCROLLBAR : COLOR_BTNFACE;
  SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
  // Letters are painted with the background colour behind them. It has to be that of the returned
  // brush, or each text would stand in a box of another colour.
  SetBkColor(dc, GetSysColor(colour));
  return brush(colour);
}

}  // namespace platform::look

using namespace platform::look;

COLORREF WINAPI GetSysColor(int which) {
  // Turns red-first into a COLORREF just as Stock does, so that a colour and its brush agree. The
  // sign colours from 64 on are answered, too.
  DWORD value = valueOf(kColours, which);
  return RGB(value >> 16, value >> 8, value);
}

// This is the shared handle that brush() gives, and null for an unknown number, where GetSysColor
// says black.
HBRUSH WINAPI GetSysColorBrush(int which) {
  return brush(which);
}

int WINAPI GetSystemMetrics(int which) {
  // The first monitor counts as the screen. front() needs at least one in the list.
  if (which == SM_CXSCREEN) return platform::screen::monitors().front().area.width();
  if (which == SM_CYSCREEN) return platform::screen::monitors().front().area.height();
  return static_cast<int>(valueOf(kSizes, which));
}
