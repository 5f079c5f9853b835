// Tabs above a page.
//
//     0  the selected tab, 2 larger on three sides
//     2  the others
//    21  the page's edge, 2 wide; with several rows of tabs it begins lower
//    25  what is on the page

#include <algorithm>
#include <vector>

#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/CopyText.h"
#include "platform/include/commctrl.h"

namespace platform {
namespace {

constexpr int kAround = 2;   // by what the selected tab is larger
constexpr int kBeside = 12;  // the text's distance from both sides, together
constexpr int kAbove = 6;    // the same above and below
constexpr int kPageEdge = 4;

class Tab : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (auto result = answerForItems(message, wParam, lParam)) return *result;
    switch (message) {
      case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS;
      case WM_LBUTTONDOWN: {
        int hit = itemAt(pointOf(lParam));
        if (hit < 0) return 0;
        if (!has(TCS_FOCUSNEVER)) SetFocus(window_);
        choose(hit);
        return 0;
      }
      case WM_KEYDOWN: {
        NMLVKEYDOWN key{{}, static_cast<WORD>(wParam), 0};
        notify(TCN_KEYDOWN, key);
        if (wParam == VK_LEFT || wParam == VK_UP) choose(selected_ - 1);
        if (wParam == VK_RIGHT || wParam == VK_DOWN) choose(selected_ + 1);
        break;
      }
      case TCM_GETITEMRECT:
        if (!has(static_cast<int>(wParam))) return FALSE;
        *reinterpret_cast<RECT*>(lParam) = arrange().places[wParam];
        return TRUE;
      case TCM_HITTEST: {
        auto& question = *reinterpret_cast<TCHITTESTINFO*>(lParam);
        int hit = itemAt(question.pt);
        question.flags = hit < 0 ? TCHT_NOWHERE : TCHT_ONITEM;
        return hit;
      }
      case TCM_GETROWCOUNT:
        return arrange().rows;
      case TCM_ADJUSTRECT:
        adjust(*reinterpret_cast<RECT*>(lParam), wParam);
        return 0;
    }
    return Control::answer(message, wParam, lParam);
  }

  // ---- items --------------------------------------------------------------------------------------------------

  struct Item {
    std::string text;
    int image = -1;
    LPARAM data = 0;
  };

  Answer answerForItems(UINT message, WPARAM wParam, LPARAM lParam) {
    auto index = static_cast<int>(wParam);
    auto* item = reinterpret_cast<TCITEMA*>(lParam);
    switch (message) {
      case TCM_INSERTITEMA:
        return insert(index, *item);
      case TCM_SETITEMA:
        return has(index) ? change(items_[wParam], *item) : FALSE;
      case TCM_GETITEMA:
        return has(index) ? copy(items_[wParam], *item) : FALSE;
      case TCM_DELETEITEM:
        return remove(index);
      case TCM_DELETEALLITEMS:
        items_.clear();
        selected_ = -1;
        repaint();
        return TRUE;
      case TCM_GETITEMCOUNT:
        return static_cast<LRESULT>(items_.size());
      case TCM_GETCURFOCUS:
      case TCM_GETCURSEL:
        return selected_;
      case TCM_SETCURSEL: {
        int previous = selected_;
        selected_ = has(index) ? index : -1;
        repaint();
        return previous;
      }
      case TCM_SETCURFOCUS:
        choose(index);
        return 0;
    }
    return std::nullopt;
  }

  using Control::has;
  bool has(int index) const { return index >= 0 && index < static_cast<int>(items_.size()); }

