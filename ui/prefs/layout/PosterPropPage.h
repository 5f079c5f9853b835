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
  DECLARE_MESSAGE_MAP()
};

}  // namespace kiv
