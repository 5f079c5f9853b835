#pragma once
#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/ListItems.h"
#include "platform/gui/controls/Scroller.h"

namespace platform {

constexpr UINT kUncheckedBox = 0x1000, kCheckedBox = 0x2000;  // of LVIS_STATEIMAGEMASK

/// A list with columns, or of rows with small icons.
///
/// People's keys and clicks are told in this order: LVN_KEYDOWN, then the selection moves; the selection moves, then
/// NM_CLICK and its like. Programs post themselves a message in the first and read the selection in the second.
class ListView : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;
  Answer answerForItems(UINT message, WPARAM wParam, LPARAM lParam);
  Answer answerForStates(UINT message, WPARAM wParam, LPARAM lParam);
  Answer answerForColumns(UINT message, WPARAM wParam, LPARAM lParam);

  // What people do (ListInput.cpp)
  Answer answerForInput(UINT message, WPARAM wParam, LPARAM lParam);
  void press(POINT point, bool isRight);
  void clicked(UINT what, POINT point) const;
  void key(int key);
  void search(char letter);
  /// The focus goes to the row, and the selection with it as Shift and Control say.
  void goTo(int row);
  void toggleCheck(int row);

  // States
  int focused() const { return items_.next(-1, LVNI_FOCUSED); }
  int selected() const { return items_.next(-1, LVNI_SELECTED); }
  /// Of one row or, below 0, of all.
  void setState(int row, UINT state, UINT mask);
  /// Tells the parent, if it is a change.
  void become(int row, UINT state);
  int insert(const LVITEMA& record);
  bool remove(int row);

  // What is seen (ListLook.cpp)
  Answer answerForPlaces(UINT message, WPARAM wParam, LPARAM lParam);
  Frame frame() const override { return Frame::kField; }
  UINT paperMessage() const override { return isEnabled() ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC; }
  void paint(HDC dc, const RECT& area) override;
  void paintHeader(HDC dc, const RECT& area) const;
  void paintRow(HDC dc, int row) const;
  /// After each change: new scroll bar, new picture.
  void arrange();

  bool isReport() const { return (style() & LVS_TYPEMASK) == LVS_REPORT; }
  bool hasChecks() const { return extendedStyle_ & LVS_EX_CHECKBOXES; }
  int headerHeight() const;
  int rowHeight() const;
  int page() const;
  RECT rowArea(int row) const;
  /// The column's part of a row, or of the header; the first one's with icon and check box.
  RECT cell(int column, const RECT& row) const;
  RECT checkArea(int row) const;
  RECT iconArea(int row) const;
  RECT labelArea(int row) const;
  int hit(LVHITTESTINFO& question) const;
  int headerAt(POINT point) const;
  void setWidth(int column, int width);

  ListItems items_;
  Scroller scroller_;
  DWORD extendedStyle_ = 0;
  int mark_ = -1;  // where a selection of several rows begins
  HIMAGELIST smallIcons_ = nullptr, otherIcons_ = nullptr;
};

}  // namespace platform
