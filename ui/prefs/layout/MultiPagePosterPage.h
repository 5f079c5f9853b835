#pragma once
#include "ui/prefs/layout/PosterPage.h"

namespace kiv {

/// The task's options for a poster. They are the settings' at once; who cancels the task puts them back.
class MultiPagePosterPage : public PosterPage {
  DECLARE_DYNAMIC(MultiPagePosterPage)
public:
  MultiPagePosterPage();

  void chooseAllSheets() { settings_->layout.SetPosterPagesToSave(LayoutSettings::kAllPosterPages); }

protected:
  /// Nothing while the poster has that many rows or columns already.
  void OnPosterSize(UINT control) override;
  void drawFrame(PageBackground&) override {}
  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
