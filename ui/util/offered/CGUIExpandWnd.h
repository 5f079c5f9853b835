#pragma once
#include <vector>

#include "ui/util/controls/CTransparentBmp.h"

namespace kiv {

/// A dialog in a dialog that has four sizes and shows only the controls for which there is room. At its lower edge it
/// keeps a button that changes the size.
class CGUIExpandWnd : public CDialog {
  DECLARE_DYNAMIC(CGUIExpandWnd)
public:
  enum Size { kExpanded = 1, kMiddle, kCollapsed, kCollapsedToo };

  CGUIExpandWnd() = default;
  CGUIExpandWnd(UINT templateId, CWnd* parent) : CDialog(templateId, parent) {}

  /// Where it lies in its parent in each size.
  void Init(const CRect& collapsed, const CRect& middle, const CRect& expanded);
  void InitMinSize2(const CRect& collapsedToo) { places_[kCollapsedToo] = collapsedToo; }
  /// The controls that it shows and hides.
  void InitIDArray(const int* ids, int count) { ids_.assign(ids, ids + count); }
  void InitExpandButton(CWnd* button, BOOL isThere) { button_ = isThere ? button : nullptr; }
  /// In the upper left corner.
  void InitBmp(UINT id, COLORREF transparent) { title_.LoadTransparent(id, transparent, nullptr); }
  /// Nothing depends on them.
  void SetXNotchValue(int) {}
  void SetYNotchValue(int) {}

  /// Another number than these is kExpanded.
  void SetSize(int size);
  int GetSize() const { return size_; }
  void SetWindowRect(const CRect& place);
  /// After a change of size.
  void UpdateVisibleControls();
  /// A line around it, and the title.
  void DrawControl(CDC* dc);

  /// Enter and Escape do not close it.
  BOOL PreTranslateMessage(MSG* message) override;
  UINT OnGetDlgCode() { return static_cast<UINT>(Default()) | DLGC_WANTALLKEYS; }

private:
  CRect areaOf(CWnd& control) const;

  CRect places_[kCollapsedToo + 1];
  int size_ = kMiddle;
  CWnd* button_ = nullptr;
  std::vector<int> ids_;
  CTransparentBmp title_;
};

/// Up to three panes, of which one is expanded while the others make room.
class CGUIExpandWndControl : public CObject {
  DECLARE_DYNAMIC(CGUIExpandWndControl)
public:
  /// The second and the third may be null.
  void Init(const CRect*, CGUIExpandWnd* first, CGUIExpandWnd* second, CGUIExpandWnd* third);
  void ExpandFirstWnd() {
    setSizes({CGUIExpandWnd::kExpanded, CGUIExpandWnd::kCollapsed, CGUIExpandWnd::kCollapsed});
  }
  void ExpandSecondWnd() {
    setSizes({CGUIExpandWnd::kCollapsed, CGUIExpandWnd::kExpanded, CGUIExpandWnd::kCollapsed});
  }
  void ExpandThirdWnd() {
    setSizes({CGUIExpandWnd::kCollapsed, CGUIExpandWnd::kCollapsedToo, CGUIExpandWnd::kExpanded});
  }
  void ExpandAllEqually() {
    setSizes({CGUIExpandWnd::kMiddle, CGUIExpandWnd::kMiddle, CGUIExpandWnd::kMiddle});
  }
  /// Nothing depends on it.
  void InitExpandButton(CWnd*, int) {}

private:
  void setSizes(const std::vector<int>& sizes);

  std::vector<CGUIExpandWnd*> panes_;
};

}  // namespace kiv
