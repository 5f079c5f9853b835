/*
 * Holds the rows of a list view and translates between them and the records of the LVM messages.
 * Insertion finds the place, makes an empty row there and lets change fill it in, so both read a
 * record alike. Apart from text, insert, change and the searches, which check or clamp what they
 * are given, the methods expect an existing row.
 */
#include "platform/gui/controls/ListItems.h"

#include <algorithm>

#include "platform/gui/controls/CopyText.h"
#include "platform/text/CodePage.h"

namespace platform {

std::string_view ListItems::text(int row, int column) const {
  auto& texts = (*this)[row].texts;
  // A row holds texts just as far as they were set, so a column beyond them, or a negative one,
  // reads as empty.
  return column >= 0 && column < static_cast<int>(texts.size()) ? texts[static_cast<size_t>(column)]
                                                                : std::string_view();
}

int ListItems::insert(const LVITEMA& record, DWORD style) {
  // In a list of three, 99 becomes 3, the end, and -5 becomes 0.
  int row = std::clamp(record.iItem, 0, count());
  if (style & (LVS_SORTASCENDING | LVS_SORTDESCENDING) && record.mask & LVIF_TEXT && record.pszText) {
    std::string text = foldCase(record.pszText);
    // The new row goes before the first one that sorts strictly behind it, so equal texts stay in
    // the order they came. If there is none it goes to the end. This counts on the rows being
    // sorted already.
    auto isBehind = [&](const Item& other) {
      std::string compared = other.texts.empty() ? "" : foldCase(other.texts[0]);
      return style & LVS_SORTASCENDING ? compared > text : compared < text;
    };
    row = static_cast<int>(std::ranges::find_if(items_, isBehind) - items_.begin());
  }
  items_.emplace(items_.begin() + row);
  // The caller's record is const, and its row may differ from the one found; a new row is always
  // filled from column 0.
  LVITEMA placed = record;
  placed.iItem = row;
  placed.iSubItem = 0;
  change(placed);
  return row;
}

void ListItems::change(const LVITEMA& record) {
  Item& item = (*this)[record.iItem];
  if (record.mask & LVIF_TEXT && record.iSubItem >= 0) {
    auto column = static_cast<size_t>(record.iSubItem);
    // Setting column 3 of a row with one text makes four, with empty ones between.
    if (item.texts.size() <= column) item.texts.resize(column + 1);
    item.texts[column] = record.pszText ? record.pszText : "";
  }
  if (record.mask & LVIF_IMAGE) item.image = record.iImage;
  if (record.mask & LVIF_PARAM) item.data = record.lParam;
}

void ListItems::copy(LVITEMA& record) const {
  const Item& item = (*this)[record.iItem];
  if (record.mask & LVIF_TEXT)
    copyText(text(record.iItem, record.iSubItem), record.pszText, record.cchTextMax);
  if (record.mask & LVIF_IMAGE) record.iImage = item.image;
  if (record.mask & LVIF_PARAM) record.lParam = item.data;
  if (record.mask & LVIF_STATE) record.state = item.state & record.stateMask;
}

void ListItems::sort(PFNLVCOMPARE compare, LPARAM parameter) {
  // The program's function gets the data of two rows, not their numbers. Rows it calls equal keep
  // their order.
  std::ranges::stable_sort(items_, [&](auto& a, auto& b) { return compare(a.data, b.data, parameter) < 0; });
}

int ListItems::find(const LVFINDINFOA& wanted, int after) const {
  std::string text = foldCase(wanted.flags & LVFI_PARAM || !wanted.psz ? "" : wanted.psz);
  auto fits = [&](int row) {
    if (wanted.flags & LVFI_PARAM) return (*this)[row].data == wanted.lParam;
    std::string compared = foldCase(this->text(row, 0));
    // Both sides are case-folded. An empty text with LVFI_PARTIAL fits any row.
    return wanted.flags & LVFI_PARTIAL ? compared.starts_with(text) : compared == text;
  };
  // Starts behind the given row, so -1 begins at the first. With LVFI_WRAP the second loop ends on
  // the given row itself, which is thus tried last.
  for (int row = after + 1; row < count(); ++row)
    if (fits(row)) return row;
  for (int row = 0; wanted.flags & LVFI_WRAP && row <= after && row < count(); ++row)
    if (fits(row)) return row;
  return -1;
}

int ListItems::next(int after, UINT flags) const {
  // With neither flag this is 0 and each row fits, so the result is simply the neighbour.
  UINT wanted = flags & (LVIS_FOCUSED | LVIS_SELECTED);
  int step = flags & LVNI_ABOVE ? -1 : 1;
  for (int row = after + step; has(row); row += step)
    if (((*this)[row].state & wanted) == wanted) return row;
  return -1;
}

}  // namespace platform
