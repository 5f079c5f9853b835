/*
 * Finds the control to which Tab or an arrow key moves. For Tab, a walk through the window tree
 * makes a flat list, and next() goes round it until isTabStop() accepts a control. Arrow keys need
 * no such list: groupOf() gathers siblings from one WS_GROUP mark to the next, and the search goes
 * round these. The list is a snapshot, so a Controls object does not notice later changes.
 */
#include "platform/gui/dialogs/Controls.h"

#include <algorithm>

#include "platform/gui/dialogs/Dialog.h"

namespace platform {
namespace {

bool hasStyle(HWND window, DWORD style) {
  return GetWindowLongA(window, GWL_STYLE) & style;
}

/// By its own styles: while a dialog is made, all that holds it is still hidden.
bool isUsable(HWND window) {
  return hasStyle(window, WS_VISIBLE) && !hasStyle(window, WS_DISABLED);
}

bool isContainer(HWND window) {
  return GetWindowLongA(window, GWL_EXSTYLE) & WS_EX_CONTROLPARENT || findDialog(window);
}

bool isChecked(HWND radioButton) {
  return SendMessageA(radioButton, BM_GETCHECK, 0, 0) == BST_CHECKED;
}

}  // namespace

// Depth first, so the children of a container stand in its place and the container itself is left
// out. Unreachable controls are kept too, so that next() can start from one that has just been
// disabled.
void Controls::add(HWND parent, bool isReachable) {
  for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
    if (isContainer(child))
      add(child, isReachable && isUsable(child));
    else
      controls_.push_back({child, isReachable && isUsable(child)});
  }
}

// The edit inside a combo box counts as the combo box.
int Controls::indexOf(HWND window) const {
  auto found = std::ranges::find_if(controls_, [&](const Control& control) {
    return control.window == window || IsChild(control.window, window);
  });
  return found == controls_.end() ? -1 : static_cast<int>(found - controls_.begin());
}

HWND Controls::next(HWND from, bool isBackwards, const Accepts& accepts) const {
  int count = static_cast<int>(controls_.size());
  int start = from ? indexOf(from) : -1;
  if (start < 0 && isBackwards) start = count;
  for (int step = 1; step <= count; ++step) {
    // Adding count keeps the index from going negative: of 5, one back from 0 gives 4. A null from
    // starts at -1 or at count, so the first step lands on 0 or 4.
    const Control& control = controls_[(start + (isBackwards ? -step : step) + count) % count];
    if (control.isReachable && accepts(control.window)) return control.window;
  }
  return from;
}

int Controls::count(const Accepts& accepts) const {
  return static_cast<int>(std::ranges::count_if(
      controls_, [&](const Control& control) { return control.isReachable && accepts(control.window); }));
}

bool isRadioButton(HWND control) {
  return SendMessageA(control, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON;
}

std::vector<HWND> groupOf(HWND control) {
  HWND first = control;
  while (!hasStyle(first, WS_GROUP)) {
    HWND previous = GetWindow(first, GW_HWNDPREV);
    if (!previous) break;
    first = previous;
  }
  std::vector<HWND> group = {first};
  for (HWND next = GetWindow(first, GW_HWNDNEXT); next && !hasStyle(next, WS_GROUP);
       next = GetWindow(next, GW_HWNDNEXT))
    group.push_back(next);
  return group;
}

// With a usable checked button in the group, that one is the stop even if WS_TABSTOP belongs to
// another usable radio button. With none checked, the button's own style decides.
bool isTabStop(HWND control) {
  if (!isRadioButton(control)) return hasStyle(control, WS_TABSTOP);
  auto group = groupOf(control);
  std::erase_if(group, [](HWND member) { return !isUsable(member) || !isRadioButton(member); });
  auto checked = std::ranges::find_if(group, isChecked);
  if (checked == group.end()) return hasStyle(control, WS_TABSTOP);
  return *checked == control &&
         std::ranges::any_of(group, [](HWND member) { return hasStyle(member, WS_TABSTOP); });
}

}  // namespace platform

using namespace platform;

HWND WINAPI GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous) {
  return Controls(dialog).next(control, previous, isTabStop);
}

HWND WINAPI GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous) {
  auto group = groupOf(control ? control : GetWindow(dialog, GW_CHILD));
  if (previous) std::ranges::reverse(group);
  auto own = std::ranges::find(group, control);
  // Turns the group so that the search begins after the control and comes to it last: from B in A
  // B C D it runs C D A B, backwards A D C B.
  if (own != group.end()) std::ranges::rotate(group, own + 1);
  auto found = std::ranges::find_if(group, [](HWND member) {
    return isUsable(member) && !(SendMessageA(member, WM_GETDLGCODE, 0, 0) & DLGC_STATIC);
  });
  return found == group.end() ? control : *found;
}