  int insert(int index, const TCITEMA& given) {
    index = std::clamp(index, 0, static_cast<int>(items_.size()));
    change(*items_.emplace(items_.begin() + index), given);
    selected_ = selected_ < 0 ? 0 : selected_ + (index <= selected_);
    return index;
  }
  BOOL change(Item& item, const TCITEMA& given) {
    if (given.mask & TCIF_TEXT) item.text = given.pszText ? given.pszText : "";
    if (given.mask & TCIF_IMAGE) item.image = given.iImage;
    if (given.mask & TCIF_PARAM) item.data = given.lParam;
    repaint();
    return TRUE;
  }
  static BOOL copy(const Item& item, TCITEMA& record) {
    if (record.mask & TCIF_TEXT) copyText(item.text, record.pszText, record.cchTextMax);
    if (record.mask & TCIF_IMAGE) record.iImage = item.image;
    if (record.mask & TCIF_PARAM) record.lParam = item.data;
    return TRUE;
  }
  BOOL remove(int index) {
    if (!has(index)) return FALSE;
    items_.erase(items_.begin() + index);
    if (selected_ == index) selected_ = -1;
    if (selected_ > index) --selected_;
    repaint();
    return TRUE;
  }

  /// As people do it: the program may refuse, and hears of it.
  void choose(int index) {
    if (!has(index) || index == selected_ || notify(TCN_SELCHANGING)) return;
    selected_ = index;
    repaint();
    notify(TCN_SELCHANGE);
  }

  // ---- where all is -------------------------------------------------------------------------------------------

  struct Arrangement {
    std::vector<RECT> places;
    int rows = 1;
    int pageTop = 0;
  };

  Arrangement arrange() const {
    return with([&](HDC dc) {
      Arrangement all;
      int height = textHeight() + kAbove, room = area().right - 2 * kAround;
      int x = kAround, row = 0;
      std::vector<int> rows;
      for (auto& item : items_) {
        int width = static_cast<int>(look::textSize(dc, item.text).cx) + kBeside;
        if (has(TCS_MULTILINE) && x > kAround && x + width > room) x = kAround, ++row;
        all.places.push_back({x, 0, x + width, height});
        rows.push_back(row);
        x += width;
      }
      all.rows = row + 1;
      all.pageTop = kAround + all.rows * height;
      // The row of the selected tab stands on the page, the others above it.
      int lowest = has(selected_) ? rows[static_cast<size_t>(selected_)] : row;
      for (size_t i = 0; i < rows.size(); ++i) {
        int level = (rows[i] - lowest - 1 + all.rows) % all.rows;
        all.places[i].top = kAround + level * height;
        all.places[i].bottom = all.places[i].top + height;
      }
      if (all.rows == 1 && x > room) squeeze(all.places, x - kAround, room - kAround);
      return all;
    });
  }
  /// In one row all tabs can be reached, however narrow they become.
  static void squeeze(std::vector<RECT>& places, int from, int to) {
    for (auto& place : places) {
      place.left = kAround + (place.left - kAround) * to / from;
      place.right = kAround + (place.right - kAround) * to / from;
    }
  }

  int itemAt(POINT point) const {
    Arrangement all = arrange();
    auto found = std::ranges::find_if(all.places, [&](auto& place) { return contains(place, point); });
    return found == all.places.end() ? -1 : static_cast<int>(found - all.places.begin());
  }

  void adjust(RECT& rect, bool isToWindow) const {
    int sign = isToWindow ? -1 : 1;
    rect.left += sign * kPageEdge;
    rect.top += sign * (arrange().pageTop + kPageEdge);
    rect.right -= sign * kPageEdge;
    rect.bottom -= sign * kPageEdge;
  }

  void paint(HDC dc, const RECT& area) override {
    Arrangement all = arrange();
    look::raisedEdge(dc, {area.left, all.pageTop, area.right, area.bottom});
    auto draw = [&](int i, look::States states) {
      look::tab(dc, all.places[static_cast<size_t>(i)], items_[static_cast<size_t>(i)].text, states);
    };
    for (int i = 0; has(i); ++i)
      if (i != selected_) draw(i, lookStates() & look::kDisabled);
    if (has(selected_)) draw(selected_, lookStates() | look::kSelected);
  }

  std::vector<Item> items_;
  int selected_ = -1;
};

}  // namespace

std::shared_ptr<Control> makeTab() {
  return std::make_shared<Tab>();
}

}  // namespace platform
