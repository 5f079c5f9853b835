#include "ui/prefs/layout/MultiPagePosterPage.h"

#include "ui/prefs/resources/resource.h"

namespace kiv {

IMPLEMENT_DYNAMIC(MultiPagePosterPage, PosterPage)

BEGIN_MESSAGE_MAP(MultiPagePosterPage, PosterPage)
  ON_BN_CLICKED(IDC_TASK_CHOOSE_SHEETS, &MultiPagePosterPage::OnChooseSheets)
END_MESSAGE_MAP()

MultiPagePosterPage::MultiPagePosterPage()
    : PosterPage(5298, {IDC_TASK_CHOOSE_SHEETS, {{5302, 5306}, {5304, 5303}, {5301, 5305}}, 5305}) {}

void MultiPagePosterPage::OnPosterSize(UINT control) {
  const LONG size = sizeOf(control);
  const LayoutSettings& layout = settings_->layout;
  if (size == layout.GetPosterRows() || size == layout.GetPosterColumns())
    showSettings();  // the click has moved the mark
  else
    setSize(size);
}

}  // namespace kiv
