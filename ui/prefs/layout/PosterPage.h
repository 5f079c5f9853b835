#pragma once
#include "ui/prefs/layout/OptionPage.h"

namespace kiv {

/// A poster is one page on two, three or four rows of as many sheets each. The options of the layout and the task both
/// let people choose that, the marks for cutting, and which of the sheets are printed.
class PosterPage : public OptionPage {
  DECLARE_DYNAMIC(PosterPage)
public:
  /// Also repairs what no page offers.
  void SetSettings(PrinterSettings* settings) override;

protected:
  struct Look {
    int chooseButton;
    struct {
      UINT plain, withCropMarks;
    } pictures[3];
    UINT otherPicture;  // of a poster whose rows and columns differ
  };
  PosterPage(UINT templateId, const Look& look, std::span<const ControlHelp> help = {})
      : OptionPage(templateId, help), look_(look) {}

  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  DECLARE_MESSAGE_MAP()

  void setSize(LONG size);
  virtual void OnPosterSize(UINT control) { setSize(sizeOf(control)); }
  static LONG sizeOf(UINT control);

  void OnCropMarks();
  void OnChooseSheets();

private:
  const Look look_;
};

}  // namespace kiv
