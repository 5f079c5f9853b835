#pragma once
#include <afxwin.h>

namespace kiv {

/// An item of a menu that is a dialog: light yellow, and in the colours of a selection under the mouse. The control in
/// the template is a STATIC with SS_NOTIFY. CNavigator leads the keyboard through several of them.
class Cstatbk : public CStatic {
  DECLARE_DYNAMIC(Cstatbk)
public:
  /// WM_COMMAND to the window that was given: the mouse has come to the item whose number is in lParam.
  static constexpr WPARAM kEntered = 1124;
  static constexpr COLORREF kGround = RGB(255, 255, 225);

  Cstatbk() { setColours(); }

  void SetIDENT(int number) { number_ = number; }
  void InitWnd(HWND told) { told_ = told; }
  /// An item with this text is an empty one.
  void InitIDSEmptyStr(const CString& text) { emptyText_ = text; }

  /// FALSE: it is disabled, empty or without a number, and stays as it is.
  BOOL Highlight();
  /// Whichever item has captured the mouse loses it.
  void Unhighlight();
  BOOL HitTest(CPoint point) const;
  /// Its text, on a context of the parent.
  void DrawControl(CDC* dc);

protected:
  void OnMouseMove(UINT flags, CPoint point);
  BOOL OnEraseBkgnd(CDC*) { return FALSE; }
  HBRUSH CtlColor(CDC* dc, UINT kind);
  void OnSysColorChange();
  DECLARE_MESSAGE_MAP()

private:
  void setHighlighted(bool isHighlighted);
  void setColours();

  int number_ = -1;
  HWND told_ = nullptr;
  CString emptyText_;
  bool isHighlighted_ = false;
  CBrush ground_;
  COLORREF textColour_;
};

}  // namespace kiv
