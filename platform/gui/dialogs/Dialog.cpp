/*
 * Makes a dialog from a plan in two stages. buildDialog() creates the hidden window, records its
 * state in a table of this thread, sets the font and adds the controls. startDialog() sends
 * WM_INITDIALOG, places the focus and the default frame, and shows the window. The program's own
 * code runs during this and may end the dialog, so the state is shared and looked at again after
 * calling out.
 */
#include "platform/gui/dialogs/Dialog.h"

#include <algorithm>
#include <unordered_map>

#include "platform/gui/screen/Screens.h"

namespace platform {
namespace {

thread_local std::unordered_map<HWND, std::shared_ptr<Dialog>> dialogs;

OwnFont makeFont(const DialogPlan& plan) {
  constexpr int kDotsPerInch = 96, kPointsPerInch = 72;
  LOGFONTA font = {};
  // Points to pixels, rounded: 8 points give (768 + 36) / 72 = 11. The minus sign asks for the
  // height of the characters, not of the line.
  font.lfHeight = -(plan.points * kDotsPerInch + kPointsPerInch / 2) / kPointsPerInch;
  font.lfWeight = FW_NORMAL;
  plan.face.copy(font.lfFaceName, sizeof font.lfFaceName - 1);
  return OwnFont(CreateFontIndirectA(&font));
}

DWORD extendedStyle(const DialogPlan& plan) {
  DWORD style = plan.extendedStyle;
  if (plan.style & DS_MODALFRAME) style |= WS_EX_DLGMODALFRAME;
  if (plan.style & DS_CONTROL) style |= WS_EX_CONTROLPARENT;
  if (plan.style & DS_CONTEXTHELP) style |= WS_EX_CONTEXTHELP;
  if (plan.style & DS_SYSMODAL) style |= WS_EX_TOPMOST;
  return style;
}

raster::Point middleOf(const auto& area) {
  return {(area.left + area.right) / 2, (area.top + area.bottom) / 2};
}

/// On the owner's monitor.
POINT centred(SIZE size, HWND owner) {
  // With no owner this stays empty, and the area at 0, 0 is taken.
  RECT over{};
  if (owner) GetWindowRect(owner, &over);
  const auto [left, top, right, bottom] = screen::freeAreaAt(middleOf(over));
  return {(left + right - size.cx) / 2, (top + bottom - size.cy) / 2};
}

HWND makeWindow(const DialogPlan& plan, HINSTANCE instance, HWND owner) {
  // Hidden whatever the plan says; startDialog() shows it once its contents are ready.
  DWORD style = plan.style & ~WS_VISIBLE;
  if (!(style & (WS_CHILD | WS_POPUP))) style |= WS_CAPTION;  // as every overlapped window has it
  // The plan gives the size of the inside, so the frame is added, along with a caption that may
  // just have been put in.
  RECT frame = {0, 0, plan.size.cx, plan.size.cy};
  AdjustWindowRectEx(&frame, style, FALSE, extendedStyle(plan));
  SIZE size = {frame.right - frame.left, frame.bottom - frame.top};
  POINT place = plan.place;
  // DS_CENTER wins over the plan's place. Otherwise an owned window's place counts from the
  // owner's client area and becomes a screen position, except for a child or with DS_ABSALIGN.
  if (plan.style & DS_CENTER)
    place = centred(size, owner);
  else if (owner && !(style & WS_CHILD) && !(plan.style & DS_ABSALIGN))
    ClientToScreen(owner, &place);
  return CreateWindowExA(extendedStyle(plan), plan.className.c_str(), plan.title.c_str(), style, place.x,
                         place.y, size.cx, size.cy, owner, nullptr, instance, nullptr);
}

bool makeControl(HWND dialog, const ControlPlan& plan, HINSTANCE instance, Dialog& state) {
  HWND control =
      CreateWindowExA(plan.extendedStyle | WS_EX_NOPARENTNOTIFY, plan.className.c_str(), plan.title.c_str(),
                      plan.style, plan.place.x, plan.place.y, plan.size.cx, plan.size.cy, dialog,
                      reinterpret_cast<HMENU>(INT_PTR{plan.id}), instance, nullptr);
  if (!control) return false;
  SendMessageA(control, WM_SETFONT, reinterpret_cast<WPARAM>(state.font.get()), FALSE);
  // The first default push button wins; later ones leave both values alone.
  if (!state.framedButton && SendMessageA(control, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON) {
    state.framedButton = control;
    state.defaultButton = plan.id;
  }
  return true;
}

}  // namespace

void centreOver(HWND window, HWND over) {
  RECT own{}, below{};
  GetWindowRect(window, &own);
  const bool isSeen = IsWindowVisible(over) && !IsIconic(over);
  if (isSeen) GetWindowRect(over, &below);
  const raster::Rect free = screen::freeAreaAt(middleOf(below));
  const raster::Point middle = isSeen ? middleOf(below) : middleOf(free);
  const int width = own.right - own.left, height = own.bottom - own.top;
  // The outer max decides when the window is larger than the area: 1000 wide in 0 to 800 gives
  // -200, then 0, so the upper left corner stays in sight.
  POINT corner{std::max(std::min(middle.x - width / 2, free.right - width), free.left),
               std::max(std::min(middle.y - height / 2, free.bottom - height), free.top)};
  // SetWindowPos takes a child's place in its parent's coordinates.
  if (GetWindowLongA(window, GWL_STYLE) & WS_CHILD) ScreenToClient(GetParent(window), &corner);
  SetWindowPos(window, nullptr, corner.x, corner.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void Dialog::enableOwner() {
  // The exchange empties the field, so a second call does nothing.
  if (HWND owner = std::exchange(disabledOwner, nullptr)) EnableWindow(owner, TRUE);
}

// Hands out a share, so the state outlives forgetDialog() while a caller holds it.
std::shared_ptr<Dialog> findDialog(HWND window) {
  auto found = dialogs.find(window);
  return found == dialogs.end() ? nullptr : found->second;
}

void forgetDialog(HWND window) {
  dialogs.erase(window);
}

HWND buildDialog(const DialogPlan& plan, HINSTANCE instance, HWND owner, DLGPROC procedure) {
  HWND window = makeWindow(plan, instance, owner);
  if (!window) return nullptr;
  // In the table before the program's procedure is set, so that findDialog() already works when
  // WM_SETFONT reaches it.
  auto state = dialogs[window] = std::make_shared<Dialog>();
  state->font = makeFont(plan);
  SetWindowLongPtrA(window, DWLP_DLGPROC, reinterpret_cast<LONG_PTR>(procedure));
  SendMessageA(window, WM_SETFONT, reinterpret_cast<WPARAM>(state->font.get()), FALSE);
  for (const ControlPlan& control : plan.controls)
    if (!makeControl(window, control, instance, *state) && !(plan.style & DS_NOFAILCREATE)) {
      // One control that cannot be made ends the whole dialog, unless DS_NOFAILCREATE allows gaps.
      DestroyWindow(window);
      return nullptr;
    }
  return window;
}

void startDialog(HWND window, LPARAM parameter, bool isShown) {
  auto state = findDialog(window);
  HWND first = GetNextDlgTabItem(window, nullptr, FALSE);
  // FALSE means that the program has placed the focus itself.
  bool mayFocus = SendMessageA(window, WM_INITDIALOG, reinterpret_cast<WPARAM>(first), parameter);
  // The program may have ended the dialog in WM_INITDIALOG; state can still be asked, since a
  // share is held here.
  if (!IsWindow(window) || state->isOver) return;
  // The first one again: the program may have disabled it just now. An embedded dialog leaves the focus where it is.
  bool isEmbedded = GetWindowLongA(window, GWL_STYLE) & WS_CHILD;
  if (mayFocus && !isEmbedded)
    if (HWND control = GetNextDlgTabItem(window, nullptr, FALSE)) focusControl(control);
  // Comes after the focus, because the frame follows it.
  frameDefaultButton(outermostDialog(window));
  if (!isShown || IsIconic(window)) return;
  ShowWindow(window, SW_SHOWNORMAL);
  UpdateWindow(window);
}

}  // namespace platform

using namespace platform;

HWND WINAPI CreateDialogIndirectParamA(HINSTANCE instance, LPCDLGTEMPLATEA dialog, HWND owner,
                                       DLGPROC procedure, LPARAM parameter) {
  auto plan = DialogPlan::read(dialog);
  HWND window = plan ? buildDialog(*plan, instance, owner, procedure) : nullptr;
  if (window) startDialog(window, parameter, plan->style & WS_VISIBLE);
  // Null as well when the dialog did not survive WM_INITDIALOG.
  return IsWindow(window) ? window : nullptr;
}
