#include "ui/util/offered/CColourPopup.h"

#include <commdlg.h>

#include <algorithm>
#include <vector>

#include "ui/util/controls/freeAreaOf.h"
#include "ui/util/offered/ColourMessage.h"

namespace kiv {
namespace {

constexpr int kColumns = 8, kBox = 18;

constexpr struct {
  const char* name;
  COLORREF colour;
} kColours[] = {{"Black", RGB(0, 0, 0)},
                {"Brown", RGB(165, 42, 0)},
                {"Dark Olive Green", RGB(0, 64, 64)},
                {"Dark Green", RGB(0, 85, 0)},
                {"Dark Teal", RGB(0, 0, 94)},
                {"Dark blue", RGB(0, 0, 139)},
                {"Indigo", RGB(75, 0, 130)},
                {"Dark grey", RGB(40, 40, 40)},
                {"Dark red", RGB(139, 0, 0)},
                {"Orange", RGB(255, 104, 32)},
                {"Dark yellow", RGB(139, 139, 0)},
                {"Green", RGB(0, 147, 0)},
                {"Teal", RGB(56, 142, 142)},
                {"Blue", RGB(0, 0, 255)},
                {"Blue-grey", RGB(123, 123, 192)},
                {"Grey - 40", RGB(102, 102, 102)},
                {"Red", RGB(255, 0, 0)},
                {"Light orange", RGB(255, 173, 91)},
                {"Lime", RGB(50, 205, 50)},
                {"Sea green", RGB(60, 179, 113)},
                {"Aqua", RGB(127, 255, 212)},
                {"Light blue", RGB(125, 158, 192)},
                {"Violet", RGB(128, 0, 128)},
                {"Grey - 50", RGB(127, 127, 127)},
                {"Pink", RGB(255, 192, 203)},
                {"Gold", RGB(255, 215, 0)},
                {"Yellow", RGB(255, 255, 0)},
                {"Bright green", RGB(0, 255, 0)},
                {"Turquoise", RGB(64, 224, 208)},
                {"Skyblue", RGB(192, 255, 255)},
                {"Plum", RGB(72, 0, 72)},
                {"Light grey", RGB(192, 192, 192)},
                {"Rose", RGB(255, 228, 225)},
                {"Tan", RGB(210, 180, 140)},
                {"Light yellow", RGB(255, 255, 224)},
                {"Pale green ", RGB(152, 251, 152)},
                {"Pale turquoise", RGB(175, 238, 238)},
                {"Pale blue", RGB(104, 131, 139)},
                {"Lavender", RGB(230, 230, 250)},
                {"White", RGB(255, 255, 255)}};
constexpr int kCount = std::size(kColours);
constexpr int kRows = (kCount + kColumns - 1) / kColumns;

int margin() {
  return GetSystemMetrics(SM_CXEDGE);
}

}  // namespace

BEGIN_MESSAGE_MAP(CColourPopup, CWnd)
  ON_WM_PAINT()
  ON_WM_MOUSEMOVE()
  ON_WM_LBUTTONDOWN()
  ON_WM_LBUTTONUP()
  ON_WM_KEYDOWN()
  ON_WM_KILLFOCUS()
  ON_WM_QUERYNEWPALETTE()
  ON_WM_PALETTECHANGED()
  ON_MESSAGE(WM_ACTIVATEAPP, &CColourPopup::OnActivateApp)
END_MESSAGE_MAP()

CColourPopup::CColourPopup() {
  constexpr WORD kVersion = 0x300;
  std::vector<char> description(sizeof(LOGPALETTE) + kCount * sizeof(PALETTEENTRY));
  auto& palette = *reinterpret_cast<LOGPALETTE*>(description.data());
  palette.palVersion = kVersion;
  palette.palNumEntries = kCount;
  for (int i = 0; i < kCount; ++i) {
    const COLORREF colour = kColours[i].colour;
    palette.palPalEntry[i] = {GetRValue(colour), GetGValue(colour), GetBValue(colour), 0};
  }
  palette_.CreatePalette(&palette);
}

CColourPopup::CColourPopup(CPoint corner, COLORREF colour, CWnd* picker, const char* defaultText,
                           const char* customText)
    : CColourPopup() {
  Create(corner, colour, picker, defaultText, customText);
}

COLORREF CColourPopup::GetColour(int index) {
  return kColours[index].colour;
}
const char* CColourPopup::GetColourName(int index) {
  return kColours[index].name;
}

BOOL CColourPopup::Create(CPoint corner, COLORREF colour, CWnd* picker, const char* defaultText,
                          const char* customText) {
  picker_ = picker;
  first_ = colour_ = colour;
  defaultText_ = defaultText;
  customText_ = customText;
  LPCSTR name = AfxRegisterWndClass(CS_SAVEBITS | CS_CLASSDC | CS_HREDRAW | CS_VREDRAW, nullptr,
                                    reinterpret_cast<HBRUSH>(COLOR_BTNFACE + 1));
  if (!CreateEx(0, name, "", WS_POPUP | WS_VISIBLE, corner.x, corner.y, 100, 100, picker->m_hWnd, nullptr))
    return FALSE;
  layOut(corner);
  createTips();
  chosen_ = FindCellFromColour(colour);
  SetFocus();
  SetCapture();
  return TRUE;
}

// ---- where things are -------------------------------------------------------------------------------------

void CColourPopup::layOut(CPoint corner) {
  CSize text;
  {
    CClientDC dc(this);
    dc.SelectStockObject(DEFAULT_GUI_FONT);
    for (const CString& one : {defaultText_, customText_}) {
      const CSize size = dc.GetTextExtent(one);
      text = {std::max(text.cx, size.cx), std::max(text.cy, size.cy)};
    }
  }
  const int edge = margin(), textHeight = text.cy + 4 * edge + 2;
  CSize size(kColumns * kBox + 2 * edge, kRows * kBox + 2 * edge);
  if (!defaultText_.IsEmpty() || !customText_.IsEmpty()) size.cx = std::max(size.cx, text.cx + 2 * edge);
  if (!defaultText_.IsEmpty()) {
    defaultBox_ = {edge, edge, static_cast<int>(size.cx) - edge, textHeight + 2 * edge};
    size.cy += textHeight + 3 * edge;
  }
  if (!customText_.IsEmpty()) {
    const int top = size.cy;
    customBox_ = {edge, top, static_cast<int>(size.cx) - edge, top + edge + textHeight};
    size.cy += textHeight + 3 * edge;
  }
  CRect window(corner, size);
  keepOnScreen(window);
  MoveWindow(window);
}

void CColourPopup::keepOnScreen(CRect& window) const {
  const CRect free = freeAreaOf(picker_);
  if (window.right > free.right) window.OffsetRect(free.right - window.right, 0);
  if (window.left < free.left) window.OffsetRect(free.left - window.left, 0);
  if (window.bottom <= free.bottom) return;
  CRect picker;
  picker_->GetWindowRect(picker);
  window.OffsetRect(0, picker.top - window.bottom);
}

void CColourPopup::createTips() {
  tips_.Create(this);
  for (int i = 0; i < kCount; ++i) {
    const CRect area = placeOf(i);
    tips_.AddTool(this, GetColourName(i), &area, static_cast<UINT_PTR>(i) + 1);
  }
}

int CColourPopup::FindCellFromColour(COLORREF colour) const {
  if (colour == kDefaultColour && !defaultText_.IsEmpty()) return kDefaultBox;
  for (int i = 0; i < kCount; ++i)
    if (kColours[i].colour == colour) return i;
  return customText_.IsEmpty() ? kNone : kCustomBox;
}

CRect CColourPopup::placeOf(int cell) const {
  if (cell == kDefaultBox) return defaultBox_;
  if (cell == kCustomBox) return customBox_;
  const int above = defaultText_.IsEmpty() ? 0 : defaultBox_.Height() + margin();
  const CPoint corner(cell % kColumns * kBox + margin(), cell / kColumns * kBox + margin() + above);
  return {corner, CSize(kBox, kBox)};
}

int CColourPopup::cellAt(CPoint point) const {
  point.Offset(-margin(), -margin());
  if (customBox_.PtInRect(point)) return kCustomBox;
  if (defaultBox_.PtInRect(point)) return kDefaultBox;
  if (!defaultText_.IsEmpty()) point.y -= defaultBox_.Height();
  if (point.x < 0 || point.y < 0) return kNone;
  const int column = point.x / kBox, cell = point.y / kBox * kColumns + column;
  return column < kColumns && cell < kCount ? cell : kNone;
}

// ---- mouse and keyboard -----------------------------------------------------------------------------------

BOOL CColourPopup::PreTranslateMessage(MSG* message) {
  tips_.RelayEvent(message);
  // The system's dialog needs the mouse for itself.
  if (!isAsking_ && !hasEnded_ && ::GetCapture() != m_hWnd) SetCapture();
  return CWnd::PreTranslateMessage(message);
}

void CColourPopup::OnMouseMove(UINT, CPoint point) {
  if (int cell = cellAt(point); cell != kNone && cell != current_) change(cell);
  Default();
}

void CColourPopup::OnLButtonDown(UINT, CPoint point) {
  CRect area;
  GetClientRect(area);
  if (!area.PtInRect(point)) EndSelection(false);
}

void CColourPopup::OnLButtonUp(UINT, CPoint point) {
  CRect area;
  GetClientRect(area);
  if (area.PtInRect(point)) EndSelection(true);
}

int CColourPopup::forward(int cell, int by) const {
  const bool hasDefault = !defaultText_.IsEmpty();
  if (cell == kDefaultBox) return 0;
  if (cell == kCustomBox) return hasDefault ? kDefaultBox : 0;
  if (cell + by < kCount) return cell + by;
  return !customText_.IsEmpty() ? kCustomBox : hasDefault ? kDefaultBox : 0;
}

int CColourPopup::backward(int cell, int by) const {
  const bool hasCustom = !customText_.IsEmpty();
  if (cell == kCustomBox) return kCount - 1;
  if (cell == kDefaultBox) return hasCustom ? kCustomBox : kCount - 1;
  if (cell >= by) return cell - by;
  return !defaultText_.IsEmpty() ? kDefaultBox : hasCustom ? kCustomBox : kCount - 1;
}

void CColourPopup::OnKeyDown(UINT key, UINT, UINT) {
  const int from = current_ != kNone ? current_ : chosen_ != kNone ? chosen_ : 0;
  switch (key) {
    case VK_DOWN:
      change(forward(from, kColumns));
      break;
    case VK_UP:
      change(backward(from, kColumns));
      break;
    case VK_RIGHT:
      change(forward(from, 1));
      break;
    case VK_LEFT:
      change(backward(from, 1));
      break;
    case VK_ESCAPE:
      return EndSelection(false);
    case VK_RETURN:
    case VK_SPACE:
      return EndSelection(true);
  }
  Default();
}

void CColourPopup::OnKillFocus(CWnd*) {
  Default();
  ReleaseCapture();
}

LRESULT CColourPopup::OnActivateApp(WPARAM isActive, LPARAM) {
  const LRESULT result = Default();
  if (!isActive) EndSelection(false);
  return result;
}

void CColourPopup::change(int cell) {
  for (int changed : {std::exchange(current_, cell), cell})
    if (changed != kNone) {
      const CRect area = placeOf(changed);
      InvalidateRect(&area);
    }
  if (cell >= 0) colour_ = GetColour(cell);
  if (cell == kDefaultBox) colour_ = kDefaultColour;
  picker_->SendMessage(kColourChanged, cell == kCustomBox ? first_ : colour_);
}

void CColourPopup::EndSelection(bool isChosen) {
  // Ending takes the focus away, which would end it again.
  if (isAsking_ || std::exchange(hasEnded_, true)) return;
  ReleaseCapture();
  if (isChosen && current_ == kCustomBox) isChosen = askForColour();
  if (!isChosen) colour_ = first_;
  picker_->SendMessage(isChosen ? kColourChosen : kColourCancelled, colour_);
  DestroyWindow();
}

bool CColourPopup::askForColour() {
  isAsking_ = true;
  COLORREF own[16] = {};
  CHOOSECOLORA question{};
  question.lStructSize = sizeof question;
  question.hwndOwner = m_hWnd;
  question.rgbResult = first_;
  question.lpCustColors = own;
  question.Flags = CC_RGBINIT | CC_FULLOPEN | CC_ANYCOLOR;
  const bool isChosen = ChooseColorA(&question) != FALSE;
  if (isChosen) colour_ = question.rgbResult;
  isAsking_ = false;
  return isChosen;
}

// ---- looks ------------------------------------------------------------------------------------------------

void CColourPopup::OnPaint() {
  CPaintDC dc(this);
  if (dc.GetDeviceCaps(RASTERCAPS) & RC_PALETTE) {
    dc.SelectPalette(&palette_, FALSE);
    dc.RealizePalette();
  }
  if (!defaultText_.IsEmpty()) drawBox(dc, kDefaultBox);
  for (int i = 0; i < kCount; ++i) drawCell(dc, i);
  if (!customText_.IsEmpty()) drawBox(dc, kCustomBox);
  CRect area;
  GetClientRect(area);
  dc.DrawEdge(area, EDGE_RAISED, BF_RECT);
}

void CColourPopup::drawEdge(CDC& dc, int cell, CRect area) {
  if (cell == current_)
    dc.DrawEdge(area, BDR_RAISEDINNER, BF_RECT);
  else if (cell == chosen_)
    dc.DrawEdge(area, BDR_SUNKENOUTER, BF_RECT);
}

void CColourPopup::drawCell(CDC& dc, int cell) {
  CRect area = placeOf(cell);
  const bool isMarked = cell == chosen_ && cell != current_;
  dc.FillSolidRect(&area, GetSysColor(isMarked ? COLOR_HIGHLIGHT : COLOR_BTNFACE));
  drawEdge(dc, cell, area);
  area.DeflateRect(margin() + 1, margin() + 1);
  CBrush shadow(GetSysColor(COLOR_BTNSHADOW));
  dc.FillSolidRect(&area, GetColour(cell));
  dc.FrameRect(&area, &shadow);
}

void CColourPopup::drawBox(CDC& dc, int cell) {
  const int edge = margin();
  const COLORREF face = GetSysColor(COLOR_BTNFACE), shadow = GetSysColor(COLOR_BTNSHADOW);
  CRect area = placeOf(cell);
  if (cell == kCustomBox) {  // a line separates it from the colours
    const int width = area.Width() - 4 * edge;
    dc.FillSolidRect(area.left + 2 * edge, area.top, width, 1, shadow);
    dc.FillSolidRect(area.left + 2 * edge, area.top + 1, width, 1, GetSysColor(COLOR_BTNHIGHLIGHT));
    area.top += 2 * edge;
  }
  dc.FillSolidRect(&area, face);
  CRect inside = area;
  inside.DeflateRect(1, 1);
  if (cell == chosen_ && cell != current_) dc.FillSolidRect(&inside, GetSysColor(COLOR_3DLIGHT));
  if (cell == kDefaultBox) {
    CRect frame = area;
    frame.DeflateRect(2 * edge, 2 * edge);
    CBrush line(shadow);
    dc.FrameRect(&frame, &line);
  }
  drawEdge(dc, cell, area);
  dc.SelectStockObject(DEFAULT_GUI_FONT);
  dc.SetBkMode(TRANSPARENT);
  dc.DrawText(cell == kDefaultBox ? defaultText_ : customText_, &area,
              DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

BOOL CColourPopup::OnQueryNewPalette() {
  Invalidate();
  return Default() != 0;
}

void CColourPopup::OnPaletteChanged(CWnd* window) {
  Default();
  if (window != this) Invalidate();
}

}  // namespace kiv
