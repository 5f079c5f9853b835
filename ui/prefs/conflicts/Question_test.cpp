// Settings that do not go together, as a person meets them.

#include "tests/kit/keepPicture.h"
#include "ui/prefs/PlayedPreferences.h"

namespace kiv {
namespace {

using platform::DeskWindow;

constexpr char kQuestion[] = "Settings that do not go together";

class Question : public PlayedPreferences {
protected:
  Question() { record.dmMediaType = 1; }
};

TEST_F(Question, ComesFromThePage) {
  record.dmDuplex = 2;
  DeskWindow window = open();
  window.choose(IDC_MEDIA, "Transparency");
  DeskWindow question = desk->window(kQuestion);
  keepPicture(question, "prefs-conflict");
  EXPECT_EQ(question.flaws(), "");
  EXPECT_EQ(question.text(IDC_FIRST_SETTING), "Transparencies");
  EXPECT_EQ(question.text(IDC_SECOND_SETTING), "Two-sided printing");
  EXPECT_EQ(question.text(IDC_FIRST_CHANGE), "Normal layout");
  EXPECT_EQ(question.text(IDC_SECOND_CHANGE), "Plain paper");
  question.click(IDOK);
  window.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmReturnState, 1);
  EXPECT_EQ(edited.dmDuplex, 1);
  EXPECT_EQ(edited.dmCollate, 1);
  EXPECT_EQ(edited.dmMediaType, 2);
  EXPECT_EQ(edited.dmMediaType1, 2);
}

class QuestionAboutAPoster : public Question, public testing::WithParamInterface<bool> {};

TEST_P(QuestionAboutAPoster, KeepsTheCopies) {
  const bool keepsPoster = GetParam();
  record.dmJFOption = 4;
  record.dmCopies = 1, record.dmCollate = 0, record.dmPageOrder = 2;
  record.dmSaveCopies = 3, record.dmSaveCollate = 1, record.dmSavePageOrder = 1;
  DeskWindow window = open();
  window.choose(IDC_MEDIA, "Transparency");
  DeskWindow question = desk->window(kQuestion);
  if (keepsPoster) question.key("Down");
  question.click(IDOK);
  EXPECT_EQ(window.text(IDC_COPIES), keepsPoster ? "1" : "3");
  window.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmJFOption, keepsPoster ? 4 : 0);
  EXPECT_EQ(edited.dmMediaType, keepsPoster ? 1 : 2);
  EXPECT_THAT((std::array{edited.dmCopies, edited.dmCollate, edited.dmPageOrder}),
              keepsPoster ? testing::ElementsAre(1, 0, 2) : testing::ElementsAre(3, 1, 1));
}

INSTANTIATE_TEST_SUITE_P(, QuestionAboutAPoster, testing::Bool());

// The question takes the focus from the empty field, which puts a 1 into it and looks for conflicts itself.
TEST_F(Question, ComesOnce) {
  record.dmMediaType = 3, record.dmPrintQuality = -2, record.dmCopies = 4;
  DeskWindow window = open();
  window.type(IDC_COPIES, "").key("Alt+D");
  DeskWindow question = desk->window(kQuestion);
  EXPECT_EQ(question.text(IDC_FIRST_SETTING), "Glossy or photo paper");
  question.key("Down").key("Enter");
  EXPECT_TRUE(question.isGone());
  window.click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmPrintQuality, -1);
  EXPECT_EQ(edited.dmSavePrintQuality, -1);
  EXPECT_EQ(edited.dmMediaType, 1);
  EXPECT_EQ(edited.dmCopies, 1);
}

TEST_F(Question, IsNoneAboutABannerOfAnotherProgram) {
  record.dmPaperSize = 275, record.dmPaperCategory = 0x40000000, record.dmOrientation = 2,
  record.dmCopies = 2;
  memset(&record.dmSaveCollate, 0, sizeof record - offsetof(LCDEVMODE, dmSaveCollate));
  DeskWindow window = open();
  window.choose(IDC_MEDIA, "Glossy paper").click(IDOK);
  const LCDEVMODE& edited = result();
  EXPECT_EQ(edited.dmPaperSize, 9);
  EXPECT_EQ(edited.dmPaperCategory, 0);
  EXPECT_EQ(edited.dmOrientation, 1);
  EXPECT_EQ(edited.dmPageOrder, 1);
  EXPECT_EQ(edited.dmCopies, 2);
  EXPECT_EQ(edited.dmCollate, 1);
  EXPECT_EQ(edited.dmJFOption, 0);
}

}  // namespace
}  // namespace kiv
