/*
 * Plays conflicts through PrinterSettings with a window that gives prepared answers. Each case
 * sets a starting state, resolves, and compares the questions asked and the state left behind; a
 * second pass must ask nothing more. The same cases run again with conflicts looked for in the
 * middle of a question or a refresh. Two further tests cover a question that fails and the rule
 * for the normal layout.
 */
#include <gmock/gmock.h>

#include "driver/settings/FillDefaultDevMode.h"
#include "driver/settings/PaperTable.h"
#include "ui/prefs/conflicts/PlayedAnswers.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

constexpr LONG kEnvelopes = static_cast<LONG>(kEnvelope), kNoBorders = kBorderless;

/// What rules look at, and what their answers change.
struct Look {
  // The defaults describe plain paper in the standard size, one-sided and upright, so a case names
  // only what differs. No rule matches quality -99.
  LONG category = 0, media = 1, size = 9, layout = 0, mirror = 0, duplex = 1, orientation = 1, quality = -99;
  bool operator==(const Look&) const = default;
};

void PrintTo(const Look& look, std::ostream* out) {
  *out << std::hex << "C" << look.category << std::dec << " M" << look.media << " S" << look.size << " L"
       << look.layout << " R" << look.mirror << " D" << look.duplex << " O" << look.orientation << " Q"
       << look.quality;
}

struct Case {
  const char* name;
  Look before;
  LONG cartridges[2];
  std::vector<PlayedAnswers::Asked> asked;  // by the texts of both settings
  // Given one for each question, in the order of asked.
  std::vector<int> answers;
  Look after;
};
void PrintTo(const Case& row, std::ostream* out) {
  *out << row.name;
}

class Conflicts : public testing::TestWithParam<Case> {
protected:
  Conflicts() {
    LCDEVMODE record{};
    FillDefaultDevMode(record);
    // Differs from the standard size 9, so the booklet case can tell the saved size (5) from the
    // standard one.
    record.dmSavePaperSize1 = DMPAPER_LEGAL;
    settings_.Load(record);
    settings_.window = &window_;
    settings_.resolves = true;
    settings_.plainDefaultSize = 9;
  }

  void set(const Look& look) {
    settings_.paper.SetPaperCategory(look.category);
    settings_.paper.SetMediaType(look.media);
    settings_.paper.SetPaperSize(look.size);
    settings_.layout.SetLayout(look.layout);
    settings_.layout.SetMirror(look.mirror);
    settings_.layout.SetDuplex(look.duplex);
    settings_.job.SetOrientation(look.orientation);
    settings_.job.chooseQuality(look.quality);
  }
  Look get() const {
    // Filled by position: the order must follow the fields of Look, and a swap would still compile
    // because all are LONG.
    return {settings_.paper.GetPaperCategory(), settings_.paper.GetMediaType(),
            settings_.paper.GetPaperSize(),     settings_.layout.GetLayout(),
            settings_.layout.GetMirror(),       settings_.layout.GetDuplex(),
            settings_.job.GetOrientation(),     settings_.job.GetPrintQuality()};
  }

  void answer(const Case& row) {
    set(row.before);
    std::ranges::copy(row.cartridges, settings_.cartridges);
    window_.answers = row.answers;
    settings_.ResolveConflicts();
    EXPECT_EQ(window_.asked, row.asked);
    EXPECT_EQ(get(), row.after);
    EXPECT_EQ(settings_.job.GetSavePrintQuality(), row.after.quality) << "what comes back";
    EXPECT_EQ(settings_.paper.GetMediaType1(), row.after.media) << "what the tray remembers";
    // Nothing has changed since, so a row that asks now was neither settled nor silenced.
    settings_.ResolveConflicts();
    EXPECT_EQ(window_.asked.size(), row.asked.size()) << "nobody is asked twice";
  }

  // Members are built in this order and destroyed in reverse: the options are there before the
  // settings, and the window outlives the settings that point to it.
  const OutsideLibrary options_ = PlayedOptions().load();
  PlayedAnswers window_;
  PrinterSettings settings_;
};

