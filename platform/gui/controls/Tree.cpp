#include <algorithm>

#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/Scroller.h"
#include "platform/gui/controls/TreeItems.h"

namespace platform {
namespace {

constexpr int kIndent = 19, kOpenBox = 9, kIcon = 16, kGap = 3;

class Tree : public Control {
  using Id = TreeItems::Id;

  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (scroller_.take(window_, message, wParam, lParam)) return 0;
    if (auto result = answerForItems(message, wParam, lParam)) return *result;
    if (auto result = answerForPlaces(message, wParam, lParam)) return *result;
    switch (message) {
      case WM_SIZE:
        arrange();
        return 0;
      case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
      case WM_LBUTTONDOWN:
      case WM_LBUTTONDBLCLK:
        press(pointOf(lParam), message == WM_LBUTTONDBLCLK);
        return 0;
      case WM_KEYDOWN:
        key(static_cast<int>(wParam));
        break;
      case TVM_GETIMAGELIST:
        return reinterpret_cast<LRESULT>(icons_);
      case TVM_SETIMAGELIST: {
        auto previous = std::exchange(icons_, reinterpret_cast<HIMAGELIST>(lParam));
        repaint();
        return reinterpret_cast<LRESULT>(previous);
      }
    }
    return Control::answer(message, wParam, lParam);
  }

  // ---- items --------------------------------------------------------------------------------------------------

  Answer answerForItems(UINT message, WPARAM wParam, LPARAM lParam) {
    Id id = TreeItems::idOf(reinterpret_cast<HTREEITEM>(lParam));
    switch (message) {
      case TVM_INSERTITEMA: {
        Id added = items_.insert(*reinterpret_cast<TVINSERTSTRUCTA*>(lParam));
        arrange();
        return static_cast<LRESULT>(added);
      }
      case TVM_DELETEITEM:
        return remove(id);
      case TVM_GETITEMA:
      case TVM_SETITEMA: {
        auto* record = reinterpret_cast<TVITEMA*>(lParam);
        Id item = TreeItems::idOf(record->hItem);
        if (!items_.has(item)) return FALSE;
        message == TVM_GETITEMA ? items_.copy(item, *record) : items_.change(item, *record);
        repaint();
        return TRUE;
      }
      case TVM_GETCOUNT:
        return items_.count();
      case TVM_EXPAND:
        return items_.has(id) && open(id, wParam == TVE_TOGGLE ? !items_[id].isOpen : wParam == TVE_EXPAND);
      case TVM_SELECTITEM:
        if (id != 0 && !items_.has(id)) return FALSE;
        if (wParam == TVGN_CARET) select(id);
        return TRUE;
      case TVM_GETNEXTITEM:
        return static_cast<LRESULT>(next(wParam, id));
      case TVM_ENSUREVISIBLE:
        if (!items_.has(id)) return FALSE;
        show(id);
        return TRUE;
    }
    return std::nullopt;
  }

  std::vector<TreeItems::Row> rows() const { return items_.rows(); }
  int rowOf(Id id) const {
    auto all = rows();
    auto found = std::ranges::find(all, id, &TreeItems::Row::id);
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
  }

  Id next(WPARAM how, Id id) const {
    if (how == TVGN_CARET) return selected_;
    if (how == TVGN_ROOT || id == 0) return items_[0].children.empty() ? 0 : items_[0].children.front();
    if (!items_.has(id)) return 0;
    switch (how) {
      case TVGN_PARENT:
        return items_[id].parent;
      case TVGN_CHILD:
        return items_[id].children.empty() ? 0 : items_[id].children.front();
      case TVGN_NEXT:
        return items_.beside(id, 1);
      case TVGN_PREVIOUS:
        return items_.beside(id, -1);
    }
    return 0;
  }

  BOOL remove(Id id) {
    if (id != 0 && !items_.has(id)) return FALSE;
    if (items_.isBelow(selected_, id)) selected_ = 0;
    items_.remove(id);
    arrange();
    return TRUE;
  }

  LRESULT tell(UINT what, Id before, Id now, WPARAM action = 0) const {
    NMTREEVIEWA told{};
    told.action = static_cast<UINT>(action);
    auto describe = [&](TVITEMA& item, Id id) {
      item.mask = TVIF_HANDLE | TVIF_PARAM;
      item.hItem = TreeItems::handleOf(id);
      if (items_.has(id)) item.lParam = items_[id].data;
    };
    describe(told.itemOld, before);
    describe(told.itemNew, now);
    return notify(what, told);
  }

  void select(Id id) {
    Id before = selected_;
    if (id == before || tell(TVN_SELCHANGINGA, before, id)) return;
    selected_ = id;
    if (id) show(id);
    repaint();
    tell(TVN_SELCHANGEDA, before, id);
  }

  /// Programs fill an item when it is about to open, and may refuse.
  bool open(Id id, bool isOpen) {
    const WPARAM action = isOpen ? TVE_EXPAND : TVE_COLLAPSE;
    if (items_[id].isOpen == isOpen || tell(TVN_ITEMEXPANDINGA, 0, id, action) || !items_.has(id))
      return false;
    items_[id].isOpen = isOpen;
    if (!isOpen && selected_ != id && items_.isBelow(selected_, id)) select(id);
    arrange();
    tell(TVN_ITEMEXPANDEDA, 0, id, action);
    return true;
  }

