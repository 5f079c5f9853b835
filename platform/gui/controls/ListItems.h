#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "platform/include/commctrl.h"

namespace platform {

/// The rows and columns of a list view, in the records that programs know. Knows no window.
class ListItems {
public:
  struct Item {
    std::vector<std::string> texts;  // as far as they were set
    int image = 0;
    LPARAM data = 0;
    UINT state = 0;
  };
  struct Column {
    std::string title;
    int width = 0;
    int format = LVCFMT_LEFT;
  };

  int count() const { return static_cast<int>(items_.size()); }
  bool has(int row) const { return row >= 0 && row < count(); }
  Item& operator[](int row) { return items_[static_cast<size_t>(row)]; }
  const Item& operator[](int row) const { return items_[static_cast<size_t>(row)]; }
  std::string_view text(int row, int column) const;

  int insert(const LVITEMA& record, DWORD style);
  /// All but the state.
  void change(const LVITEMA& record);
  void copy(LVITEMA& record) const;
  void remove(int row) { items_.erase(items_.begin() + row); }
  void clear() { items_.clear(); }
  void sort(PFNLVCOMPARE compare, LPARAM parameter);

  int find(const LVFINDINFOA& wanted, int after) const;
  int next(int after, UINT flags) const;

  std::vector<Column> columns;

private:
  std::vector<Item> items_;
};

}  // namespace platform
