#pragma once
#include "ui/prefs/layout/BannerPropPage.h"
#include "ui/prefs/layout/BorderlessPropPage.h"
#include "ui/prefs/layout/ExplainedLayoutPage.h"
#include "ui/prefs/layout/NormalPropPage.h"
#include "ui/prefs/layout/NupPropPage.h"
#include "ui/prefs/layout/PageLayout.h"
#include "ui/prefs/layout/PosterPropPage.h"
#include "ui/prefs/window/EmbeddedSheet.h"

namespace kiv {

/// The options of the layout that is in force, a page for each layout. The layout page owns the sheet and says which
/// page is in front:
///
///   options_.SetSettings(settings, this);
///   options_.embed(*this, place);                   in its OnInitDialog
///   options_.ForwardToPage1({...}), ...             where its buttons stand
///   options_.show(PageLayout::kBanner);   whenever the layout changes
class OptionsPropSheet : public EmbeddedSheet {
  DECLARE_DYNAMIC(OptionsPropSheet)
public:
  OptionsPropSheet();

  void SetSettings(PrinterSettings* settings, LayoutChoice* owner);
  /// Makes the windows of all pages; the normal one is in front then.
  void embed(CWnd& parent, const CRect& place);

  // Where the lines from the list of layouts reach each page. The numbers in the names are no places in the sheet.

  BOOL ForwardToPage1(const int (&lines)[NormalPropPage::kLayouts]) {
    return normal_.SetConnectorLines(lines);
  }
  void ForwardToPosterPage(int top, int bottom) { poster_.SetConnectorLines(top, bottom); }
  void ForwardToPage2(int top, int bottom) { banner_.SetConnectorLines(top, bottom); }
  void ForwardToPage3(int top, int bottom) { mirror_.SetConnectorLines(top, bottom); }
  void ForwardToPage4(int top, int bottom) { severalPages_.SetConnectorLines(top, bottom); }
  void ForwardToPage6(int top, int bottom) { booklet_.SetConnectorLines(top, bottom); }
  void SetOwnerInfo(int top, int bottom) { borderless_.SetConnectorLines(top, bottom); }

  void show(PageLayout layout) { showPage(static_cast<int>(layout)); }

  /// The page in front does what the letter stands for; 0 when it has none such.
  int OnMnemonic(char key) { return static_cast<OptionPage*>(GetActivePage())->OnMnemonic(key); }

private:
  NormalPropPage normal_;
  PosterPropPage poster_;
  BannerPropPage banner_;
  BookletPropPage booklet_;
  NupPropPage severalPages_;
  MirrorPropPage mirror_;
  BorderlessPropPage borderless_;
};

}  // namespace kiv
