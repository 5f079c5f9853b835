#pragma once
#include <map>
#include <string>
#include <vector>

#include "platform/include/commctrl.h"

namespace platform {

/// The items of a tree and their relations. Handles are numbers that never come again; 0 is the root, which nobody
/// sees.
class TreeItems {
public:
  using Id = uintptr_t;
  struct Item {
    Id parent = 0;
    std::vector<Id> children;
    std::string text;
    int image = 0, selectedImage = 0;
    bool promisesChildren = false;
    bool isOpen = false;
    LPARAM data = 0;
  };
  struct Row {
    Id id;
    int level;
  };

  TreeItems() { items_[0].isOpen = true; }

  static Id idOf(HTREEITEM handle) { return handle == TVI_ROOT ? 0 : reinterpret_cast<Id>(handle); }
  static HTREEITEM handleOf(Id id) { return reinterpret_cast<HTREEITEM>(id); }

  bool has(Id id) const { return id != 0 && items_.contains(id); }
  Item& operator[](Id id) { return items_.at(id); }
  const Item& operator[](Id id) const { return items_.at(id); }
  int count() const { return static_cast<int>(items_.size()) - 1; }

  /// 0 when there is no such parent.
  Id insert(const TVINSERTSTRUCTA& record);
  void change(Id id, const TVITEMA& record);
  void copy(Id id, TVITEMA& record) const;
  /// With all below it.
  void remove(Id id);

  /// What one sees: all whose parents are open.
  std::vector<Row> rows() const;
  Id beside(Id id, int step) const;
  bool isBelow(Id id, Id ancestor) const;

private:
  void addRows(Id parent, int level, std::vector<Row>& rows) const;

  std::map<Id, Item> items_;
  Id last_ = 0;
};

}  // namespace platform
