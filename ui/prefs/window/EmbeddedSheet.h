#pragma once
#include <afxdlgs.h>

namespace kiv {

/// A property sheet that is a part of another window, which leads its pages: it has no tabs and no buttons, and all
/// keys are the business of the window around it.
class EmbeddedSheet : public CPropertySheet {
  DECLARE_DYNAMIC(EmbeddedSheet)
public:
  /// Makes the window, as the parent's first control.
  void embed(CWnd& parent, const CRect& place);

  /// Its page fills the sheet.
  void showPage(int index);

  BOOL PreTranslateMessage(MSG*) override { return FALSE; }

protected:
  BOOL OnInitDialog() override;
};

}  // namespace kiv
