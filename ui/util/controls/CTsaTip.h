#pragma once
#include <afxwin.h>

namespace kiv {

class CTSAButton;

/// A small label near a tab button, in a window of its own that never becomes the active one.
class CTsaTip : public CWnd {
  DECLARE_DYNAMIC(CTsaTip)
public:
  using CWnd::Create;
  /// Not to be seen yet. A click on it counts for the button.
  BOOL Create(CWnd* parent, const CString& text, DWORD textColour, DWORD groundColour, DWORD borderColour,
              CTSAButton* button);
  /// As large as its text, with its corner there on the screen.
  void Show(CPoint corner);
  void Hide() { ShowWindow(SW_HIDE); }

protected:
  void OnPaint();
  void OnLButtonUp(UINT flags, CPoint point);
  void OnMouseMove(UINT flags, CPoint point);
  DECLARE_MESSAGE_MAP()

private:
  CString text_;
  COLORREF textColour_ = 0, groundColour_ = 0, borderColour_ = 0;
  CTSAButton* button_ = nullptr;
};

}  // namespace kiv
