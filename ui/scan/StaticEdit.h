#pragma once
#include <functional>

#include "ui/scan/image/Geometry.h"

namespace kiv {

/// The canvas. After a preview it has a rectangle that people move and resize with the mouse:
///
///   idle --- press ---> pressed --- first move ---> dragging --- release ---> idle
///
/// The control is an edit field for no other reason than that it always was one: nobody can type into it.
class StaticEdit : public CEdit {
public:
  /// Hears of each rectangle that was dragged, in inches.
  std::function<void(const ScanInfo::Area&)> onDragged;

  /// Whether people can drag the rectangle.
  void activate(bool isActive) { isActive_ = isActive; }
  /// Draws it as a dotted line from now on, twice a second: black on white and white on black in turn.
  void showRect(const CRect& rect);
  /// Takes it away.
  void hideRect();
  ScanInfo::Area GetInches() const { return RectInInches(rect_, frame().Size()); }
  /// The control with its frame, from the corner of what lies in it.
  CRect frame() const;

private:
  enum class Mode { kIdle, kPressed, kDragging };

  void OnPaint();
  BOOL OnEraseBkgnd(CDC* context);
  void OnLButtonDown(UINT, CPoint point);
  /// A second press that comes soon.
  void OnLButtonDblClk(UINT flags, CPoint point) { OnLButtonDown(flags, point); }
  void OnMouseMove(UINT, CPoint point);
  void OnLButtonUp(UINT, CPoint point);
  void OnTimer(UINT_PTR id);
  /// The edit control's would paste texts.
  void OnContextMenu(CWnd*, CPoint) {}
  BOOL OnSetCursor(CWnd* window, UINT hit, UINT message);
  void drawFrame() const;

  bool isActive_ = false;
  bool isShown_ = false;
  bool isBlack_ = false;  // the dotted line
  Mode mode_ = Mode::kIdle;
  Drag drag_{Hit::kOutside, {}, {}};
  CRect rect_{0, 0, 100, 100};

  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
