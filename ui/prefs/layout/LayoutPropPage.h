#pragma once
#include "ui/prefs/layout/OptionsPropSheet.h"
#include "ui/prefs/layout/PageLayout.h"
#include "ui/prefs/window/PreferencesPage.h"
#include "ui/util/controls/COwnButton.h"
#include "ui/util/controls/transbkstatic.h"

namespace kiv {

/// The layouts of a page, with the options of the one in force beside them, and two-sided printing.
class LayoutPropPage : public PreferencesPage, public LayoutChoice {
  DECLARE_DYNAMIC(LayoutPropPage)
public:
  LayoutPropPage() : PreferencesPage(5043, 24723) {}

  void SetSettings(PrinterSettings* settings) override;
  void UpdateFromSettings() override;
  /// Also those of the options.
  int OnMnemonic(char key) override;

  void OnBannerLayout() override { choose(PageLayout::kBanner); }
  void OnMirrorLayout() override { choose(PageLayout::kMirror); }
  void OnNUpLayout() override { choose(PageLayout::kSeveralPages); }
  void OnPosterLayout() override { choose(PageLayout::kPoster); }
  void OnBookletLayout() override { choose(PageLayout::kBooklet); }
  void OnBorderlessLayout() override { choose(PageLayout::kBorderless); }

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  DECLARE_MESSAGE_MAP()

private:
  /// Where the lines from the layouts' buttons reach the options.
  void connectOptions();
  void showSettings();
  BOOL OnEraseBkgnd(CDC* dc);
  void drawWays(class PageBackground& ground);
  CRect placeOf(PageLayout layout) const;

  void choose(PageLayout layout);
  void OnLayout(UINT control);
  void OnTwoSided();
  void OnBinding(UINT control);

  BOOL OnHelpInfo(HELPINFO* request);
  void OnContextMenu(CWnd* control, CPoint);
  void OnSysColorChange();

  OptionsPropSheet options_;
  transbkstatic layoutHeading_, duplexHeading_;
  COwnButton bindAtSide_, bindAtHead_;
  CGUIFont boldFont_;
  CPalette256 palette_;
};

}  // namespace kiv
