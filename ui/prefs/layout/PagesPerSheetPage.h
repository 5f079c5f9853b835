#pragma once
#include "ui/prefs/layout/OptionPage.h"

namespace kiv {

/// How many pages go on a sheet, each choice with a picture beside it: the same in the options of the layout and in the
/// task.
class PagesPerSheetPage : public OptionPage {
protected:
  struct Sheet {
    LONG pages;
    bool isPortrait, hasBorders;
  };
  /// Four buttons from that one on.
  PagesPerSheetPage(UINT templateId, int firstButton, std::span<const ControlHelp> help = {})
      : OptionPage(templateId, help), firstButton_(firstButton) {}

  /// As it is chosen now.
  virtual Sheet getSheet() const = 0;

  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  DECLARE_MESSAGE_MAP()

  /// What no button offers becomes the first one's.
  static LONG toOffered(LONG pages);
  LONG pagesOf(UINT button) const;

private:
  /// A click on a picture is one on the choice beside it.
  void OnLButtonDown(UINT flags, CPoint point);

  const int firstButton_;
};

}  // namespace kiv
