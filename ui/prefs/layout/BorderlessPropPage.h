#pragma once
#include "ui/prefs/layout/OptionPage.h"
#include "ui/prefs/window/NumberList.h"
#include "ui/util/controls/TransStaticEdit.h"

namespace kiv {

/// Which of the papers that can be printed up to their edges lies in the printer.
class BorderlessPropPage : public OptionPage {
  DECLARE_DYNAMIC(BorderlessPropPage)
public:
  BorderlessPropPage();

protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void showSettings() override;
  void draw(PageBackground& ground) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnSelchangeSize();

  NumberList sizes_;
  TransStaticEdit text_;
};

}  // namespace kiv
