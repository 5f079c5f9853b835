#pragma once
#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/Rows.h"
#include "platform/gui/controls/Scroller.h"

namespace platform {

/// Rows one below the other, with a scroll bar when they need one: the list box, and what a combo box opens.
class RowList : public Control {
protected:
  /// What the LB_ messages ask about the rows' places.
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;
  virtual const Rows& rows() const = 0;
  virtual int marked() const { return rows().selected(); }

  void paint(HDC dc, const RECT& area) override;
  UINT paperMessage() const override { return isEnabled() ? WM_CTLCOLORLISTBOX : WM_CTLCOLORSTATIC; }

  /// How many rows can be seen.
  int page() const;
  /// -1 when none is there; with `nearest` the first or last when it is above or below them.
  int rowAt(POINT point, bool nearest = false) const;
  RECT rowArea(int row) const;
  /// After each change of the rows or of the size; scrolls to that row, if there is one.
  void arrange(int visibleRow = -1);

  Scroller scroller_;
};

}  // namespace platform
