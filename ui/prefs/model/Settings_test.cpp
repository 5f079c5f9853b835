/*
 * Plays the steps of the paper and layout pages on a PrinterSettings and compares the copies,
 * collation, page order and orientation that come out. A test changes record_, has Load read it,
 * and then makes its changes through choose() or the setters. The window is a PlayedAnswers with
 * prepared answers, so questions need no real dialog. Other tests look at what Save writes, and at
 * the poster grid that Load finds.
 */
#include <gmock/gmock.h>

#include "driver/settings/FillDefaultDevMode.h"
#include "driver/settings/PaperTable.h"
#include "ui/prefs/conflicts/PlayedAnswers.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

struct Four {
  LONG copies, collate, pageOrder, orientation;
  bool operator==(const Four&) const = default;
};
void PrintTo(const Four& four, std::ostream* out) {
  *out << four.copies << " copies, collation " << four.collate << ", order " << four.pageOrder
       << ", orientation " << four.orientation;
}

/// A step as the paper and layout pages make it: the handlers leave the four values alone.
struct Step {
  const char* name;
  LONG category, layout, duplex;  // kSame leaves it
};
// Must differ from each real category, layout and duplex value; 0 would not do, since it is the
// category of plain paper.
constexpr LONG kSame = -1;

class Settings : public testing::Test {
protected:
  Settings() {
    FillDefaultDevMode(record_);
    settings_.window = &window_;
    settings_.resolves = true;
  }
  Four get() const {
    const JobSettings& job = settings_.job;
    return {job.GetCopies(), job.GetCollate(), job.GetPageOrder(), job.GetOrientation()};
  }
  void choose(const Step& step) {
    // Declared first, so it is destroyed last: its end sees the settings after ResolveConflicts,
    // and get() is right only once choose() has returned.
    SettingsChange change(settings_);
    if (step.category != kSame) settings_.paper.SetPaperCategory(step.category);
    if (step.layout != kSame) settings_.layout.SetLayout(step.layout);
    if (step.duplex != kSame) settings_.layout.SetDuplex(step.duplex);
    settings_.ResolveConflicts();
  }

  // Members are built in this order and destroyed in reverse: the options are loaded before
  // settings_ exists, and window_ outlives the settings that hold its address.
  const OutsideLibrary options_ = PlayedOptions().load();
  LCDEVMODE record_{};
  PlayedAnswers window_;
  PrinterSettings settings_;
};

// BringValuesOfTheirOwn picks steps by index, such as kSteps[7] for the poster, so new ones belong
// at the end.
constexpr Step kSteps[] = {{"plain", 0, kSame, kSame},
                           {"envelope", static_cast<LONG>(kEnvelope), kSame, kSame},
                           {"banner", kBanner, LCDEVMODE::kBanner, kSame},
                           {"borderless", kBorderless, LCDEVMODE::kBorderless, kSame},
                           {"normal", kSame, LCDEVMODE::kNormalLayout, kSame},
                           {"several pages", kSame, LCDEVMODE::kSeveralPages, kSame},
                           {"booklet", kSame, LCDEVMODE::kBooklet, 2},
                           {"poster", kSame, LCDEVMODE::kPoster, kSame},
                           {"one side", kSame, kSame, 1},
                           {"two sides", kSame, kSame, 2}};

TEST_F(Settings, GiveBackWhatTheUserHadAfterAllWaysOfThreeSteps) {
  // Collation 0 differs from the 1 that the next test gets back without setting it, so a collation
  // that is lost on the way shows up.
  const Four users{3, 0, 1, 1};
  record_.dmCopies = users.copies, record_.dmCollate = users.collate;
  window_.answers.assign(10, 1);
  // Ten steps in three places make 1000 ways, and each starts from a fresh Load of the same
  // record.
  for (const Step& first : kSteps)
    for (const Step& second : kSteps)
      for (const Step& third : kSteps) {
        settings_.Load(record_);
        window_.asked.clear();
        for (const Step* step : {&first, &second, &third}) choose(*step);
        // Ends whatever the three steps began: plain paper, normal layout, one side.
        choose({"all off", 0, LCDEVMODE::kNormalLayout, 1});
        ASSERT_EQ(get(), users) << first.name << ", " << second.name << ", " << third.name;
      }
}

