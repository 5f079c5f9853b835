#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/include/winuser.h"

namespace platform {

/// What a list box and a combo box have in common: rows, each with a text and a number of its program's, one of them
/// selected. Knows no window.
class Rows {
public:
  /// What the LB_ messages about rows ask and change; nothing for others. Reports nothing.
  std::optional<LRESULT> answer(UINT message, WPARAM wParam, LPARAM lParam, bool isSorted);

  int count() const { return static_cast<int>(rows_.size()); }
  std::string_view text(int row) const {
    return has(row) ? std::string_view(rows_[static_cast<size_t>(row)].text) : std::string_view();
  }
  int selected() const { return selected_; }
  void select(int row) { selected_ = has(row) ? row : -1; }
  /// The next one behind `after`, round the end, that begins with the text, or is it, in any capitals. -1: none.
  int find(std::string_view text, int after, bool isWhole) const;

private:
  struct Row {
    std::string text;
    LPARAM data = 0;
  };
  bool has(int row) const { return row >= 0 && row < count(); }
  int insert(int at, std::string_view text);
  LRESULT remove(int row);

  std::vector<Row> rows_;
  int selected_ = -1;
};

}  // namespace platform
