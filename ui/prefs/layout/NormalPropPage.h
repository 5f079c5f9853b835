#pragma once
#include "ui/prefs/layout/LayoutChoice.h"
#include "ui/prefs/layout/OptionPage.h"
#include "ui/util/controls/CGUIButton.h"

namespace kiv {

/// The normal layout has no options: the page leads to all others, each by a picture at the end of a line.
class NormalPropPage : public OptionPage {
  DECLARE_DYNAMIC(NormalPropPage)
public:
  static constexpr int kLayouts = 6;

  NormalPropPage() : OptionPage(5070) {}

  using OptionPage::SetSettings;
  void SetSettings(PrinterSettings* settings, LayoutChoice* owner) {
    SetSettings(settings);
    owner_ = owner;
  }
  /// For banner, mirror image, several pages, poster, booklet and borderless paper. Answers whether the product prints
  /// on the last one.
  BOOL SetConnectorLines(const int (&lines)[kLayouts]);

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void draw(PageBackground& ground) override;
  void drawFrame(PageBackground&) override {}
  DECLARE_MESSAGE_MAP()

private:
  static bool hasBorderless();
  void OnLayout(UINT control);

  LayoutChoice* owner_ = nullptr;
  int lines_[kLayouts]{};
  CGUIButton buttons_[kLayouts];
};

}  // namespace kiv
