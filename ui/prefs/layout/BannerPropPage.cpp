/*
 * Lets a person choose between the Letter and the A4 banner, and shows the paper and the way of
 * loading that belong to it. OnInitDialog fills the list with the paper numbers themselves, so a
 * choice can go into the settings without translation. Each choice passes through the conflict
 * check before the page is drawn again.
 */
#include "ui/prefs/layout/BannerPropPage.h"

#include "driver/settings/PaperTable.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlText.h"

namespace kiv {

constexpr ControlHelp kHelp[] = {{IDH_BANNER_SIZE, {IDC_BANNER_SIZE}}};

IMPLEMENT_DYNAMIC(BannerPropPage, OptionPage)

BEGIN_MESSAGE_MAP(BannerPropPage, OptionPage)
  ON_CBN_SELCHANGE(IDC_BANNER_SIZE, &BannerPropPage::OnSelchangeSize)
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

BannerPropPage::BannerPropPage() : OptionPage(5066, kHelp) {}

void BannerPropPage::DoDataExchange(CDataExchange* exchange) {
  OptionPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_BANNER_SIZE, sizes_);
}

BOOL BannerPropPage::OnInitDialog() {
  // Goes first, since the data exchange has to attach sizes_ to its control before add() can fill
  // it.
  OptionPage::OnInitDialog();
  setText(IDC_BANNER_SIZE_NAME, TXT_BANNER_SIZE_NAME);
  takeLetter(TXT_BANNER_SIZE_NAME, IDC_BANNER_SIZE);
  sizes_.add(getPlainText(TXT_LETTER_BANNER), kLetterBanner);
  sizes_.add(getPlainText(TXT_A4_BANNER), kA4Banner);
  setFonts(*this, {IDC_BANNER_SIZE}, font_);
  return TRUE;
}

void BannerPropPage::showSettings() {
  const LONG size = settings_->paper.GetPaperSize();
  const bool isLetter = size == kLetterBanner;
  sizes_.choose(size == kA4Banner ? kA4Banner : kLetterBanner);
  setText(IDC_BANNER_PAPER, isLetter ? TXT_LETTER_BANNER_PAPER : TXT_A4_BANNER_PAPER);
  setText(IDC_BANNER_LOADING, isLetter ? TXT_LETTER_BANNER_LOADING : TXT_A4_BANNER_LOADING);
}

void BannerPropPage::draw(PageBackground& ground) {
  // The picture follows the orientation, so it is looked up again at each drawing.
  drawPicture(ground, IDC_BANNER_PICTURE, isPortrait() ? PIC_BANNER_OPTION : PIC_BANNER_OPTION_LANDSCAPE);
}

void BannerPropPage::OnSelchangeSize() {
  // An empty choice counts as A4.
  const LONG size = sizes_.getChosen().value_or(kA4Banner);
  // The size goes both into the paper in force and into the banner's own size, so the two agree.
  // ResolveConflicts() comes after both, so that it judges the new paper, and redraw() last, so
  // that it shows what was settled.
  settings_->paper.SetPaperSize(size);
  settings_->paper.SetBannerPaperSize(size);
  settings_->ResolveConflicts();
  redraw();
}

}  // namespace kiv
