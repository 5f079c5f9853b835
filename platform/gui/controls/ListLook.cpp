// Where the parts of a list view stand, and how they are painted.

#include <algorithm>

#include "platform/gui/controls/ListView.h"

namespace platform {
namespace {

// Works out where rows, columns, boxes, icons and labels stand, and paints and hit-tests from the
// same rectangles. Nothing is stored: each place is derived from the scroller's first row, the
// font height, the column widths and the styles. The areas build on each other, from row to cell
// to check box to icon to label, so a change to one shifts those behind it. arrange must follow a
// change in the number of rows or in the room for them.
constexpr int kIcon = 16, kIconRow = 17;
constexpr int kBeforeIcon = 2, kBehindIcon = 2;
constexpr int kBeforeText = 4;   // of a cell: its text then stands below the header's
constexpr int kAroundText = 12;  // beside a text in its column, together
constexpr int kInLabel = 4;      // beside a text in its label, together
constexpr UINT kPlainText = DT_SINGLELINE | DT_NOPREFIX;

}  // namespace

Control::Answer ListView::answerForPlaces(UINT message, WPARAM wParam, LPARAM lParam) {
  auto row = static_cast<int>(wParam);
  // For LVM_GETITEMRECT the left edge arrives as the code of the part that is wanted and leaves as
  // a coordinate, so it must be read before the rectangle is written.
  auto* place = reinterpret_cast<RECT*>(lParam);
  switch (message) {
    case LVM_HITTEST:
    case LVM_SUBITEMHITTEST:
      return hit(*reinterpret_cast<LVHITTESTINFO*>(lParam));
    case LVM_GETITEMRECT:
      if (!items_.has(row)) return FALSE;
      *place = place->left == LVIR_ICON    ? iconArea(row)
               : place->left == LVIR_LABEL ? labelArea(row)
                                           : rowArea(row);
      return TRUE;
    case LVM_ENSUREVISIBLE:
      if (!items_.has(row)) return FALSE;
      scroller_.show(row);
      repaint();
      return TRUE;
    case LVM_GETTOPINDEX:
      return scroller_.first();
    case LVM_GETCOUNTPERPAGE:
      return page();
    case LVM_REDRAWITEMS:
    case LVM_UPDATE:
    case LVM_ARRANGE:
      arrange();
      return TRUE;
  }
  return std::nullopt;
}

int ListView::headerHeight() const {
  return isReport() && !has(LVS_NOCOLUMNHEADER) ? textHeight() + 4 : 0;
}

int ListView::rowHeight() const {
  // Text 13 high gives rows of 14, but icons or check boxes raise them to 17.
  return std::max(textHeight() + 1, smallIcons_ || hasChecks() ? kIconRow : 0);
}

int ListView::page() const {
  // Counts whole rows: 200 high with a header of 17 and rows of 14 gives 183 / 14 = 13. A window
  // too low for one row still counts one.
  return std::max<int>((area().bottom - headerHeight()) / rowHeight(), 1);
}

void ListView::arrange() {
  scroller_.set(items_.count(), page());
  repaint();
}

RECT ListView::rowArea(int row) const {
  RECT rest = scroller_.rest(area());
  // Counted from the first row shown: with first row 10, header 17 and height 14, row 12 begins at
  // 17 + 2 * 14 = 45. Rows scrolled off get places above the header's lower edge.
  int height = rowHeight(), top = headerHeight() + (row - scroller_.first()) * height;
  return {rest.left, top, rest.right, top + height};
}

RECT ListView::cell(int column, const RECT& row) const {
  // Outside the report view the whole row is the one cell.
  if (!isReport()) return row;
  RECT cell = row;
  for (int i = 0; i < column; ++i) cell.left += items_.columns[static_cast<size_t>(i)].width;
  // The first cell is asked for even while there are no columns; it then has no width. Widths of
  // 100, 50 and 80 put column 2 at 150 to 230.
  cell.right = cell.left + (items_.columns.empty() ? 0 : items_.columns[static_cast<size_t>(column)].width);
  return cell;
}

RECT ListView::checkArea(int row) const {
  RECT place = cell(0, rowArea(row));
  place.left += kBeforeIcon;
  // Without check boxes the area has no width, yet its right edge still serves iconArea as a
  // start.
  place.right = place.left + (hasChecks() ? look::kCheckBox : 0);
  return place;
}

RECT ListView::iconArea(int row) const {
  RECT place = checkArea(row);
  place.left = place.right + (hasChecks() ? kBehindIcon : 0);
  place.right = place.left + (smallIcons_ ? kIcon : 0);
  return place;
}

/// What shows the selection: as wide as its text.
RECT ListView::labelArea(int row) const {
  RECT whole = cell(0, rowArea(row)), icon = iconArea(row), place = whole;
  place.left = smallIcons_ || hasChecks() ? icon.right + kBehindIcon : whole.left + kBeforeText;
  int width =
      with([&](HDC dc) { return static_cast<int>(look::textSize(dc, items_.text(row, 0), kPlainText).cx); });
  // A long text ends at its column's edge, so the selection does not run into the next one.
  place.right = std::min<LONG>(place.left + width + kInLabel, whole.right);
  // Centres the label: in a row of 17 with text 13 high, (17 - 13 - 1) / 2 = 1 is taken off above
  // and below.
  int spare = (place.bottom - place.top - textHeight() - 1) / 2;
  place.top += spare;
  place.bottom -= spare;
  return place;
}

// Gives the row and fills in the record, or gives -1 with LVHT_NOWHERE. The box is tried before
// the icon and the icon before the label, since with LVS_EX_FULLROWSELECT the rest of the row
// counts as label.
int ListView::hit(LVHITTESTINFO& question) const {
  question.iItem = -1;
  question.iSubItem = 0;
  question.flags = LVHT_NOWHERE;
  POINT point = question.pt;
  RECT rest = scroller_.rest(area());
  // Points in the header must go before the division, which rounds towards zero and would take
  // those just above the first row for that row.
  if (!contains(rest, point) || point.y < headerHeight()) return -1;
  int row = scroller_.first() + (point.y - headerHeight()) / rowHeight();
  if (!items_.has(row)) return -1;
  int columns = isReport() ? static_cast<int>(items_.columns.size()) : 1;
  // The column is noted even if the point then hits no part of the row and the result is -1.
  for (int i = 0; i < columns; ++i)
    if (contains(cell(i, rowArea(row)), point)) question.iSubItem = i;
  if (hasChecks() && contains(checkArea(row), point))
    question.flags = LVHT_ONITEMSTATEICON;
  else if (contains(iconArea(row), point))
    question.flags = LVHT_ONITEMICON;
  else if (contains(labelArea(row), point) || (isReport() && extendedStyle_ & LVS_EX_FULLROWSELECT))
    question.flags = LVHT_ONITEMLABEL;
  else
    return -1;
  return question.iItem = row;
}

int ListView::headerAt(POINT point) const {
  // A view without a header gets a rectangle of no height, in which no point lies.
  RECT header{0, 0, area().right, headerHeight()};
  for (int i = 0; i < static_cast<int>(items_.columns.size()); ++i)
    if (contains(cell(i, header), point)) return i;
  return -1;
}

void ListView::setWidth(int column, int width) {
  if (width == LVSCW_AUTOSIZE || width == LVSCW_AUTOSIZE_USEHEADER) {
    // Noted now, because width is overwritten before it is asked about again.
    bool usesHeader = width == LVSCW_AUTOSIZE_USEHEADER;
    width = with([&](HDC dc) {
      auto widthOf = [&](std::string_view text) {
        return static_cast<int>(look::textSize(dc, text, kPlainText).cx);
      };
      int widest = usesHeader ? widthOf(items_.columns[static_cast<size_t>(column)].title) : 0;
      // Measures the texts of all rows, not just those in sight, so it takes longer as the list
      // grows.
      for (int row = 0; row < items_.count(); ++row)
        widest = std::max(widest, widthOf(items_.text(row, column)));
      // A widest text of 60 gives 72, or 90 in the first column of a list with icons.
      return widest + kAroundText + (column == 0 && smallIcons_ ? kIcon + kBehindIcon : 0);
    });
    bool isLast = column + 1 == static_cast<int>(items_.columns.size());
    RECT rest = scroller_.rest(area());
    // Fitted to its header, the last column also fills what is left: beginning at 180 of 300 it
    // becomes at least 120 wide.
    if (usesHeader && isLast) width = std::max<int>(width, rest.right - cell(column, rest).left);
  }
  items_.columns[static_cast<size_t>(column)].width = width;
  repaint();
}

void ListView::paint(HDC dc, const RECT& area) {
  RECT rest = scroller_.rest(area);
  // A row that is cut off at the lower edge is still painted; the first one wholly below ends the
  // loop.
  for (int row = scroller_.first(); items_.has(row) && rowArea(row).top < rest.bottom; ++row)
    paintRow(dc, row);
  scroller_.paint(dc, area);
  if (headerHeight()) paintHeader(dc, {area.left, area.top, area.right, headerHeight()});
}

void ListView::paintHeader(HDC dc, const RECT& area) const {
  int left = area.left;
  for (size_t i = 0; i < items_.columns.size(); ++i) {
    RECT place = cell(static_cast<int>(i), area);
    look::headerCell(dc, place, items_.columns[i].title, look::kPlain);
    left = place.right;
  }
  // An empty cell carries the header on from the last column to the right edge.
  if (left < area.right) look::headerCell(dc, {left, area.top, area.right, area.bottom}, "", look::kPlain);
}

void ListView::paintRow(HDC dc, int row) const {
  auto& item = items_[row];
  bool isWhole = isReport() && extendedStyle_ & LVS_EX_FULLROWSELECT;
  look::States states = lookStates() & look::kDisabled;
  bool isShown = hasFocus() || has(LVS_SHOWSELALWAYS);
  // Without the focus the selection is hidden, or faded if the style asks to show it always.
  if (item.state & LVIS_SELECTED && isShown) states |= look::kSelected | (hasFocus() ? 0 : look::kFaded);
  RECT place = isWhole ? rowArea(row) : labelArea(row);
  // The band across the row is painted first, as the texts, icon and box are drawn over it.
  if (isWhole) look::row(dc, place, "", states);
  RECT label = labelArea(row);
  // The label takes the rest of its cell, so its text is not held to the narrower selection frame.
  if (isWhole) label.right = cell(0, place).right;
  look::row(dc, label, items_.text(row, 0), states);
  // Indexed by the two justify bits, 0 to 3. The fourth entry keeps the value 3 within the array.
  constexpr UINT kFormats[] = {DT_LEFT, DT_RIGHT, DT_CENTER, DT_LEFT};
  for (int i = 1; isReport() && i < static_cast<int>(items_.columns.size()); ++i) {
    RECT other = cell(i, rowArea(row));
    other.left += kBeforeText;
    UINT format = kFormats[items_.columns[static_cast<size_t>(i)].format & LVCFMT_JUSTIFYMASK];
    // Unless whole rows are selected, the other columns do not show the selection.
    look::row(dc, other, items_.text(row, i), isWhole ? states : states & look::kDisabled, format);
  }
  if (smallIcons_) {
    RECT icon = iconArea(row);
    ImageList_Draw(smallIcons_, item.image, dc, icon.left, icon.top, ILD_TRANSPARENT);
  }
  if (hasChecks()) {
    RECT box = checkArea(row);
    bool isChecked = (item.state & LVIS_STATEIMAGEMASK) == kCheckedBox;
    // checkArea is as high as the row, so the box is centred in it.
    look::checkBox(dc, {box.left, box.top + (box.bottom - box.top - look::kCheckBox) / 2},
                   (lookStates() & look::kDisabled) | (isChecked ? look::kChecked : 0));
  }
  // Painted last, or the parts above would cover it.
  if (item.state & LVIS_FOCUSED && hasFocus()) look::focus(dc, place);
}

}  // namespace platform