  void show(Id id) {
    for (Id above = items_[id].parent; above != 0; above = items_[above].parent) items_[above].isOpen = true;
    arrange();
    scroller_.show(rowOf(id));
  }

  void press(POINT point, bool isDouble) {
    SetFocus(window_);
    int row = rowAt(point);
    if (row < 0) return;
    Id id = rows()[static_cast<size_t>(row)].id;
    bool isOnBox = contains(boxArea(row), point);
    if (!isOnBox) select(id);
    if ((isOnBox || isDouble) && items_.has(id)) open(id, !items_[id].isOpen);
  }

  void key(int key) {
    if (items_.has(selected_) && (key == VK_LEFT || key == VK_RIGHT)) return deeper(key == VK_RIGHT);
    auto all = rows();
    auto row = rowByKey(key, rowOf(selected_), static_cast<int>(all.size()), page());
    if (row) select(all[static_cast<size_t>(*row)].id);
  }

  /// Opens the item, or goes into it when it is open; the other way round for what lies above.
  void deeper(bool isWanted) {
    const auto& item = items_[selected_];
    if (item.isOpen != isWanted && (item.promisesChildren || !item.children.empty()))
      open(selected_, isWanted);
    else if (Id next = isWanted ? (item.children.empty() ? 0 : item.children.front()) : item.parent)
      select(next);
  }

  // ---- place --------------------------------------------------------------------------------------------------

  Answer answerForPlaces(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
      case TVM_GETITEMRECT: {  // the record begins with the item
        auto& place = *reinterpret_cast<RECT*>(lParam);
        Id asked = *reinterpret_cast<Id*>(lParam);
        int row = rowOf(asked);
        if (row < 0) return FALSE;
        place = wParam ? labelArea(row) : rowArea(row);
        return TRUE;
      }
      case TVM_HITTEST: {
        auto& question = *reinterpret_cast<TVHITTESTINFO*>(lParam);
        int row = rowAt(question.pt);
        bool isOnBox = row >= 0 && contains(boxArea(row), question.pt);
        question.flags = row < 0 ? TVHT_NOWHERE : isOnBox ? TVHT_ONITEMBUTTON : TVHT_ONITEMLABEL;
        question.hItem = TreeItems::handleOf(row < 0 ? 0 : rows()[static_cast<size_t>(row)].id);
        return reinterpret_cast<LRESULT>(question.hItem);
      }
    }
    return std::nullopt;
  }

  Frame frame() const override { return Frame::kField; }
  UINT paperMessage() const override { return isEnabled() ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC; }

  int rowHeight() const { return std::max(textHeight() + 3, kIcon); }
  int page() const { return std::max<int>(area().bottom / rowHeight(), 1); }
  void arrange() {
    scroller_.set(static_cast<int>(rows().size()), page());
    repaint();
  }
  RECT rowArea(int row) const {
    RECT rest = scroller_.rest(area());
    int height = rowHeight(), top = (row - scroller_.first()) * height;
    return {rest.left, top, rest.right, top + height};
  }
  int rowAt(POINT point) const {
    int row = scroller_.first() + point.y / rowHeight();
    return point.y >= 0 && row < static_cast<int>(rows().size()) ? row : -1;
  }
  RECT boxArea(int row) const {
    RECT place = rowArea(row);
    place.left += rows()[static_cast<size_t>(row)].level * kIndent + kGap;
    place.top += (place.bottom - place.top - kOpenBox) / 2;
    return {place.left, place.top, place.left + kOpenBox, place.top + kOpenBox};
  }
  RECT labelArea(int row) const {
    RECT place = rowArea(row);
    place.left = boxArea(row).right + kGap + (icons_ ? kIcon + kGap : 0);
    auto& text = items_[rows()[static_cast<size_t>(row)].id].text;
    place.right = place.left +
                  with([&](HDC dc) { return look::textSize(dc, text, DT_SINGLELINE | DT_NOPREFIX).cx; }) + 4;
    return place;
  }

  void paint(HDC dc, const RECT& area) override {
    auto all = rows();
    for (int row = scroller_.first(); row < static_cast<int>(all.size()) && rowArea(row).top < area.bottom;
         ++row) {
      auto [id, level] = all[static_cast<size_t>(row)];
      auto& item = items_[id];
      bool isSelected = id == selected_, hasChildren = item.promisesChildren || !item.children.empty();
      RECT box = boxArea(row), label = labelArea(row);
      if (hasChildren && has(TVS_HASBUTTONS)) look::openBox(dc, {box.left, box.top}, item.isOpen);
      if (icons_)
        ImageList_Draw(icons_, isSelected ? item.selectedImage : item.image, dc, label.left - kIcon - kGap,
                       rowArea(row).top, ILD_TRANSPARENT);
      look::States states = lookStates() & look::kDisabled;
      if (isSelected && (hasFocus() || has(TVS_SHOWSELALWAYS)))
        states |= look::kSelected | (hasFocus() ? look::kFocused : look::kFaded);
      look::row(dc, label, item.text, states);
    }
    scroller_.paint(dc, area);
  }

  TreeItems items_;
  Scroller scroller_;
  Id selected_ = 0;
  HIMAGELIST icons_ = nullptr;
};

}  // namespace

std::shared_ptr<Control> makeTree() {
  return std::make_shared<Tree>();
}

}  // namespace platform
