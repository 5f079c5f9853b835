/*
 * Paints a dialog's ground, white with its pictures on it, through a memory context. Pictures and
 * labels are kept by control id, and each control is subclassed when it is first asked for;
 * palette messages realize the dialog's colours anew.
 */
#include "ui/install/PaintedDialog.h"

#include "ui/util/dialogs/realizePalette.h"
#include "ui/util/links/CMemDC.h"

namespace kiv {

BEGIN_MESSAGE_MAP(PaintedDialog, FrontDialog)
  ON_WM_CTLCOLOR()
  ON_WM_PALETTECHANGED()
  ON_WM_QUERYNEWPALETTE()
  ON_WM_SYSCOLORCHANGE()
END_MESSAGE_MAP()

void PaintedDialog::setPicture(int control, UINT picture, CTransStaticBmp::Position position) {
  CTransStaticBmp& shown = pictures_[control];
  // The map makes an empty entry for a new id. A control may be subclassed only once, so later
  // calls just change the picture.
  if (!shown.m_hWnd) shown.SubclassDlgItem(static_cast<UINT>(control), this);
  shown.Initialize(picture, kTransparent, position);
}

transbkstatic& PaintedDialog::label(int control) {
  transbkstatic& found = labels_[control];
  if (!found.m_hWnd) found.SubclassDlgItem(static_cast<UINT>(control), this);
  return found;
}

transbkstatic& PaintedDialog::setLabel(int control, const CString& text, bool isBold) {
  transbkstatic& found = label(control);
  found.SetWindowText(text);
  found.SetBold(isBold);
  return found;
}

BOOL PaintedDialog::paintGround(CDC* dc) {
  CMemDC memory(dc);
  usePalette(memory, colours_);
  CRect area;
  GetClientRect(area);
  memory.FillSolidRect(area, RGB(255, 255, 255));
  paint(memory);
  return FALSE;
}

void PaintedDialog::paint(CDC& dc) {
  for (auto& [control, picture] : pictures_) picture.DrawBmp(&dc);
}

HBRUSH PaintedDialog::OnCtlColor(CDC*, CWnd*, UINT) {
  return static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH));
}

void PaintedDialog::OnPaletteChanged(CWnd* window) {
  // Realizing in answer to its own change could send this message again without end.
  if (window != this) realizePalette(*this, colours_);
}

BOOL PaintedDialog::OnQueryNewPalette() {
  realizePalette(*this, colours_);
  return TRUE;
}

void PaintedDialog::OnSysColorChange() {
  realizePalette(*this, colours_);
}

}  // namespace kiv
