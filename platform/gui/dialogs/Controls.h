#pragma once
// The controls of a dialog in the order in which Tab runs through them, those of embedded dialogs in their place.

#include <functional>
#include <vector>

#include "platform/include/winuser.h"

namespace platform {

class Controls {
public:
  explicit Controls(HWND dialog) { add(dialog, true); }

  using Accepts = std::function<bool(HWND control)>;
  /// The first that people can reach and that is accepted, seen from a control or from something inside it; round the
  /// end, and at last the control itself. Null `from` starts at the beginning, or backwards at the end.
  HWND next(HWND from, bool isBackwards, const Accepts& accepts) const;
  int count(const Accepts& accepts) const;

private:
  struct Control {
    HWND window;
    bool isReachable;  // neither it nor what holds it is hidden or disabled
  };
  void add(HWND parent, bool isReachable);
  int indexOf(HWND window) const;

  std::vector<Control> controls_;
};

bool isRadioButton(HWND control);
/// The radio buttons of a group are one stop for Tab: the checked one, if there is one.
bool isTabStop(HWND control);
/// The controls of its group, which begins with WS_GROUP and ends before the next, in their order.
std::vector<HWND> groupOf(HWND control);

}  // namespace platform
