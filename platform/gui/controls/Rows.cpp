#include "platform/gui/controls/Rows.h"

#include <algorithm>

#include "platform/text/CodePage.h"

namespace platform {

std::optional<LRESULT> Rows::answer(UINT message, WPARAM wParam, LPARAM lParam, bool isSorted) {
  int row = static_cast<int>(wParam);
  auto text = [&] {
    auto* given = reinterpret_cast<LPCSTR>(lParam);
    return std::string_view(given ? given : "");
  };
  auto ofRow = [&](auto get) { return has(row) ? static_cast<LRESULT>(get(rows_[wParam])) : LB_ERR; };
  switch (message) {
    case LB_ADDSTRING: {
      auto isBefore = [](std::string_view text, const Row& row) {
        return foldCase(text) < foldCase(std::string_view(row.text));
      };
      auto place = isSorted ? std::upper_bound(rows_.begin(), rows_.end(), text(), isBefore) : rows_.end();
      return insert(static_cast<int>(place - rows_.begin()), text());
    }
    case LB_INSERTSTRING:
      return row > count() ? LB_ERR : insert(row < 0 ? count() : row, text());
    case LB_DELETESTRING:
      return remove(row);
    case LB_RESETCONTENT:
      rows_.clear();
      selected_ = -1;
      return LB_OKAY;
    case LB_GETCOUNT:
      return count();
    case LB_GETTEXT:
      return ofRow([&](Row& found) {
        auto* buffer = reinterpret_cast<LPSTR>(lParam);
        buffer[found.text.copy(buffer, found.text.size())] = '\0';
        return found.text.size();
      });
    case LB_GETTEXTLEN:
      return ofRow([](Row& found) { return found.text.size(); });
    case LB_GETITEMDATA:
      return ofRow([](Row& found) { return found.data; });
    case LB_SETITEMDATA:
      return ofRow([&](Row& found) {
        found.data = lParam;
        return LB_OKAY;
      });
    case LB_GETCURSEL:
      return selected_;
    case LB_SETCURSEL:
      select(row);
      return selected_;
    case LB_FINDSTRING:
      return find(text(), row, false);
    case LB_FINDSTRINGEXACT:
      return find(text(), row, true);
    case LB_SELECTSTRING: {
      int found = find(text(), row, false);
      if (found >= 0) select(found);
      return found;
    }
  }
  return std::nullopt;
}

int Rows::find(std::string_view text, int after, bool isWhole) const {
  std::string wanted = foldCase(text);
  for (int i = 1; i <= count(); ++i) {
    int row = (std::max(after, -1) + i) % count();
    std::string candidate = foldCase(this->text(row));
    if (isWhole ? candidate == wanted : candidate.starts_with(wanted)) return row;
  }
  return -1;
}

int Rows::insert(int at, std::string_view text) {
  rows_.insert(rows_.begin() + at, {std::string(text)});
  if (selected_ >= at) ++selected_;
  return at;
}

LRESULT Rows::remove(int row) {
  if (!has(row)) return LB_ERR;
  rows_.erase(rows_.begin() + row);
  if (selected_ == row) selected_ = -1;
  if (selected_ > row) --selected_;
  return count();
}

}  // namespace platform
