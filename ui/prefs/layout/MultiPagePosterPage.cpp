#include "ui/prefs/layout/MultiPagePosterPage.h"

#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"

namespace kiv {

IMPLEMENT_DYNAMIC(MultiPagePosterPage, PosterPage)

BEGIN_MESSAGE_MAP(MultiPagePosterPage, PosterPage)
  ON_BN_CLICKED(IDC_TASK_CHOOSE_SHEETS, &MultiPagePosterPage::OnChooseSheets)
END_MESSAGE_MAP()

MultiPagePosterPage::MultiPagePosterPage()
    : PosterPage(5298, {IDC_TASK_CHOOSE_SHEETS,
                        {{PIC_TASK_2_BY_2, PIC_TASK_2_BY_2_MARKED},
                         {PIC_TASK_3_BY_3, PIC_TASK_3_BY_3_MARKED},
                         {PIC_TASK_4_BY_4, PIC_TASK_4_BY_4_MARKED}},
                        PIC_TASK_4_BY_4_MARKED}) {}

void MultiPagePosterPage::OnPosterSize(UINT control) {
  const LONG size = sizeOf(control);
  const LayoutSettings& layout = settings_->layout;
  if (size == layout.GetPosterRows() || size == layout.GetPosterColumns())
    showSettings();  // the click has moved the mark
  else
    setSize(size);
}

}  // namespace kiv
