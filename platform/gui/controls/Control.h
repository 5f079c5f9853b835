#pragma once
// Controls: each is a class of its own, in a file of its own, with its state, what it answers to messages, and one
// paint(), which calls the painter. What they share stands here, the table of them all in Controls.cpp: a new control
// is its file, a line there and a row in the gallery.
//
// They use the documented calls and the painter alone, so they could live in any program. All is read anew when it
// is needed, styles above all: programs change them at any time. And each call out, a message to the parent as well as
// a question, may destroy the control's window. The object stays until its last message has returned; what it still
// does with its window then fails, without harm.

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "platform/gui/look/Look.h"

namespace platform {

class Control {
public:
  virtual ~Control() = default;

  using Make = std::shared_ptr<Control> (*)();
  /// The window procedure of all: `make` is what tells them apart.
  static LRESULT receive(Make make, HWND window, UINT message, WPARAM wParam, LPARAM lParam);

protected:
  /// What a control does not know itself it hands on to this one, and each key, too: from here help and menus open.
  virtual LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam);
  /// A control that knows many messages answers them by subject, in an answerForText() and the like. Nothing: the
  /// message is for another one.
  using Answer = std::optional<LRESULT>;
  /// On the paper already, with the control's font selected.
  virtual void paint(HDC dc, const RECT& area) = 0;
  /// What a control makes of WS_BORDER when it is made: fields lie deep, and some paint an edge of their own.
  enum class Frame { kAsStyled, kField, kAlwaysField, kOwn };
  virtual Frame frame() const { return Frame::kAsStyled; }
  /// Which WM_CTLCOLOR message asks the parent for the paper.
  virtual UINT paperMessage() const { return WM_CTLCOLORSTATIC; }
  /// The paper goes under all of it, unless a control leaves some to its parent.
  virtual void layPaper(HDC dc, const RECT& area, HBRUSH paper);

  DWORD style() const { return static_cast<DWORD>(GetWindowLongA(window_, GWL_STYLE)); }
  bool has(DWORD bits) const { return style() & bits; }
  bool isEnabled() const { return !has(WS_DISABLED); }
  bool hasFocus() const { return GetFocus() == window_; }
  look::States lookStates() const {
    return (isEnabled() ? 0 : look::kDisabled) | (hasFocus() ? look::kFocused : 0);
  }
  RECT area() const;
  std::string text() const;
  HWND parent() const { return GetParent(window_); }
  int id() const { return GetDlgCtrlID(window_); }

  /// The brush, or null; sets the text's colours as the parent wants them.
  HBRUSH askPaper(HDC dc) const;
  /// When the thread comes to it.
  void repaint() const { InvalidateRect(window_, nullptr, FALSE); }
  /// At once: for what must be seen while a handler works.
  void repaintNow() const;
  /// Draws outside WM_PAINT, or measures; the control's font is selected.
  template <class Draw>
  auto with(Draw draw) const {
    HDC dc = GetDC(window_);
    HGDIOBJ oldFont = SelectObject(dc, font());
    struct End {
      HWND window;
      HDC dc;
      HGDIOBJ font;
      ~End() {
        SelectObject(dc, font);
        ReleaseDC(window, dc);
      }
    } end{window_, dc, oldFont};
    return draw(dc);
  }
  HFONT font() const { return font_ ? font_ : look::font(); }
  /// Of a line in the control's font.
  int textHeight() const {
    return with([](HDC dc) { return static_cast<int>(look::textSize(dc, "X").cy); });
  }

  /// Tells the parent by WM_COMMAND.
  void report(WORD what) const;
  /// Tells it by WM_NOTIFY, with a record that begins with an NMHDR, and answers what it says.
  template <class Record>
  LRESULT notify(UINT what, Record& record) const {
    auto& header = reinterpret_cast<NMHDR&>(record);
    header = {window_, static_cast<UINT_PTR>(id()), what};
    return SendMessageA(parent(), WM_NOTIFY, header.idFrom, reinterpret_cast<LPARAM>(&record));
  }
  LRESULT notify(UINT what) const {
    NMHDR plain;
    return notify(what, plain);
  }

  HWND window_ = nullptr;

private:
  void draw(HDC dc);
  void takeFrame();

  std::shared_ptr<Control> itself_;  // until its window has gone
  HFONT font_ = nullptr;             // its program's
};

/// Where a mouse message happened. Outside the window, under capture, the numbers are below 0 or beyond it.
inline POINT pointOf(LPARAM lParam) {
  return {static_cast<SHORT>(LOWORD(static_cast<uintptr_t>(lParam))),
          static_cast<SHORT>(HIWORD(static_cast<uintptr_t>(lParam)))};
}
inline bool isHeld(int key) {
  return GetKeyState(key) < 0;
}
/// What goes on while the mouse is held: after how many milliseconds, and then each.
constexpr UINT kFirstRepeat = 300, kNextRepeat = 50;

inline bool contains(const RECT& area, POINT point) {
  return point.x >= area.left && point.x < area.right && point.y >= area.top && point.y < area.bottom;
}

}  // namespace platform
