#include "ui/prefs/layout/MultiPageDlg.h"

#include "ui/prefs/layout/PageLayout.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {

IMPLEMENT_DYNAMIC(MultiPagePropSheet, EmbeddedSheet)

MultiPagePropSheet::MultiPagePropSheet() {
  AddPage(&poster);
  AddPage(&severalPages);
}

IMPLEMENT_DYNAMIC(MultiPageDlg, PanelDialog)

BEGIN_MESSAGE_MAP(MultiPageDlg, PanelDialog)
  ON_BN_CLICKED(IDC_MAKE_POSTER, &MultiPageDlg::OnPoster)
  ON_BN_CLICKED(IDC_MAKE_POSTER_PICTURE, &MultiPageDlg::OnPoster)
  ON_BN_CLICKED(IDC_MAKE_SEVERAL_PAGES, &MultiPageDlg::OnSeveralPages)
  ON_BN_CLICKED(IDC_MAKE_SEVERAL_PAGES_PICTURE, &MultiPageDlg::OnSeveralPages)
  ON_BN_CLICKED(IDC_MAKE_NEITHER, &MultiPageDlg::OnNeither)
END_MESSAGE_MAP()

BOOL MultiPageDlg::OnInitDialog() {
  PanelDialog::OnInitDialog();
  SetTexts(TXT_MULTI_PAGE_TITLE, {{IDC_MAKE_POSTER, TXT_MAKE_POSTER},
                                  {IDC_MAKE_SEVERAL_PAGES, TXT_MAKE_SEVERAL_PAGES},
                                  {IDC_MAKE_NEITHER, TXT_MAKE_NEITHER}});
  posterPicture_.SubclassDlgItem(IDC_MAKE_POSTER_PICTURE, this);
  posterPicture_.Initialize(PIC_TO_POSTER, PIC_TO_POSTER, kTransparent, 0);
  severalPagesPicture_.SubclassDlgItem(IDC_MAKE_SEVERAL_PAGES_PICTURE, this);
  severalPagesPicture_.Initialize(PIC_TO_PAGES_PER_SHEET, PIC_TO_PAGES_PER_SHEET, kTransparent, 0);

  before_ = settings_.getValues();
  sheet_.poster.SetSettings(&settings_);
  sheet_.severalPages.SetSettings(&settings_);
  CWnd& place = *GetDlgItem(IDC_MULTI_PAGE_OPTIONS);
  sheet_.embed(*this, placeInParent(place));
  sheet_.SetWindowPos(&place, 0, 0, 0, 0,
                      SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);  // Tab comes from the choices
  for (int page : {1, 0}) sheet_.showPage(page);

  AddBands({{IDC_MULTI_PAGE_SPOT, TXT_MULTI_PAGE_BAND, TXT_MULTI_PAGE_BALLOON, TXT_MULTI_PAGE_HINT}});
  AddBands(sheet_.poster, {{IDC_PAGE_SPOT, TXT_POSTER_BAND, TXT_POSTER_BALLOON, TXT_POSTER_HINT}});
  AddBands(sheet_.severalPages,
           {{IDC_PAGE_SPOT, TXT_PAGES_BAND, TXT_PAGES_BALLOON, TXT_PAGES_HINT},
            {IDC_ORIENTATION_SPOT, TXT_PAGES_DIRECTION_BAND, TXT_PAGES_BALLOON, TXT_PAGES_DIRECTION_HINT}});
  choose(IDC_MAKE_POSTER);
  return TRUE;
}

// ---- choosing -------------------------------------------------------------------------------------------------

void MultiPageDlg::choose(int control) {
  choice_ = control;
  CheckRadioButton(IDC_MAKE_POSTER, IDC_MAKE_NEITHER, control);
  sheet_.ShowWindow(control == IDC_MAKE_NEITHER ? SW_HIDE : SW_SHOWNA);
}

void MultiPageDlg::OnPoster() {
  choose(IDC_MAKE_POSTER);
  sheet_.showPage(0);
  sheet_.poster.chooseAllSheets();
}

void MultiPageDlg::OnSeveralPages() {
  choose(IDC_MAKE_SEVERAL_PAGES);
  sheet_.showPage(1);
}

void MultiPageDlg::OnNeither() {
  choose(IDC_MAKE_NEITHER);
}

void MultiPageDlg::drawOn(CDC& dc) {
  auto drawWay = [&](int choice, const COwnButton& picture) {
    const CRect from = placeInParent(*GetDlgItem(choice));
    dc.FillSolidRect(from.left + 6, from.bottom + 1, placeInParent(picture).right - from.left - 6, 1,
                     GetSysColor(COLOR_BTNSHADOW));
  };
  drawWay(IDC_MAKE_POSTER, posterPicture_);
  drawWay(IDC_MAKE_SEVERAL_PAGES, severalPagesPicture_);
}

// ---- the end --------------------------------------------------------------------------------------------------

void MultiPageDlg::apply() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  // First, for a question about the new layout may undo that, but must not bring this paper back.
  if (PaperChooser chooser(settings_); chooser.isSpecial()) {
    paper.SetMediaType(LCDEVMODE::kPlainPaper);
    chooser.SwitchToPlain();
  }
  const PageLayout layout = choice_ == IDC_MAKE_POSTER          ? PageLayout::kPoster
                            : choice_ == IDC_MAKE_SEVERAL_PAGES ? PageLayout::kSeveralPages
                                                                : PageLayout::kNormal;
  chooseLayout(settings_, layout);
  const bool needsUsualSize = layout != PageLayout::kNormal && getLayout(settings_) == layout;
  if (needsUsualSize && paper.GetPaperSize() == DMPAPER_USER) paper.SetPaperSize(settings_.plainDefaultSize);
  settings_.ResolveConflicts();
}

void MultiPageDlg::OnOK() {
  apply();
  const PageLayout layout = getLayout(settings_);
  if (layout != PageLayout::kPoster) settings_.layout.SetPosterCropMarks(before_.record.dmPosterCropMarks);
  if (layout == PageLayout::kSeveralPages && choice_ == IDC_MAKE_SEVERAL_PAGES) sheet_.severalPages.Apply();
  if (settings_.window) settings_.window->UpdateTabButton();
  EndDialog(IDOK);
}

void MultiPageDlg::OnCancel() {
  settings_.putBack(before_);
  if (settings_.window) settings_.window->UpdateTabButton();
  EndDialog(IDCANCEL);
}

}  // namespace kiv
