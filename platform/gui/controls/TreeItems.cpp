#include "platform/gui/controls/TreeItems.h"

#include <algorithm>

#include "platform/gui/controls/CopyText.h"
#include "platform/text/CodePage.h"

namespace platform {

TreeItems::Id TreeItems::insert(const TVINSERTSTRUCTA& record) {
  Id parent = idOf(record.hParent);
  if (parent != 0 && !has(parent)) return 0;
  Id id = ++last_;
  items_[id].parent = parent;
  change(id, record.item);
  auto& siblings = items_[parent].children;
  auto place = siblings.end();
  if (record.hInsertAfter == TVI_FIRST) {
    place = siblings.begin();
  } else if (record.hInsertAfter == TVI_SORT) {
    std::string text = foldCase(items_[id].text);
    place = std::ranges::find_if(siblings, [&](Id other) { return foldCase(items_[other].text) > text; });
  } else if (auto after = std::ranges::find(siblings, idOf(record.hInsertAfter)); after != siblings.end()) {
    place = after + 1;
  }
  siblings.insert(place, id);
  return id;
}

void TreeItems::change(Id id, const TVITEMA& record) {
  Item& item = items_[id];
  if (record.mask & TVIF_TEXT) item.text = record.pszText ? record.pszText : "";
  if (record.mask & TVIF_IMAGE) item.image = record.iImage;
  if (record.mask & TVIF_SELECTEDIMAGE) item.selectedImage = record.iSelectedImage;
  if (record.mask & TVIF_CHILDREN) item.promisesChildren = record.cChildren > 0;
  if (record.mask & TVIF_PARAM) item.data = record.lParam;
}

void TreeItems::copy(Id id, TVITEMA& record) const {
  const Item& item = (*this)[id];
  if (record.mask & TVIF_TEXT) copyText(item.text, record.pszText, record.cchTextMax);
  if (record.mask & TVIF_IMAGE) record.iImage = item.image;
  if (record.mask & TVIF_SELECTEDIMAGE) record.iSelectedImage = item.selectedImage;
  if (record.mask & TVIF_CHILDREN) record.cChildren = item.promisesChildren || !item.children.empty();
  if (record.mask & TVIF_PARAM) record.lParam = item.data;
}

void TreeItems::remove(Id id) {
  for (Id child : std::vector(items_[id].children)) remove(child);
  if (id == 0) return;
  std::erase(items_[items_[id].parent].children, id);
  items_.erase(id);
}

std::vector<TreeItems::Row> TreeItems::rows() const {
  std::vector<Row> rows;
  addRows(0, 0, rows);
  return rows;
}

void TreeItems::addRows(Id parent, int level, std::vector<Row>& rows) const {
  const Item& item = (*this)[parent];
  if (!item.isOpen) return;
  for (Id child : item.children) {
    rows.push_back({child, level});
    addRows(child, level + 1, rows);
  }
}

TreeItems::Id TreeItems::beside(Id id, int step) const {
  auto& siblings = (*this)[(*this)[id].parent].children;
  auto place = std::ranges::find(siblings, id) - siblings.begin() + step;
  return place >= 0 && place < static_cast<long>(siblings.size()) ? siblings[static_cast<size_t>(place)] : 0;
}

bool TreeItems::isBelow(Id id, Id ancestor) const {
  while (id != 0 && id != ancestor) id = (*this)[id].parent;
  return id == ancestor;
}

}  // namespace platform
