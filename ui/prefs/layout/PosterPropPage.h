#pragma once
#include "ui/prefs/layout/PosterPage.h"

namespace kiv {

/// The options of a poster.
class PosterPropPage : public PosterPage {
  DECLARE_DYNAMIC(PosterPropPage)
public:
  PosterPropPage();

protected:
  BOOL OnInitDialog() override;
  /// Also says which sheets are printed, unless it is all of them.
  void showSettings() override;
  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
