#pragma once
#include "platform/gui/controls/Control.h"
#include "platform/gui/controls/EditLines.h"
#include "platform/gui/controls/EditText.h"
#include "platform/gui/controls/Scroller.h"

namespace platform {

/// A field, of one line or of several. It paints in WM_PAINT alone.
class Edit : public Control {
  LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;
  Answer answerForText(UINT message, WPARAM wParam, LPARAM lParam);
  Answer answerForSelection(UINT message, WPARAM wParam, LPARAM lParam);

  // What people do (EditInput.cpp)
  Answer answerForInput(UINT message, WPARAM wParam, LPARAM lParam);
  void type(char letter);
  void press(int key);
  /// The up-down that counts in this field, if there is one: it has a use for two of the arrows.
  HWND upDownBeside() const;
  void click(UINT message, POINT point);
  void copy() const;
  /// As typed: with limit, digits and capitals as the style wants them.
  void enter(std::string letters);

  // What programs do
  void setText(LPCSTR text);
  LRESULT copyLine(int line, LPSTR buffer) const;
  LRESULT selection(DWORD* begin, DWORD* end) const;
  LRESULT dialogCode(const MSG* message) const;

  /// After each change: scrolls, repaints, reports.
  void changed();
  void showCaret();

  // What is seen (EditView.cpp)
  void paint(HDC dc, const RECT& area) override;
  void paintLine(HDC dc, const EditLines& lines, int line, POINT at) const;
  Frame frame() const override { return Frame::kField; }
  UINT paperMessage() const override { return isOpen() ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC; }
  /// Where letters are shown.
  RECT page() const;
  /// Where a line begins: its left border moves with the text.
  int startOf(const EditLines& lines, int line) const;
  size_t indexAt(POINT point) const;
  bool fits(const std::string& text) const;
  /// Calls `use` with the lines as they stand now.
  template <class Use>
  auto withLines(Use use) const {
    return with([&](HDC dc) {
      std::string shown = text_.shown(passwordSign());
      return use(has(ES_MULTILINE)
                     ? EditLines(dc, shown, has(ES_AUTOHSCROLL) ? 0 : page().right - page().left)
                     : EditLines(dc, shown));
    });
  }

  bool isOpen() const { return isEnabled() && !has(ES_READONLY); }
  char passwordSign() const { return has(ES_PASSWORD) ? password_ : '\0'; }

  EditText text_;
  size_t limit_ = 32766;
  char password_ = '*';
  bool isModified_ = false;
  bool isSelecting_ = false;  // by the mouse
  int left_ = 0;              // pixels that have gone out at the left
  Scroller scroller_;
};

}  // namespace platform
