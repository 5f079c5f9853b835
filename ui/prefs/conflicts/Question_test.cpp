// Settings that do not go together, as a person meets them.

#include "driver/settings/PaperTable.h"
#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;
using platform::DeskWindow;

// The title finds the question on the desk, so it has to equal the text that the dialog takes from
// TXT_CONFLICT_TITLE.
constexpr char kQuestion[] = "Settings that do not go together";

class Question : public PlayedPreferences {
protected:
  // Starts from plain paper, the medium that comes back when a conflict is settled against a
  // special one. A test that needs another medium overwrites it.
  Question() { record.dmMediaType = kPlainPaper; }
};

TEST_F(Question, ComesFromThePage) {
  record.dmDuplex = DMDUP_VERTICAL;
  DeskWindow window = open();
  // Two-sided printing is already in force, so this choice makes the conflict. The medium just
  // chosen is named first.
  window.choose(IDC_MEDIA, "Transparency");
  DeskWindow question = desk->window(kQuestion);
  keepPicture(question, "prefs-conflict");
  EXPECT_EQ(question.flaws(), "");
  EXPECT_EQ(question.text(IDC_FIRST_SETTING), "Transparencies");
  EXPECT_EQ(question.text(IDC_SECOND_SETTING), "Two-sided printing");
  // Each line tells what happens to the other setting: keeping transparencies ends two-sided
  // printing, keeping that brings back plain paper.
  EXPECT_EQ(question.text(IDC_FIRST_CHANGE), "Normal layout");
  EXPECT_EQ(question.text(IDC_SECOND_CHANGE), "Plain paper");
  // No radio button is touched, so the first one, checked from the start, decides: transparencies
  // stay and dmDuplex falls to DMDUP_SIMPLEX.
  question.click(IDOK);
  window.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmReturnState, LCDEVMODE::kAccepted);
  EXPECT_EQ(edited.dmDuplex, DMDUP_SIMPLEX);
  EXPECT_EQ(edited.dmCollate, 1);
  EXPECT_EQ(edited.dmMediaType, kTransparency);
  EXPECT_EQ(edited.dmMediaType1, kTransparency);
}

// The parameter tells which side wins: true keeps the poster, false the transparencies.
class QuestionAboutAPoster : public Question, public testing::WithParamInterface<bool> {};

TEST_P(QuestionAboutAPoster, KeepsTheCopies) {
  const bool keepsPoster = GetParam();
  record.dmJFOption = LCDEVMODE::kPoster;
  // What is in force during the poster; the dmSave fields in the next line hold what has to return
  // after it.
  record.dmCopies = 1, record.dmCollate = 0, record.dmPageOrder = LCDEVMODE::kFirstPageFirst;
  record.dmSaveCopies = 3, record.dmSaveCollate = 1, record.dmSavePageOrder = LCDEVMODE::kLastPageFirst;
  DeskWindow window = open();
  window.choose(IDC_MEDIA, "Transparency");
  DeskWindow question = desk->window(kQuestion);
  // Down moves the choice from the first button to the second, which stands for the poster.
  if (keepsPoster) question.key("Down");
  question.click(IDOK);
  EXPECT_EQ(window.text(IDC_COPIES), keepsPoster ? "1" : "3");
  window.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmJFOption, keepsPoster ? 4 : 0);
  EXPECT_EQ(edited.dmMediaType, keepsPoster ? kPlainPaper : kTransparency);
  // With the poster, 1, 0 and kFirstPageFirst stay in force. Without it, the saved 3, 1 and
  // kLastPageFirst come back.
  EXPECT_THAT((std::array{edited.dmCopies, edited.dmCollate, edited.dmPageOrder}),
              keepsPoster ? testing::ElementsAre(1, 0, 2) : testing::ElementsAre(3, 1, 1));
}

INSTANTIATE_TEST_SUITE_P(, QuestionAboutAPoster, testing::Bool());

// The question takes the focus from the empty field, which puts a 1 into it and looks for conflicts itself.
TEST_F(Question, ComesOnce) {
  record.dmMediaType = kGlossyPaper, record.dmPrintQuality = LCDEVMODE::kNormalQuality, record.dmCopies = 4;
  DeskWindow window = open();
  // Draft quality excludes glossy paper, so the question opens while the field for the copies is
  // still empty.
  window.type(IDC_COPIES, "").key("Alt+D");
  DeskWindow question = desk->window(kQuestion);
  EXPECT_EQ(question.text(IDC_FIRST_SETTING), "Glossy or photo paper");
  // Keeps the second setting, draft quality, so the glossy paper gives way to plain. This one
  // answer must be enough.
  question.key("Down").key("Enter");
  EXPECT_TRUE(question.isGone());
  window.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmPrintQuality, LCDEVMODE::kDraft);
  EXPECT_EQ(edited.dmSavePrintQuality, LCDEVMODE::kDraft);
  EXPECT_EQ(edited.dmMediaType, kPlainPaper);
  // The 1 that the field took on losing the focus, not the 4 from the start.
  EXPECT_EQ(edited.dmCopies, 1);
}

TEST_F(Question, IsNoneAboutABannerOfAnotherProgram) {
  record.dmPaperSize = kA4Banner, record.dmPaperCategory = kBanner, record.dmOrientation = DMORIENT_LANDSCAPE,
  record.dmCopies = 2;
  // Clears dmSaveCollate and what lies behind it up to the end of the record, so no saved
  // collation can be given back; dmCollate must still come out as 1.
  memset(&record.dmSaveCollate, 0, sizeof record - offsetof(LCDEVMODE, dmSaveCollate));
  DeskWindow window = open();
  // The window is closed right after the choice, with no question answered in between: the banner
  // gives way to upright A4 by itself.
  window.choose(IDC_MEDIA, "Glossy paper").click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmPaperSize, DMPAPER_A4);
  EXPECT_EQ(edited.dmPaperCategory, 0);
  EXPECT_EQ(edited.dmOrientation, DMORIENT_PORTRAIT);
  EXPECT_EQ(edited.dmPageOrder, LCDEVMODE::kLastPageFirst);
  EXPECT_EQ(edited.dmCopies, 2);
  EXPECT_EQ(edited.dmCollate, 1);
  EXPECT_EQ(edited.dmJFOption, LCDEVMODE::kNormalLayout);
}

}  // namespace
}  // namespace kiv
