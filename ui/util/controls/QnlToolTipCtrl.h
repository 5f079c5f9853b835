#pragma once
#include <afxcmn.h>

namespace kiv {

/// Tips whose texts are resources.
class QnlToolTipCtrl : public CToolTipCtrl {
public:
  /// FALSE without such a text: then there is no tip.
  BOOL AddTool(CWnd* window, UINT textId, LPCRECT area = nullptr, UINT toolId = 0) {
    CString text;
    return text.LoadString(textId) && AddTool(window, text, area, toolId);
  }
  BOOL AddTool(CWnd* window, LPCSTR text, LPCRECT area = nullptr, UINT toolId = 0) {
    return CToolTipCtrl::AddTool(window, text, area, toolId);
  }
};

}  // namespace kiv
