#pragma once
#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/DropList.h"

namespace platform {

/// A field that opens a list. Its rows live here; the list is a window of its own only while it is open. With
/// CBS_DROPDOWN the field is an edit, in which people may write what is in no row.
class ComboBox : public Control, DropOwner {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;
  /// Of the field: its edit's, or that of the chosen row.
  Answer answerForText(UINT message, WPARAM wParam, LPARAM lParam);
  LRESULT dialogCode(const MSG* message) const;

  // The list
  Answer answerForRows(UINT message, WPARAM wParam, LPARAM lParam);
  Answer answerForList(UINT message, WPARAM wParam, LPARAM lParam);
  Rows& rows() override { return rows_; }
  HFONT listFont() const override { return font(); }
  HWND dropButton() const override { return window_; }
  void choose(int row) override;
  void leave() override;
  void open();
  void close();
  int markedRow() const;

  // What people do
  Answer answerForInput(UINT message, WPARAM wParam, LPARAM lParam);
  /// False when the combo box has no use for the key.
  bool press(int key, bool isAlt);
  void type(char letter);
  void focusWent();
  void showChoice();

  // What is seen (ComboView.cpp)
  void paint(HDC dc, const RECT& area) override;
  Frame frame() const override { return Frame::kOwn; }
  UINT paperMessage() const override { return isEnabled() ? WM_CTLCOLORLISTBOX : WM_CTLCOLORSTATIC; }
  int closedHeight() const;
  void takeHeight(WINDOWPOS& place);
  RECT listArea() const;
  static RECT editArea(const RECT& box);

  void heardFromEdit(WORD what);

  Rows rows_;
  HWND list_ = nullptr;  // while it is open
  bool isMarkedByKey_ = false;
  HWND edit_ = nullptr;
  int listHeight_ = 0, listWidth_ = 0;
};

}  // namespace platform