TEST_P(Conflicts, ChangeOnlyWhatTheAnswerSays) {
  answer(GetParam());
}

// A page that is refreshed writes settings, and a field that loses the focus to the question does so, too.
TEST_P(Conflicts, MayBeLookedForAgainMeanwhile) {
  // The nested passes must leave the expected questions and results as they are. In SeveralAtOnce,
  // the first answer keeps both settings, so its row must be silent before the refresh.
  window_.onAsk = window_.onRefresh = [this] { settings_.ResolveConflicts(); };
  answer(GetParam());
}

// SeveralAtOnce shows how rows build on each other. Answer 3 keeps transparencies and poster; 1
// keeps the envelope, so layout 4 becomes 0; 2 keeps mirror writing and brings plain paper of size
// 9, which rules out the two-sided question for transparencies; 1 turns draft (-1) into normal
// quality (-2) because of cartridge 112.
const Case kCases[] = {
    {"TransparencyBorderlessPoster",
     {.category = kNoBorders, .media = 2, .size = 297, .layout = 4, .mirror = 1},
     {80, 48},
     {{215, 210}},
     {1},
     {.media = 2}},
    {"TransparencyBooklet",
     {.media = 2, .size = 1, .layout = 2, .duplex = 2},
     {80, 48},
     {{215, 214}},
     {1},
     {.media = 2, .size = 5}},
    {"CustomEnvelopePoster",
     {.category = kEnvelopes, .size = 256, .layout = 4, .orientation = 2},
     {80, 48},
     {{209, 210}},
     {3},
     {.layout = 4}},
    {"SeveralAtOnce",
     {.category = kEnvelopes,
      .media = 2,
      .size = 20,
      .layout = 4,
      .mirror = 1,
      .duplex = 2,
      .orientation = 2,
      .quality = -1},
     {112, 80},
     {{215, 210}, {209, 210}, {209, 211}, {381, 382}},
     {3, 1, 2, 1},
     {.mirror = 1, .duplex = 2, .quality = -2}},
    {"IronOnBothSides", {.media = 258, .mirror = 1, .duplex = 3}, {80, 48}, {{440, 217}}, {2}, {.duplex = 3}},
    {"DraftOnBorderlessPhotoPaper",
     {.category = kNoBorders, .media = 265, .size = 301, .orientation = 2, .quality = -1},
     {80, 48},
     {{533, 534}},
     {1},
     {.media = 265, .quality = -3}},
    {"AnswerThatTheCartridgeRefusesToo", {.quality = -2}, {80, 128}, {{381, 382}}, {1}, {.quality = -2}},
};

INSTANTIATE_TEST_SUITE_P(, Conflicts, testing::ValuesIn(kCases),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(Conflicts, ChangeNothingWhenTheQuestionCannotBeAsked) {
  const Look look{.media = 2, .layout = 4};
  set(look);
  // The -1 stands for a failed question: the first pass must change nothing, and the second must
  // ask again and take the 1.
  window_.answers = {-1, 1};
  settings_.ResolveConflicts();
  EXPECT_EQ(get(), look);
  settings_.ResolveConflicts();
  EXPECT_EQ(get().layout, 0);
}

TEST_F(Conflicts, IronOnPaperGetsTheNormalLayoutOnlyWhenWanted) {
  const Look look{.media = 258, .layout = 1, .mirror = 1};
  set(look);
  // Answer 2 gives up the iron-on paper, 1 keeps it with mirror writing, and 3 keeps both. Only 3
  // lets the change go ahead, and the fourth check passes without a question.
  window_.answers = {2, 1, 3};
  EXPECT_FALSE(settings_.CheckLayoutChange());
  EXPECT_EQ(get(), Look{});
  set(look);
  EXPECT_FALSE(settings_.CheckLayoutChange());
  EXPECT_EQ(get(), (Look{.media = 258, .mirror = 1}));
  EXPECT_TRUE(settings_.CheckLayoutChange());
  EXPECT_TRUE(settings_.CheckLayoutChange());
  EXPECT_EQ(window_.asked.size(), 3u) << "once more after she wanted to keep both";
}

}  // namespace
}  // namespace kiv
