#pragma once
#include "ui/prefs/layout/MultiPageNUpPage.h"
#include "ui/prefs/layout/MultiPagePosterPage.h"
#include "ui/prefs/tasks/PanelDialog.h"
#include "ui/prefs/window/EmbeddedSheet.h"
#include "ui/util/controls/COwnButton.h"

namespace kiv {

class MultiPagePropSheet : public EmbeddedSheet {
  DECLARE_DYNAMIC(MultiPagePropSheet)
public:
  MultiPagePropSheet();

  MultiPagePosterPage poster;
  MultiPageNUpPage severalPages;
};

/// Leads to one page on many sheets, many pages on one sheet, or neither, with the options of each. OK brings the
/// choice into force; Cancel puts back all that was tried.
///
///   MultiPageDlg(*settings).DoModal();
class MultiPageDlg : public PanelDialog {
  DECLARE_DYNAMIC(MultiPageDlg)
public:
  explicit MultiPageDlg(PrinterSettings& settings) : PanelDialog(5295, IDH_LAYOUT_PAGE, settings) {}

protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  void drawOn(CDC& dc) override;
  DECLARE_MESSAGE_MAP()

private:
  void OnPoster();
  void OnSeveralPages();
  void OnNeither();
  void choose(int control);
  void apply();

  SettingsValues before_;
  int choice_ = 0;  // its control
  MultiPagePropSheet sheet_;
  COwnButton posterPicture_, severalPagesPicture_;
};

}  // namespace kiv
