#pragma once
#include "ui/status/pages/CentrePage.h"

namespace kiv {

/// Who helps: links into the web.
class CTSAContactInfoPage : public CentrePage {
public:
  explicit CTSAContactInfoPage(CTSATabDlg& centre);

protected:
  DECLARE_MESSAGE_MAP()

private:
  void prepare() override;
  void OnLink(UINT link);
};

}  // namespace kiv
