#include "ui/prefs/tasks/PhotoTaskDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/CustomPaperSizeDlg.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/paper/PaperSizeList.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/drawPicture.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Quality;

constexpr LONG kPhotoCards = 293;  // a size that only other media have

}  // namespace

IMPLEMENT_DYNAMIC(PhotoTaskDlg, TaskDialog)

BEGIN_MESSAGE_MAP(PhotoTaskDlg, TaskDialog)
  ON_BN_CLICKED(IDC_PHOTO_BORDERLESS, &PhotoTaskDlg::OnBorderless)
  ON_CBN_SELCHANGE(IDC_PHOTO_SIZE, &PhotoTaskDlg::OnSize)
END_MESSAGE_MAP()

BOOL PhotoTaskDlg::OnInitDialog() {
  TaskDialog::OnInitDialog();
  SetTexts(TXT_PHOTO_TITLE, {{IDC_PHOTO_BORDERLESS, TXT_BORDERLESS},
                             {IDC_QUALITY_HELP_TEXT, TXT_QUALITY_HELP_TEXT},
                             {IDC_PHOTO_PAPER_HELP_TEXT, TXT_PHOTO_PAPER_HELP_TEXT}});
  AddBands({{IDC_SPOT1, TXT_PHOTO_QUALITY_BAND, TXT_PHOTO_QUALITY_BALLOON,
             getQualityHint(TXT_PHOTO_BEST_HINT, TXT_PHOTO_BETTER_HINT)},
            {IDC_SPOT2, TXT_PHOTO_SIZE_BAND, TXT_PHOTO_PAPER_BALLOON, TXT_PHOTO_SIZE_HINT},
            {IDC_SPOT3, TXT_PHOTO_PAPER_BAND, TXT_PHOTO_PAPER_BALLOON, TXT_PHOTO_PAPER_HINT}});
  AddHelp({{IDC_QUALITY_HELP, IDH_QUALITY_TASK}, {IDC_PHOTO_PAPER_HELP, IDH_PHOTO_PAPER}});
  takePhotoPaper();

  quality_ = settings_.job.GetPrintQuality();
  AddChoices(quality_,
             {{kAutomatic, IDC_PHOTO_AUTOMATIC, TXT_IS_AUTOMATIC, IDC_PHOTO_AUTOMATIC_PICTURE, PIC_AUTOMATIC},
              {kBetter, IDC_PHOTO_BETTER, getBetterQualityText(), IDC_PHOTO_BETTER_PICTURE, PIC_BETTER},
              {kBest, IDC_PHOTO_BEST, TXT_BEST, IDC_PHOTO_BEST_PICTURE, PIC_BEST}});
  if (!hasBestQuality()) HideChoice(IDC_PHOTO_BEST);

  sizes_.SubclassDlgItem(IDC_PHOTO_SIZE, this);
  CheckDlgButton(IDC_PHOTO_BORDERLESS, settings_.paper.isBorderless());
  if (!preferences().product.getNumber("IDO_SUPPORT_E2E"))
    GetDlgItem(IDC_PHOTO_BORDERLESS)->ShowWindow(SW_HIDE);
  showSizes();
  return TRUE;
}

void PhotoTaskDlg::takePhotoPaper() {
  QnlProduct& product = preferences().product;
  before_ = settings_.getValues();
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  if (settings_.job.GetPrintQuality() != kBetter)
    settings_.job.chooseQuality(product.CompareSetting("IDO_AUTO_QUALITY_IMPLEMENTED", 1) ? kAutomatic
                                                                                          : kBetter);
  if (paper.isEnvelope() || paper.isBanner()) {
    PaperChooser(settings_).RememberPaperForCategory();
    paper.SetPaperCategory(0);
    paper.SetPaperSize(paper.GetSavePaperSize());
  }
  const bool seesPhotoPaper = product.getNumber("IDO_AUTOMEDIASENSE_AUTOQUALITY") != 0;
  if (!seesPhotoPaper || paper.GetMediaType() != LCDEVMODE::kDetectedPaper) {
    settings_.job.SetAutoMedia(0);
    paper.SetMediaType(LCDEVMODE::kGlossyPaper);
  }
  settings_.ResolveConflicts();
}

// ---- size and quality -----------------------------------------------------------------------------------------

void PhotoTaskDlg::showSizes() {
  auto offers = settings_.paper.isBorderless() ? PaperSizeList::getBorderlessOffers(settings_)
                                               : PaperSizeList::getPlainOffers(settings_);
  std::erase_if(offers, [](const auto& offer) { return offer.size == kPhotoCards; });
  sizes_.clear();
  for (const auto& offer : offers) sizes_.add(getText(offer.text), offer.size);
  if (offers.empty()) return;
  if (!sizes_.choose(settings_.paper.GetPaperSize())) sizes_.choose(offers.front().size);
  size_ = sizes_.getChosen().value_or(size_);
}

void PhotoTaskDlg::OnSize() {
  const LONG chosen = sizes_.getChosen().value_or(size_);
  if (chosen == DMPAPER_USER && CustomPaperSizeDlg(settings_).DoModal() != IDOK)
    sizes_.choose(size_);
  else
    size_ = chosen;
}

void PhotoTaskDlg::OnBorderless() {
  {
    SettingsChange change(settings_);
    PaperChooser paper(settings_);
    if (IsDlgButtonChecked(IDC_PHOTO_BORDERLESS)) {
      paper.SwitchToBorderless();
      settings_.paper.SetPaperSize(settings_.borderlessDefaultSize);
    } else {
      paper.SwitchToPlain();
    }
  }
  showSizes();
  Invalidate();
}

void PhotoTaskDlg::OnChoice() {
  settings_.job.chooseQuality(quality_);
  settings_.ResolveConflicts();
}

void PhotoTaskDlg::drawOn(CDC& dc) {
  TaskDialog::drawOn(dc);
  drawPicture(dc, *this, IDC_SNAPSHOT_PICTURE,
              settings_.paper.isBorderless() ? PIC_BORDERLESS_SNAPSHOT : PIC_SNAPSHOT);
}

// ---- the end --------------------------------------------------------------------------------------------------

void PhotoTaskDlg::apply() {
  SettingsChange change(settings_);
  settings_.paper.SetPaperSize(size_);
  rememberForReturn();
  settings_.layout.SetLayout(LCDEVMODE::kNormalLayout);
  settings_.layout.SetDuplex(DMDUP_SIMPLEX);
  settings_.layout.SetMirror(0);
  settings_.paper.SetPaperSource(LCDEVMODE::kFirstTray);
  settings_.ResolveConflicts();
}

/// After a photo without borders the paper of before is back.
void PhotoTaskDlg::rememberForReturn() {
  PaperSettings& paper = settings_.paper;
  const LCDEVMODE& record = before_.record;
  const bool wasSpecial = (static_cast<DWORD>(record.dmPaperCategory) & (kBanner | kBorderless)) != 0;
  if (!paper.isBorderless()) {
    paper.SetSavedCategory(paper.GetPaperCategory());
    paper.SetSaveMediaType(paper.GetMediaType());
  } else {
    paper.SetSavedCategory(wasSpecial ? before_.savedCategory : record.dmPaperCategory);
    paper.SetSaveMediaType(wasSpecial ? record.dmSaveMediaType : record.dmMediaType);
  }
}

void PhotoTaskDlg::OnCancel() {
  settings_.putBack(before_);
  settings_.window->UpdateTabButton();
  EndDialog(IDCANCEL);
}

}  // namespace kiv