TEST_F(Settings, BringValuesOfTheirOwn) {
  record_.dmCopies = 3;
  settings_.Load(record_);
  const struct {
    Step step;
    Four values;
  } rows[] = {{kSteps[7], {1, 0, 2, 1}}, {kSteps[4], {3, 1, 1, 1}}, {kSteps[2], {1, 0, 2, 2}},
              {kSteps[0], {3, 1, 1, 1}}, {kSteps[9], {3, 1, 2, 1}}, {kSteps[3], {3, 0, 2, 1}},
              {kSteps[0], {3, 1, 2, 1}}, {kSteps[8], {3, 1, 1, 1}}, {kSteps[1], {3, 1, 1, 2}}};
  // The rows build on each other. Two sides bring order 2, borderless then takes the collation,
  // plain paper returns the collation but not the order, and only one side brings order 1 back.
  for (const auto& [step, values] : rows) {
    choose(step);
    EXPECT_EQ(get(), values) << step.name;
  }
  // Each new size lies as it goes into the printer; for one of his own the user decides.
  for (auto [size, orientation] : {std::pair(284, 1), {20, 2}, {287, 1}, {256, 1}}) {
    {
      // The inner block ends the change before the orientation is read.
      SettingsChange change(settings_);
      settings_.paper.SetPaperSize(size);
    }
    EXPECT_EQ(get().orientation, orientation) << size;
  }
}

TEST_F(Settings, ShowInTheWindowWhatHasChangedByItself) {
  record_.dmCopies = 3;
  settings_.Load(record_);
  LONG shown = 0;
  // Only this callback writes to shown, so 1 and then 3 prove that the window was told after the
  // copies had changed.
  window_.onRefresh = [&] { shown = settings_.job.GetCopies(); };
  choose(kSteps[7]);
  EXPECT_EQ(shown, 1);
  choose(kSteps[4]);
  EXPECT_EQ(shown, 3);
}

TEST_F(Settings, OfAProgramThatRemembersNothingHaveSomethingToGoBackTo) {
  // A banner is already in force and its landscape is all the record knows. When it ends, the 2
  // copies stay but the orientation becomes 1.
  record_.dmPaperCategory = kBanner, record_.dmPaperSize = kA4Banner,
  record_.dmOrientation = DMORIENT_LANDSCAPE;
  record_.dmCopies = 2, record_.dmMediaType = LCDEVMODE::kPlainPaper;
  settings_.Load(record_);
  choose({"plain", 0, LCDEVMODE::kNormalLayout, 1});
  EXPECT_EQ(get(), (Four{2, 1, 1, 1}));
}

TEST_F(Settings, SaveWhatTheyKnowAndLeaveTheRest) {
  record_.dmPosterOverlap = 7, record_.dmBookletScaledPaperSize = 8, record_.dmSequenceVertical = 9;
  record_.dmUseBothTrays = 1;
  // No terminator is left in the field, so the name has to end by its own limit.
  memset(record_.dmPrinterFriendlyName, 'x', sizeof record_.dmPrinterFriendlyName);
  settings_.Load(record_);
  EXPECT_EQ(settings_.GetFriendlyName().GetLength(), 255);
  settings_.paper.SetCustomPaperWidth(2550.9F);
  settings_.paper.SetCustomPaperLength(1e30F);
  settings_.layout.SetLayout(LCDEVMODE::kBorderless);
  settings_.job.SetPageOrder(LCDEVMODE::kFirstPageFirst);

  LCDEVMODE saved{};
  // A field that Save leaves alone still reads 0x55555555 afterwards, which neither a zero nor the
  // 7, 8 and 9 loaded above could imitate.
  memset(&saved, 0x55, sizeof saved);
  settings_.Save(saved);
  EXPECT_EQ(saved.dmCustomPaperWidth, 2550);
  EXPECT_EQ(saved.dmCustomPaperLength, 0) << "no length at all";
  EXPECT_EQ(saved.dmJFOption, LCDEVMODE::kNormalLayout) << "borderless, but on paper with borders";
  EXPECT_EQ(saved.dmSavePageOrder, LCDEVMODE::kFirstPageFirst) << "nothing has taken it from the user";
  EXPECT_EQ(saved.dmUseBothTrays, 1);
  for (LONG foreign :
       {saved.dmPosterOverlap, saved.dmBookletUnscaledPaperSize, saved.dmBookletScaledPaperSize,
        saved.dmBookletFoldMarks, saved.dmFitToPaperSize, saved.dmSequenceVertical})
    EXPECT_EQ(foreign, 0x55555555);
}

TEST_F(Settings, KnowForWhichPosterPagesWereChosen) {
  record_.dmJFOption = LCDEVMODE::kPoster;
  record_.dmPosterPagesToSave[5] = 1;
  // The 2 x 3 poster has grid 3, so the rows alone do not decide it.
  for (auto [rows, columns, grid] : {std::tuple(3, 3, 3), {2, 3, 3}, {4, 4, 4}}) {
    record_.dmPosterRows = rows, record_.dmPosterColumns = columns;
    settings_.Load(record_);
    EXPECT_EQ(settings_.layout.GetPosterGrid(), grid) << rows << " x " << columns;
  }
}

}  // namespace
}  // namespace kiv
