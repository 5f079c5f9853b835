// What a window has around its client area.

#include <vector>

#include "platform/gui/look/Strokes.h"

namespace platform::look {
namespace {

constexpr int kBoxWidth = 16, kBoxHeight = 14, kBoxMargin = 2;

bool isRaised(DWORD style, DWORD extendedStyle) {
  return style & (WS_DLGFRAME | WS_THICKFRAME) || extendedStyle & WS_EX_DLGMODALFRAME;
}

/// Both colours of the bar with all between them, as one row of pixels.
void fadingBar(HDC dc, const RECT& area, int from, int to) {
  int width = area.right - area.left;
  if (width < 2) return;
  COLORREF first = GetSysColor(from), last = GetSysColor(to);
  std::vector<RGBQUAD> row(static_cast<size_t>(width));
  for (int i = 0; i < width; ++i) {
    auto mix = [&](BYTE a, BYTE b) { return static_cast<BYTE>(a + (b - a) * i / (width - 1)); };
    row[static_cast<size_t>(i)] = {mix(GetBValue(first), GetBValue(last)),
                                   mix(GetGValue(first), GetGValue(last)),
                                   mix(GetRValue(first), GetRValue(last)), 0};
  }
  BITMAPINFO info{};
  info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, 1, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
  StretchDIBits(dc, area.left, area.top, width, area.bottom - area.top, 0, 0, width, 1, row.data(), &info,
                DIB_RGB_COLORS, SRCCOPY);
}

UINT kindOf(CaptionBox box) {
  switch (box) {
    case CaptionBox::kMinimise:
      return DFCS_CAPTIONMIN;
    case CaptionBox::kMaximise:
      return DFCS_CAPTIONMAX;
    case CaptionBox::kHelp:
      return DFCS_CAPTIONHELP;
    default:
      return DFCS_CAPTIONCLOSE;
  }
}

}  // namespace

int frameWidth(DWORD style, DWORD extendedStyle) {
  int width = isRaised(style, extendedStyle) ? 3 : style & WS_BORDER ? 1 : 0;
  if (extendedStyle & WS_EX_CLIENTEDGE) width += 2;
  if (extendedStyle & WS_EX_STATICEDGE) width += 1;
  return width;
}

void windowFrame(HDC dc, const RECT& window, DWORD style, DWORD extendedStyle) {
  RECT rest = window;
  if (isRaised(style, extendedStyle)) {
    ring(dc, rest, COLOR_3DLIGHT, COLOR_3DDKSHADOW);
    ring(dc, inside(rest), COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW);
    ring(dc, inside(rest, 2), COLOR_BTNFACE, COLOR_BTNFACE);
    rest = inside(rest, 3);
  } else if (style & WS_BORDER) {
    ring(dc, rest, COLOR_WINDOWFRAME, COLOR_WINDOWFRAME);
    rest = inside(rest);
  }
  if ((style & WS_CAPTION) == WS_CAPTION) rest.top += GetSystemMetrics(SM_CYCAPTION);
  if (extendedStyle & WS_EX_CLIENTEDGE) {
    sunkenEdge(dc, rest);
    rest = inside(rest, 2);
  }
  if (extendedStyle & WS_EX_STATICEDGE) thinEdge(dc, rest);
}

void caption(HDC dc, const RECT& area, const Caption& caption) {
  RECT bar = area;
  bar.bottom = area.bottom - 1;
  fill(dc, area.left, bar.bottom, area.right - area.left, 1, COLOR_BTNFACE);
  if (caption.isActive)
    fadingBar(dc, bar, COLOR_ACTIVECAPTION, COLOR_GRADIENTACTIVECAPTION);
  else
    fadingBar(dc, bar, COLOR_INACTIVECAPTION, COLOR_GRADIENTINACTIVECAPTION);
  RECT title{bar.left + 3, bar.top + 2, bar.right, bar.bottom};
  if (caption.icon) {
    const int size = GetSystemMetrics(SM_CXSMICON);
    DrawIconEx(dc, bar.left + kBoxMargin, bar.top + 1, caption.icon, size, size, 0, nullptr, DI_NORMAL);
    title.left += size + kBoxMargin;
  }
  for (auto box : {CaptionBox::kClose, CaptionBox::kMaximise, CaptionBox::kMinimise, CaptionBox::kHelp}) {
    RECT place = captionBox(area, box, caption.style, caption.extendedStyle);
    if (place.left == place.right) continue;
    title.right = place.left - kBoxMargin;
    bool isOff = box == CaptionBox::kClose && !caption.canClose;
    captionButton(dc, place, kindOf(box), (isOff ? kDisabled : 0) | (caption.pressed == box ? kPressed : 0));
  }
  HGDIOBJ oldFont = SelectObject(dc, font(true));
  COLORREF oldColour =
      SetTextColor(dc, GetSysColor(caption.isActive ? COLOR_CAPTIONTEXT : COLOR_INACTIVECAPTIONTEXT));
  text(dc, title, caption.title, DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
  SetTextColor(dc, oldColour);
  SelectObject(dc, oldFont);
}

RECT captionBox(const RECT& area, CaptionBox box, DWORD style, DWORD extendedStyle) {
  // From the right: close, a gap, then either both that change the window's size, or help.
  int right = area.right - kBoxMargin;
  auto place = [&](CaptionBox next, bool isThere, int gap) {
    if (!isThere) return false;
    right -= gap + kBoxWidth;
    return next == box;
  };
  bool canMinimise = style & WS_MINIMIZEBOX, canMaximise = style & WS_MAXIMIZEBOX;
  bool isFound =
      style & WS_SYSMENU &&
      (place(CaptionBox::kClose, true, 0) || place(CaptionBox::kMaximise, canMaximise, kBoxMargin) ||
       place(CaptionBox::kMinimise, canMinimise, canMaximise ? 0 : kBoxMargin) ||
       place(CaptionBox::kHelp, extendedStyle & WS_EX_CONTEXTHELP && !canMinimise && !canMaximise,
             kBoxMargin));
  if (!isFound) return {};
  return {right, area.top + kBoxMargin, right + kBoxWidth, area.top + kBoxMargin + kBoxHeight};
}

void captionButton(HDC dc, const RECT& area, UINT kind, States states) {
  button(dc, area, states & kPressed);
  RECT place = states & kPressed ? moved(area, 1, 1) : area;
  auto sign = [&](int x, int y, std::initializer_list<std::string_view> rows) {
    POINT at{place.left + x, place.top + y};
    if (states & kDisabled)
      engravedSprite(dc, at, rows);
    else
      sprite(dc, at, rows);
  };
  if (kind == DFCS_CAPTIONMIN) return sign(4, 9, {"######", "######"});
  if (kind == DFCS_CAPTIONMAX)
    return sign(3, 2,
                {"#########", "#########", "#       #", "#       #", "#       #", "#       #", "#       #",
                 "#       #", "#########"});
  if (kind == DFCS_CAPTIONRESTORE)
    return sign(3, 2,
                {"  ######", "  ######", "  #    #", "###### #", "###### #", "#    ###", "#    #", "#    #",
                 "######"});
  if (kind == DFCS_CAPTIONHELP)
    return sign(5, 2, {" #### ", "##  ##", "##  ##", "   ## ", "  ##  ", "  ##  ", "", "  ##  ", "  ##  "});
  sign(4, 3, {"##    ##", " ##  ##", "  ####", "   ##", "  ####", " ##  ##", "##    ##"});
}

}  // namespace platform::look
