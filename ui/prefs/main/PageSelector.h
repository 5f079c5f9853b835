#pragma once
#include "ui/prefs/main/PrinterPropSheet.h"
#include "ui/util/controls/CGUIButton.h"

namespace kiv {

/// Three tabs, one below the other, that lead to the pages of quality, paper and layout. Up and Down work, too. Like
/// all picture buttons it is painted by its window, in whose upper left corner it lies.
class PageSelector : public CGUIButton {
  DECLARE_DYNAMIC(PageSelector)
public:
  enum Tab { kNone, kQuality, kPaper, kLayout };
  static constexpr int kTabs = 3;

  /// The captions are where these controls of the window stand, and leave when they are cut.
  void Initialize(PrinterPropSheet& sheet, const int (&captions)[kTabs]);

  /// Shows the page of the tab, with the settings as they are now.
  void Select(Tab tab);
  /// The same for the page in front, which others may have turned.
  void update();
  /// Goes so many tabs on, and round at the end. The focus stays here if it was.
  void turn(int tabs);

  void Paint(CDC* dc);

  BOOL PreTranslateMessage(MSG* message) override;

protected:
  void OnMouseMove(UINT flags, CPoint point);
  void OnLButtonDown(UINT flags, CPoint point);
  void OnLButtonUp(UINT, CPoint) {}
  void OnSysColorChange() { loadPictures(); }
  DECLARE_MESSAGE_MAP()

private:
  /// A tab that can be chosen; not the one in front.
  Tab tabAt(CPoint point) const;
  void hover(CPoint point);
  void loadPictures();

  PrinterPropSheet* sheet_ = nullptr;
  Tab selection_ = kQuality;
  Tab hovered_ = kNone;
  CTransparentBmp pictures_[kTabs];  // with each tab in front
  CString captions_[kTabs];
  CRect captionPlaces_[kTabs];
};

}  // namespace kiv
