#pragma once
#include <afxwin.h>

namespace kiv {

/// A flat caption with a text and a close box, in place of the window's own.
class CCaptionBar : public CWnd {
public:
  /// Takes the window over, which must not have an object of its own.
  void Initialize(CWnd* window) { SubclassWindow(window->m_hWnd); }
  void SetCaptionText(const CString& text) { text_ = text; }
  void SetCaptionBkColor(COLORREF colour) { colour_ = colour; }

protected:
  void OnNcPaint();
  BOOL OnNcActivate(BOOL);
  DECLARE_MESSAGE_MAP()

private:
  CString text_;
  COLORREF colour_ = GetSysColor(COLOR_ACTIVECAPTION);
};

}  // namespace kiv
