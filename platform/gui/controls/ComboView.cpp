// The combo box's place: its closed height, and its list's.

#include <algorithm>

#include "platform/gui/controls/ComboBox.h"
#include "platform/gui/controls/InnerEdit.h"
#include "platform/gui/screen/Screens.h"

namespace platform {
namespace {

constexpr int kBorder = 2;       // of the list, above and below its rows together
constexpr int kAroundField = 8;  // above and below the text, together
constexpr int kUsualRows = 8;    // when no program has said how high the list is

}  // namespace

void ComboBox::paint(HDC dc, const RECT& area) {
  if (edit_) enableLikeOwner(edit_);
  look::States states = lookStates() | (list_ ? look::kPressed : 0);
  look::comboBox(dc, area, edit_ ? "" : rows_.text(rows_.selected()), states);
}

int ComboBox::closedHeight() const {
  return textHeight() + kAroundField;
}

/// Programs give the height of the open box. One that moves it with its closed height leaves the list as it was.
void ComboBox::takeHeight(WINDOWPOS& place) {
  if (place.flags & SWP_NOSIZE) return;
  int closed = closedHeight();
  if (place.cy > closed) listHeight_ = place.cy - closed;
  place.cy = closed;
  RECT field = editArea({0, 0, place.cx, closed});
  if (edit_)
    MoveWindow(edit_, field.left, field.top, field.right - field.left, field.bottom - field.top, TRUE);
}

/// One pixel further left than the field: its text then begins where that of a closed list does.
RECT ComboBox::editArea(const RECT& box) {
  RECT field = look::comboField(box);
  --field.left;
  return field;
}

/// On the screen: below the field, or above it where there is more room. Whole rows, and no more than there are.
RECT ComboBox::listArea() const {
  RECT box{};
  GetWindowRect(window_, &box);
  int height = textHeight(), room = (listHeight_ - kBorder) / height;
  int rows = std::clamp(rows_.count(), 1, room > 0 ? room : kUsualRows);
  int width = std::max<int>(listWidth_, box.right - box.left), whole = rows * height + kBorder;
  const auto free = screen::freeAreaAt({box.left, box.bottom});
  bool fitsBelow = box.bottom + whole <= free.bottom || box.top - free.top < whole;
  int top = fitsBelow ? box.bottom : box.top - whole;
  return {box.left, top, box.left + width, top + whole};
}

void ComboBox::heardFromEdit(WORD what) {
  switch (what) {
    case EN_SETFOCUS:
      return report(CBN_SETFOCUS);
    case EN_KILLFOCUS:
      focusWent();
      return report(CBN_KILLFOCUS);
    case EN_UPDATE:
      return report(CBN_EDITUPDATE);
    case EN_CHANGE:
      return report(CBN_EDITCHANGE);
  }
}

}  // namespace platform
