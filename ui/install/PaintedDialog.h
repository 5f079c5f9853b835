#pragma once
#include <map>

#include "ui/install/FrontDialog.h"
#include "ui/util/controls/CPalette256.h"
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// White, with pictures and labels.
class PaintedDialog : public FrontDialog {
protected:
  using FrontDialog::FrontDialog;

  void prepare() override { colours_.CreatePalette256(IDB_COLOURS); }
  /// On white, off the screen.
  virtual void paint(CDC& dc);

  /// The control shows it from now on; the caller repaints.
  void setPicture(int control, UINT picture, CTransStaticBmp::Position position = CTransStaticBmp::InParent);
  transbkstatic& setLabel(int control, const CString& text, bool isBold = false);
  transbkstatic& setLabel(int control, UINT text, bool isBold = false) {
    return setLabel(control, getText(text), isBold);
  }
  transbkstatic& label(int control);

  DECLARE_MESSAGE_MAP()

private:
  BOOL paintGround(CDC* dc) final;
  HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
  void OnPaletteChanged(CWnd* window);
  BOOL OnQueryNewPalette();
  void OnSysColorChange();

  CPalette256 colours_;
  std::map<int, CTransStaticBmp> pictures_;  // by their controls, painted in this order
  std::map<int, transbkstatic> labels_;
};

}  // namespace kiv
