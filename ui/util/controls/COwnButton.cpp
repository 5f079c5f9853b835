#include "ui/util/controls/COwnButton.h"

#include <algorithm>

namespace kiv {

IMPLEMENT_DYNAMIC(COwnButton, CButton)
BEGIN_MESSAGE_MAP(COwnButton, CButton)
  ON_PICTURE_BUTTON()
END_MESSAGE_MAP()

COwnButton::COwnButton() {
  LOGFONTA description{};
  ::GetObjectA(::GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
  font_.CreateFontIndirect(&description);
}

// ---- pictures and font --------------------------------------------------------------------------------------

void COwnButton::initialize(Source normal, Source hover, Source pressed, bool stretches, HINSTANCE module) {
  ModifyStyle(0, WS_VISIBLE);
  PictureButton::initialize(normal, hover, pressed, stretches, module);
}

void COwnButton::InitializeNoStretch(UINT normal, UINT pressed, COLORREF transparent, COLORREF text) {
  textColour_ = text;
  initialize({normal, transparent}, {}, {pressed, transparent}, false);
}
void COwnButton::SetDisabledBitmap(UINT id, COLORREF transparent) {
  const CRect place = placeInParent(*this);
  load(kDisabled, {id, transparent}, &place);
}

// What a font says of its height is pixels, below 0: so the least height is the one that it gets.
void COwnButton::changeFont(int leastHeight, void (*change)(LOGFONTA&)) {
  LOGFONTA description{};
  font_.GetLogFont(&description);
  change(description);
  description.lfHeight = std::max<LONG>(description.lfHeight, leastHeight);
  font_.CreatePointFontIndirect(&description);
}
void COwnButton::SetTextBold() {
  changeFont(80, [](LOGFONTA& font) { font.lfWeight = FW_BOLD; });
}
void COwnButton::SetTextUnderline() {
  changeFont(90, [](LOGFONTA& font) { font.lfUnderline = TRUE; });
}
void COwnButton::SetTextSize(int height) {
  changeFont(height, [](LOGFONTA&) {});
}

// ---- mouse --------------------------------------------------------------------------------------------------

void COwnButton::RaiseButton() {
  setPress(kUp);
  setHovering(false);
}

void COwnButton::OnLButtonDown(UINT flags, CPoint point) {
  isToggle_ ? static_cast<void>(Default()) : PictureButton::OnLButtonDown(flags, point);
}
void COwnButton::OnMouseMove(UINT flags, CPoint point) {
  isToggle_ ? static_cast<void>(Default()) : PictureButton::OnMouseMove(flags, point);
}
void COwnButton::OnLButtonUp(UINT flags, CPoint point) {
  isToggle_ ? static_cast<void>(Default()) : PictureButton::OnLButtonUp(flags, point);
}

bool COwnButton::CheckTransRec(const CRect& place) const {
  const int right = place.right - 1, bottom = place.bottom - 1, middle = place.CenterPoint().x;
  const CPoint probes[] = {{right, bottom},         {right, place.top},  {place.left, bottom},
                           {place.left, place.top}, {middle, place.top}, {middle, bottom}};
  return std::ranges::all_of(probes, [&](CPoint point) {
    const HWND seen = ::WindowFromPoint(point);
    return seen == m_hWnd || seen == ::GetParent(m_hWnd);
  });
}

// ---- drawing ------------------------------------------------------------------------------------------------

CTransparentBmp* COwnButton::shown(UINT state) const {
  if (picture(kDisabled) && state == ODS_DISABLED) return picture(kDisabled);
  if (picture(kHover) && state == ODS_FOCUS) return picture(kHover);
  if (picture(kPressed) && isPressed()) return picture(kPressed);
  return picture(isHovering() ? kHover : kNormal);
}

void COwnButton::DrawItem(DRAWITEMSTRUCT* item) {
  // Another state needs clean ground, and paints the button again.
  if (!(item->itemAction & ODA_DRAWENTIRE)) return redraw();
  CDC* dc = CDC::FromHandle(item->hDC);
  const CRect area(item->rcItem);
  if (CTransparentBmp* picture = shown(item->itemState)) picture->TransBlt(dc, area.left, area.top, 0, 0);
  if (!picture(kHover) && item->itemState & ODS_FOCUS && GetStyle() & WS_TABSTOP) drawFocus(dc);
  drawCaption(dc, area);
}

void COwnButton::drawFocus(CDC* dc) {
  CString text;
  GetWindowText(text);
  CRect box;
  GetClientRect(box);
  if (HRGN opaque = region(isPressed() && picture(kPressed) ? kPressed : kNormal)) ::GetRgnBox(opaque, box);
  if (text.IsEmpty()) {
    box.DeflateRect(3, 3, 7, 7);
  } else {
    dc->SelectObject(&font_);
    const CSize size = dc->GetTextExtent(text);
    const CPoint middle(box.right / 2, box.bottom / 2);
    box = CRect(middle.x - size.cx / 2 - 5, middle.y - size.cy / 2 - 2, middle.x + size.cx / 2 + 5,
                middle.y + size.cy / 2 + 2) +
          (isPressed() ? pressedOffset_ : CPoint());
  }
  dc->DrawFocusRect(box);
}

void COwnButton::drawCaption(CDC* dc, CRect area) {
  CString text;
  GetWindowText(text);
  if (isPressed()) area.OffsetRect(pressedOffset_);
  dc->SelectObject(&font_);
  const int mode = dc->SetBkMode(TRANSPARENT);
  dc->SetTextColor(textColour_ ? textColour_ : GetSysColor(COLOR_BTNTEXT));
  dc->DrawText(text, area, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
  dc->SetBkMode(mode);
  dc->SelectStockObject(DEFAULT_GUI_FONT);
}

}  // namespace kiv
