#include "ui/prefs/layout/BannerPropPage.h"

#include "driver/settings/PaperTable.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/window/ControlText.h"

namespace kiv {

static constexpr ControlHelp kHelp[] = {{IDC_BANNER_SIZE, 993, 993}};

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
  OptionPage::OnInitDialog();
  setText(IDC_BANNER_SIZE_NAME, 96);
  takeLetter(96, IDC_BANNER_SIZE);
  sizes_.add(getPlainText(114), kLetterBanner);
  sizes_.add(getPlainText(115), kA4Banner);
  setFonts(*this, {IDC_BANNER_SIZE}, font_);
  return TRUE;
}

void BannerPropPage::showSettings() {
  const LONG size = settings_->paper.GetPaperSize();
  const bool isLetter = size == kLetterBanner;
  sizes_.choose(size == kA4Banner ? kA4Banner : kLetterBanner);
  setText(IDC_BANNER_PAPER, isLetter ? 94 : 291);
  setText(IDC_BANNER_LOADING, isLetter ? 95 : 290);
}

void BannerPropPage::draw(PageBackground& ground) {
  drawPicture(ground, IDC_BANNER_PICTURE, isPortrait() ? 5145 : 5068);
}

void BannerPropPage::OnSelchangeSize() {
  const LONG size = sizes_.getChosen().value_or(kA4Banner);
  settings_->paper.SetPaperSize(size);
  settings_->paper.SetBannerPaperSize(size);
  settings_->ResolveConflicts();
  redraw();
}

}  // namespace kiv
