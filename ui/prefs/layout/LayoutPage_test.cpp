// The layout page, in the window of the preferences.

#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using platform::DeskWindow;

class LayoutPage : public PlayedPreferences {
protected:
  using PlayedPreferences::PlayedPreferences;

  struct UsersOwn {
    LONG copies, collate, pageOrder, orientation;
    bool operator==(const UsersOwn&) const = default;
  };
  // Reads record, so it tells the outcome only after result() has been called.
  UsersOwn getUsersOwn() const {
    return {record.dmCopies, record.dmCollate, record.dmPageOrder, record.dmOrientation};
  }
};

TEST_F(LayoutPage, GivesBackALetterAfterAllOthers) {
  record.dmCopies = 3, record.dmPageOrder = LCDEVMODE::kFirstPageFirst, record.dmMediaType = kPlainPaper;
  const LCDEVMODE start = record;
  // The first way crosses three layouts before it returns to the normal one, the second only one.
  for (const std::vector<int>& way :
       {std::vector<int>{IDC_BANNER, IDC_BORDERLESS, IDC_BOOKLET, IDC_NORMAL_LAYOUT},
        {IDC_PAGES_PER_SHEET, IDC_NORMAL_LAYOUT}}) {
    // The round before has left its result in record.
    record = start;
    // Only for the second way: an old saved page order must not win over kFirstPageFirst, which
    // the record itself has in force.
    if (way.size() == 2) record.dmSavePageOrder = LCDEVMODE::kLastPageFirst;
    DeskWindow window = open(kLayoutTab);
    for (int layout : way) {
      window.click(layout);
      keepPicture(window, "preferences-layout-" + std::to_string(layout));
    }
    window.click(IDOK);
    result();
    // 3 copies, collated, first page first and upright, just as at the start.
    EXPECT_EQ(getUsersOwn(), (UsersOwn{3, 1, 2, 1}));
    EXPECT_EQ(record.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_EQ(record.dmPaperSize, DMPAPER_A4);
    EXPECT_EQ(record.dmPaperCategory, 0);
    EXPECT_EQ(record.dmJFOption, LCDEVMODE::kNormalLayout);
  }
}

TEST_F(LayoutPage, AsksBeforeAPosterOfTransparencies) {
  record.dmMediaType = kTransparency, record.dmCopies = 3;
  const LCDEVMODE start = record;
  DeskWindow window = open(kLayoutTab);
  window.click(IDC_POSTER);
  // Agrees to the first choice, the transparencies, so the poster just clicked is given up and the
  // normal layout is checked again.
  desk->window("Settings that do not go together").click(IDOK);
  EXPECT_TRUE(window.isChecked(IDC_NORMAL_LAYOUT));
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kNormalLayout);
  EXPECT_EQ(getUsersOwn(), (UsersOwn{3, 1, 1, 1}));
  EXPECT_EQ(record.dmMediaType, kTransparency);

  record = start;
  window = open(kLayoutTab);
  window.click(IDC_POSTER);
  // The other answer to the same question: now the poster stays and the medium becomes plain
  // paper.
  desk->window("Settings that do not go together").click(IDC_KEEP_SECOND).click(IDOK);
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmJFOption, LCDEVMODE::kPoster);
  // The poster prints a single uncollated copy. The person's 3 are not lost but wait in
  // dmSaveCopies, checked below.
  EXPECT_EQ(getUsersOwn(), (UsersOwn{1, 0, 2, 1}));
  EXPECT_EQ(record.dmMediaType, kPlainPaper);
  EXPECT_EQ(record.dmSaveCopies, 3);
}

TEST_F(LayoutPage, OffersACustomSizeOnlyWhatFitsIt) {
  record.dmPaperSize = DMPAPER_USER, record.dmCustomPaperWidth = 2550, record.dmCustomPaperLength = 3300;
  DeskWindow window = open(kLayoutTab);
  // A custom size leaves only the normal layout and the mirror to choose from.
  for (int id : {IDC_BANNER, IDC_PAGES_PER_SHEET, IDC_POSTER, IDC_BOOKLET, IDC_BORDERLESS})
    EXPECT_FALSE(window.isEnabled(id)) << id;
  EXPECT_TRUE(window.isEnabled(IDC_NORMAL_LAYOUT));
  EXPECT_TRUE(window.isEnabled(IDC_MIRROR));
  // The banner stands between the normal layout and the mirror but is disabled, so a single Down
  // passes over it to the mirror.
  window.key("Alt+A").click(IDC_NORMAL_LAYOUT).key("Down");
  EXPECT_TRUE(window.isChecked(IDC_MIRROR));
  window.click(IDOK);
  result();
  EXPECT_EQ(record.dmPaperSize, DMPAPER_USER);
  EXPECT_EQ(record.dmPaperCategory, 0);
  EXPECT_EQ(record.dmMirror, 1);
}

TEST_F(LayoutPage, LeadsByTabFromALayoutToItsOptions) {
  DeskWindow window = open(kLayoutTab);
  window.click(IDC_PAGES_PER_SHEET);
  // The focus goes from the layout's button into its options and from there on to two-sided
  // printing, so the options must lie between the two in the order of the controls.
  for (const char* text : {"Several pages per sheet", "2 pages", "Page borders", "Two-sided printing"}) {
    EXPECT_TRUE(window.hasFocus(text)) << text;
    window.key("Tab");
  }
  window.click(IDCANCEL);
}

TEST_F(LayoutPage, PrintsOnBothSides) {
  record.dmCopies = 2;
  DeskWindow window = open(kLayoutTab);
  // There is no edge to bind at while printing is one-sided.
  EXPECT_FALSE(window.isEnabled(IDC_BIND_AT_SIDE));
  // Turning on two-sided printing starts with binding at the side, so the click on the picture has
  // something to change.
  window.key("Alt+W").click(IDC_BIND_AT_HEAD_PICTURE);
  EXPECT_TRUE(window.isChecked(IDC_BIND_AT_HEAD));
  EXPECT_EQ(window.text(IDC_DUPLEX_VALUE), "At the head");
  keepPicture(window, "preferences-layout");
  window.click(IDOK);
  result();
  // Binding at the head is DMDUP_HORIZONTAL, at the side DMDUP_VERTICAL.
  EXPECT_EQ(record.dmDuplex, DMDUP_HORIZONTAL);
  EXPECT_EQ(getUsersOwn(), (UsersOwn{2, 1, 2, 1}));
}

}  // namespace
}  // namespace kiv
