/*
 * Offers 2, 3, 4 or 8 pages as buttons with pictures. The methods run through kChoices in step
 * with the button numbers from firstButton_ on; the derived page tells through getSheet what is
 * chosen and is left to handle the clicks on the buttons.
 */
#include "ui/prefs/layout/PagesPerSheetPage.h"

#include <algorithm>

#include "ui/prefs/layout/PagesPicture.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/controls/RedrawUnder.h"

namespace kiv {
namespace {

// In the order of the buttons, whose numbers must follow one another without a gap.
constexpr struct Choice {
  LONG pages;
  UINT name;
  int pictureControl;
} kChoices[] = {{2, TXT_2_PAGES, IDC_2_PAGES_PICTURE},
                {3, TXT_3_PAGES, IDC_3_PAGES_PICTURE},
                {4, TXT_4_PAGES, IDC_4_PAGES_PICTURE},
                {8, TXT_8_PAGES, IDC_8_PAGES_PICTURE}};

}  // namespace

BEGIN_MESSAGE_MAP(PagesPerSheetPage, OptionPage)
  ON_WM_LBUTTONDOWN()
END_MESSAGE_MAP()

LONG PagesPerSheetPage::toOffered(LONG pages) {
  // A stored 6 becomes 2, while 4 stays 4.
  return std::ranges::find(kChoices, pages, &Choice::pages) == std::end(kChoices) ? kChoices[0].pages : pages;
}

LONG PagesPerSheetPage::pagesOf(UINT button) const {
  // button has to be one of the four, since it serves as an index: firstButton_ + 2 gives 4 pages.
  return kChoices[static_cast<int>(button) - firstButton_].pages;
}

BOOL PagesPerSheetPage::OnInitDialog() {
  OptionPage::OnInitDialog();
  for (int button = firstButton_; const Choice& choice : kChoices) setText(button++, choice.name);
  return TRUE;
}

void PagesPerSheetPage::showSettings() {
  const LONG pages = getSheet().pages;
  for (int button = firstButton_; const Choice& choice : kChoices)
    CheckDlgButton(button++, choice.pages == pages);
}

void PagesPerSheetPage::draw(PageBackground& ground) {
  const Sheet sheet = getSheet();
  for (const Choice& choice : kChoices)
    drawPicture(ground, choice.pictureControl,
                getPagesPicture(choice.pages, sheet.isPortrait, sheet.hasBorders));
}

void PagesPerSheetPage::OnLButtonDown(UINT, CPoint point) {
  for (int button = firstButton_; const Choice& choice : kChoices) {
    // point is in the page's coordinates, and the place of the picture has to be, too.
    if (placeInParent(*GetDlgItem(choice.pictureControl)).PtInRect(point)) {
      GetDlgItem(button)->SetFocus();  // an unmarked one reports a click then
      return;
    }
    ++button;
  }
  Default();
}

}  // namespace kiv
