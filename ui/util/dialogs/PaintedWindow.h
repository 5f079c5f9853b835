#pragma once
#include <map>
#include <optional>

#include "ui/util/controls/CPalette256.h"
#include "ui/util/controls/CTransStaticBmp.h"
#include "ui/util/controls/transbkstatic.h"
#include "ui/util/links/CGUIUrlLink.h"

namespace kiv {

/// What stands on the white ground of a window that paints its controls itself. They are named by their numbers; the
/// first naming binds the control. What is set after the window has been painted shows with RedrawUnder.
class PaintedControls {
public:
  explicit PaintedControls(CWnd& window) : window_(window) {}

  /// For screens that show 256 colours at a time: those of this picture.
  void useColoursOf(UINT picture) { colours_.CreatePalette256(picture); }

  void setPicture(int control, UINT picture, CTransStaticBmp::Position position = CTransStaticBmp::InParent);
  transbkstatic& setLabel(int control, const CString& text, bool isBold = false);
  transbkstatic& label(int control) { return bind(labels_, control); }
  /// The second picture is that of the pressed button.
  CGUIButton& setButton(int control, const CString& text, UINT picture, UINT pressed);
  /// The text stands that far beside the picture's left edge.
  CGUIUrlLink& setLink(int control, const CString& text, UINT picture, int textStart);
  CGUIUrlLink& link(int control) { return bind(links_, control); }

protected:
  ~PaintedControls() = default;

  /// On the white ground, off the screen.
  virtual void paint(CDC& dc);
  /// Nothing when the window's base has to do it.
  std::optional<LRESULT> handle(UINT message, WPARAM wParam, LPARAM lParam);

private:
  template <class Control>
  Control& bind(std::map<int, Control>& controls, int id) {
    Control& found = controls[id];
    if (!found.m_hWnd) found.SubclassDlgItem(static_cast<UINT>(id), &window_);
    return found;
  }
  void paintGround(HDC dc);

  CWnd& window_;
  CPalette256 colours_;
  // Painted in this order.
  std::map<int, CTransStaticBmp> pictures_;
  std::map<int, CGUIButton> buttons_;
  std::map<int, CGUIUrlLink> links_;
  std::map<int, transbkstatic> labels_;
};

/// A dialog, a page or a sheet with such controls.
template <class Base>
class PaintedWindow : public Base, public PaintedControls {
public:
  template <class... Values>
  explicit PaintedWindow(Values&&... values)
      : Base(std::forward<Values>(values)...), PaintedControls(static_cast<CWnd&>(*this)) {}

protected:
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    const auto result = handle(message, wParam, lParam);
    return result ? *result : Base::WindowProc(message, wParam, lParam);
  }
};

}  // namespace kiv
