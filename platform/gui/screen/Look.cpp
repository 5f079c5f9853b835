/*
 * Describes a window, and on demand all that lies in it, as a tree of Seen. The recursive look()
 * first gathers what the window functions tell about a handle. For kContents, readContents() then
 * sends messages to the control, picking them by its class name, and the helpers for lists, tabs
 * and cut texts add their part. Places are turned into screen coordinates on the way.
 */
#include "platform/gui/screen/Look.h"

#include <algorithm>
#include <optional>

#include "platform/gui/look/Look.h"
#include "platform/gui/screen/Stage.h"
#include "platform/gui/windows/Window.h"
#include "platform/include/commctrl.h"
#include "platform/text/CodePage.h"

namespace platform::screen {
namespace {

// In bytes with the closing zero; longer texts and class names arrive shortened.
constexpr size_t kLongestText = 4096;

LRESULT ask(HWND window, UINT message, WPARAM wParam = 0, const void* lParam = nullptr) {
  return SendMessageA(window, message, wParam, reinterpret_cast<LPARAM>(lParam));
}

raster::Rect onScreen(HWND window, RECT rect) {
  // A RECT is two points in a row, hence the 2; no target window means the screen.
  MapWindowPoints(window, nullptr, reinterpret_cast<POINT*>(&rect), 2);
  return {rect.left, rect.top, rect.right, rect.bottom};
}

/// List boxes and combo boxes differ in numbers only.
struct ListMessages {
  // In small letters, as it is compared with a folded name.
  const char* className;
  // An area of 0 means that there is no message for a row's place. Rows of a combo box therefore
  // get an empty rectangle at the corner of its client area.
  UINT count, length, text, chosen, area;
};
constexpr ListMessages kLists[] = {
    {"listbox", LB_GETCOUNT, LB_GETTEXTLEN, LB_GETTEXT, LB_GETCURSEL, LB_GETITEMRECT},
    {"combolbox", LB_GETCOUNT, LB_GETTEXTLEN, LB_GETTEXT, LB_GETCURSEL, LB_GETITEMRECT},
    {"combobox", CB_GETCOUNT, CB_GETLBTEXTLEN, CB_GETLBTEXT, CB_GETCURSEL, 0}};

std::vector<Seen::Row> rowsOf(HWND window, const ListMessages& list) {
  std::vector<Seen::Row> rows;
  // Without a choice the answer is -1, which matches no row.
  const LRESULT count = ask(window, list.count), chosen = ask(window, list.chosen);
  for (LRESULT i = 0; i < count; ++i) {
    const auto row = static_cast<WPARAM>(i);
    // The length comes without the closing zero, so a row of 5 characters needs 6 bytes. An error
    // is negative and counts as an empty text.
    std::string text(static_cast<size_t>(std::max<LRESULT>(ask(window, list.length, row), 0)) + 1, '\0');
    ask(window, list.text, row, text.data());
    RECT area{};
    if (list.area) ask(window, list.area, row, &area);
    rows.push_back({text.c_str(), onScreen(window, area), i == chosen});
  }
  return rows;
}

std::vector<Seen::Row> rowsOfListView(HWND window) {
  std::vector<Seen::Row> rows;
  const LRESULT count = ask(window, LVM_GETITEMCOUNT);
  for (int i = 0; i < count; ++i) {
    // This message takes the mask of wanted states as its last parameter, so a number travels
    // there as a pointer.
    Seen::Row row{
        "",
        {},
        (ask(window, LVM_GETITEMSTATE, static_cast<WPARAM>(i), reinterpret_cast<void*>(LVIS_SELECTED)) &
         LVIS_SELECTED) != 0};
    LVCOLUMNA column{};
    column.mask = LVCF_WIDTH;
    // Column 0 is read even if the list has no columns, as in a view of icons; the others until
    // asking for one fails. Two columns give "name | size".
    for (int c = 0; c == 0 || ask(window, LVM_GETCOLUMNA, static_cast<WPARAM>(c), &column); ++c) {
      char text[kLongestText] = "";
      LVITEMA item{};
      item.iSubItem = c;
      item.pszText = text;
      item.cchTextMax = sizeof text;
      ask(window, LVM_GETITEMTEXTA, static_cast<WPARAM>(i), &item);
      row.text += (c ? " | " : "") + std::string(text);
    }
    // The message reads from `left` which part of the item is wanted, then overwrites the whole
    // rectangle.
    RECT area{LVIR_LABEL, 0, 0, 0};
    ask(window, LVM_GETITEMRECT, static_cast<WPARAM>(i), &area);
    row.area = onScreen(window, area);
    rows.push_back(row);
  }
  return rows;
}

std::vector<Seen::Row> rowsOfTabs(HWND window) {
  std::vector<Seen::Row> rows;
  const LRESULT count = ask(window, TCM_GETITEMCOUNT), chosen = ask(window, TCM_GETCURSEL);
  for (LRESULT i = 0; i < count; ++i) {
    char text[kLongestText] = "";
    TCITEMA item{};
    item.mask = TCIF_TEXT;
    item.pszText = text;
    item.cchTextMax = sizeof text;
    ask(window, TCM_GETITEMA, static_cast<WPARAM>(i), &item);
    RECT area{};
    ask(window, TCM_GETITEMRECT, static_cast<WPARAM>(i), &area);
    rows.push_back({text, onScreen(window, area), i == chosen});
  }
  return rows;
}

/// What shows a value and has no text.
constexpr struct {
  const char* className;
  UINT value;
} kGauges[] = {
    {"msctls_progress32", PBM_GETPOS}, {"msctls_trackbar32", TBM_GETPOS}, {"msctls_updown32", UDM_GETPOS}};

bool isGround(HWND window, const std::string& className) {
  const auto style = static_cast<DWORD>(GetWindowLongA(window, GWL_STYLE));
  if (className == "button") return (style & BS_TYPEMASK) == BS_GROUPBOX;
  if (className != "static") return className == foldCase(std::string_view(WC_TABCONTROLA));
  const DWORD type = style & SS_TYPEMASK;
  // SS_ICON is 3 and falls below SS_BLACKRECT, which is 4. SS_SIMPLE and SS_LEFTNOWORDWRAP lie
  // above it but write text, so they are taken out by name.
  return type >= SS_BLACKRECT && type != SS_SIMPLE && type != SS_LEFTNOWORDWRAP;
}

/// How a label or button writes its text, and where; nothing when it draws something else.
std::optional<UINT> layText(HWND window, const std::string& className, RECT& room) {
  const auto style = static_cast<DWORD>(GetWindowLongA(window, GWL_STYLE));
  if (className == "static") {
    const UINT prefix =
        (style & SS_NOPREFIX ? DT_NOPREFIX : 0) | (style & SS_EDITCONTROL ? DT_EDITCONTROL : 0);
    switch (style & SS_TYPEMASK) {
      case SS_LEFT:
      case SS_CENTER:
      case SS_RIGHT:
        // A text centred in height stays on one line, others wrap at the label's width.
        return prefix | (style & SS_CENTERIMAGE ? DT_SINGLELINE : DT_WORDBREAK);
      case SS_SIMPLE:
      case SS_LEFTNOWORDWRAP:
        return prefix;
    }
    return {};
  }
  if (className != "button") return {};
  switch (style & BS_TYPEMASK) {
    case BS_OWNERDRAW:
      return {};
    case BS_PUSHBUTTON:
    case BS_DEFPUSHBUTTON:
      // A button 75 wide leaves 69 for its text.
      room.right -= 2 * 3;  // its edges
      break;
    case BS_GROUPBOX:
      room.right -= 2 * 9;  // so much of its line is left
      break;
    default:
      // Check boxes and radio buttons: their text begins to the right of the mark.
      room.left += look::kCheckText;
  }
  return style & BS_MULTILINE ? DT_WORDBREAK : DT_SINGLELINE;
}

bool isCut(HWND window, const std::string& className, const std::string& text) {
  RECT room{};
  GetClientRect(window, &room);
  const std::optional<UINT> format = layText(window, className, room);
  if (!format || text.empty()) return false;
  HDC dc = GetDC(window);
  // Measured in the control's own font, since another would give another width.
  HGDIOBJ before = SelectObject(dc, reinterpret_cast<HGDIOBJ>(ask(window, WM_GETFONT)));
  // The width is a limit for texts that wrap: they grow in height, and in width just for a word
  // that does not fit. A single line grows to the right instead, so 80 pixels of text in a room of
  // 69 count as cut.
  RECT needed{0, 0, room.right - room.left, 0};
  DrawTextA(dc, text.data(), static_cast<int>(text.size()), &needed, *format | DT_CALCRECT);
  // Selecting a font of null fails and returns null; then there is nothing to put back.
  if (before) SelectObject(dc, before);
  ReleaseDC(window, dc);
  return needed.right > room.right - room.left || needed.bottom > room.bottom;
}

void readContents(HWND window, Seen& seen) {
  const std::string className = foldCase(std::string_view(seen.className));
  char text[kLongestText] = "";
  ask(window, WM_GETTEXT, sizeof text, text);
  seen.text = text;
  if (className == "button") {
    if (ask(window, BM_GETCHECK) == BST_CHECKED) seen.states |= Seen::kChecked;
    const auto kind = static_cast<DWORD>(GetWindowLongA(window, GWL_STYLE)) & BS_TYPEMASK;
    if (kind == BS_DEFPUSHBUTTON) seen.states |= Seen::kDefault;
  }
  if (isCut(window, className, seen.text)) seen.states |= Seen::kCut;
  if (isGround(window, className)) seen.states |= Seen::kGround;
  // A number takes the place of the text. The cast keeps the low 16 bits with their sign, because
  // an up-down control reports errors in the upper half: 0xFFFB there is -5.
  for (auto& gauge : kGauges)
    if (className == gauge.className)
      seen.text = std::to_string(static_cast<short>(ask(window, gauge.value)));
  for (auto& list : kLists)
    if (className == list.className) seen.rows = rowsOf(window, list);
  if (className == foldCase(std::string_view(WC_LISTVIEWA))) seen.rows = rowsOfListView(window);
  if (className == foldCase(std::string_view(WC_TABCONTROLA))) seen.rows = rowsOfTabs(window);
}

/// A control that has a shape lies only where that is.
void cutToShape(HWND handle, raster::Rect& area) {
  const auto window = findWindow(handle);
  WindowsHold hold;
  if (window && window->parent && window->shape)
    area = area & (window->shape->bounds() + raster::Point{area.left, area.top});
}

Seen look(HWND window, Detail detail, const Attention& attention) {
  Seen seen;
  char className[kLongestText] = "";
  GetClassNameA(window, className, sizeof className);
  seen.window = reinterpret_cast<uintptr_t>(window);
  seen.id = static_cast<uint32_t>(GetDlgCtrlID(window));
  seen.className = className;
  if (IsWindowVisible(window)) seen.states |= Seen::kVisible;
  if (IsWindowEnabled(window)) seen.states |= Seen::kEnabled;
  if (attention.active == window) seen.states |= Seen::kActive;
  if (attention.focus == window) seen.states |= Seen::kFocused;
  RECT area{}, inside{};
  GetWindowRect(window, &area);
  GetClientRect(window, &inside);
  seen.area = {area.left, area.top, area.right, area.bottom};
  cutToShape(window, seen.area);
  seen.inside = onScreen(window, inside);
  if (detail == Detail::kContents) readContents(window, seen);
  // Stops before the children; the other details go down the whole tree with the same detail and
  // attention.
  if (detail == Detail::kAlone) return seen;
  for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
    seen.children.push_back(look(child, detail, attention));
  return seen;
}

}  // namespace

Seen look(HWND window, Detail detail) {
  // The active window and the focus are fetched once, so the whole tree is judged by the same
  // moment.
  return look(window, detail, attention());
}

}  // namespace platform::screen
