#pragma once
#include "platform/gui/controls/Rows.h"

namespace platform {

/// Whoever opens a list below itself: a combo box.
class DropOwner {
public:
  virtual Rows& rows() = 0;
  virtual HFONT listFont() const = 0;
  /// A press there closes the list, and does nothing else.
  virtual HWND dropButton() const = 0;
  /// A row was clicked.
  virtual void choose(int row) = 0;
  /// Somebody has pressed the mouse beside the list.
  virtual void leave() = 0;

protected:
  ~DropOwner() = default;
};

/// Opens the list at that place of the screen; it goes with DestroyWindow. It never has the focus: its owner hands it
/// the keys that move the mark (WM_KEYDOWN) and letters (WM_CHAR), and asks where the mark is by LB_GETCURSEL.
HWND openDropList(DropOwner& owner, HWND window, const RECT& place);

}  // namespace platform
