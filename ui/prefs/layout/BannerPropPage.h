#pragma once
#include "ui/prefs/layout/OptionPage.h"
#include "ui/prefs/window/NumberList.h"

namespace kiv {

/// On which paper a banner is printed, and how that is loaded.
class BannerPropPage : public OptionPage {
  DECLARE_DYNAMIC(BannerPropPage)
public:
  BannerPropPage();

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnSelchangeSize();

  NumberList sizes_;
};

}  // namespace kiv
