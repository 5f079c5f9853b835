/*
 * Checks that up to three clicks on the paper and layout pages leave no trace: after the return to
 * normal layout, plain paper and one-sided printing, the compared fields of the record equal those
 * of the letter it began with. kClicks holds the clicks as functions on PrinterSettings,
 * expectLetterAfter performs some of them and compares, and the test feeds it the combinations.
 * Each way is walked with the window kept open and with it closed after each click.
 */
#include "ui/prefs/layout/PageLayout.h"

#include <gmock/gmock.h>

#include <optional>

#include "driver/settings/FillDefaultDevMode.h"
#include "ui/prefs/conflicts/PlayedAnswers.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

/// What a person can click on the paper and layout pages.
struct Click {
  const char* name;
  void (*act)(PrinterSettings& settings);
};
// The two templates share a name and differ in the kind of argument: a PageLayout picks this one,
// a PaperChooser method the other. This one passes over a layout that canChoose refuses, as a
// click on an unavailable choice would.
template <PageLayout layout>
void choose(PrinterSettings& settings) {
  if (canChoose(settings, layout)) chooseLayout(settings, layout);
}
template <void (PaperChooser::*change)()>
void choose(PrinterSettings& settings) {
  (PaperChooser(settings).*change)();
}
constexpr Click kClicks[] = {
    {"plain paper", choose<&PaperChooser::SwitchToPlain>},
    {"envelope", choose<&PaperChooser::SwitchToEnvelope>},
    {"banner paper", choose<&PaperChooser::SwitchToBanner>},
    {"borderless paper", choose<&PaperChooser::SwitchToBorderless>},
    {"normal", choose<PageLayout::kNormal>},
    {"banner", choose<PageLayout::kBanner>},
    {"mirror image", choose<PageLayout::kMirror>},
    {"several pages", choose<PageLayout::kSeveralPages>},
    {"poster", choose<PageLayout::kPoster>},
    {"booklet", choose<PageLayout::kBooklet>},
    {"borderless", choose<PageLayout::kBorderless>},
    {"two-sided",
     [](PrinterSettings& settings) {
       // Works as a toggle, from one side to two and back, and does nothing where two-sided
       // printing is not offered.
       if (canPrintTwoSided(settings))
         chooseDuplex(settings, settings.layout.isTwoSided() ? DMDUP_SIMPLEX : DMDUP_VERTICAL);
     }},
};

/// On the model for the home or for the office, which has two trays.
class Ways : public testing::TestWithParam<PlayedOptions::Profile> {
protected:
  Ways() {
    FillDefaultDevMode(letter_);
    letter_.dmCopies = 3, letter_.dmMediaType = LCDEVMODE::kPlainPaper;
    letter_.dmPrintQuality = LCDEVMODE::kBetter;
    letter_.dmDefaultSource = GetParam() == PlayedOptions::kOffice ? LCDEVMODE::kAnyTray : LCDEVMODE::kByHand;
    window_.answers.assign(20, SettingsWindow::kKeepFirst);
  }

  /// A window that has just been opened.
  void open(const LCDEVMODE& record) {
    // A fresh object, so nothing survives from the previous window except what the record holds.
    settings_.emplace();
    settings_->window = &window_;
    settings_->portType = 3;
    settings_->Load(record);
    settings_->resolves = true;
    window_.asked.clear();
  }

  /// From there back to the letter: all is as before.
  void expectLetterAfter(std::initializer_list<const Click*> way, bool isClosedBetween) {
    open(letter_);
    std::string names;
    for (const Click* click : way) {
      click->act(*settings_);
      names += std::string(click->name) + ", ";
      if (isClosedBetween) {
        // Closing is played by saving to a record and opening from it; whatever the settings
        // remembered outside the record is lost.
        LCDEVMODE record = letter_;
        settings_->Save(record);
        open(record);
      }
    }
    // The way back: the normal layout, then plain paper, and the duplex last, only if the two
    // before have not ended it.
    choose<PageLayout::kNormal>(*settings_);
    PaperChooser(*settings_).SwitchToPlain();
    if (settings_->layout.isTwoSided()) chooseDuplex(*settings_, DMDUP_SIMPLEX);
    // Save writes into a copy of the letter, so a field that it leaves alone compares equal.
    LCDEVMODE now = letter_;
    settings_->Save(now);
    // Between two windows nobody keeps the tray of before.
    if (isClosedBetween && now.dmDefaultSource == LCDEVMODE::kFirstTray)
      now.dmDefaultSource = letter_.dmDefaultSource;
    constexpr struct {
      const char* name;
      LONG LCDEVMODE::*field;
    } kSame[] = {{"copies", &LCDEVMODE::dmCopies},          {"collation", &LCDEVMODE::dmCollate},
                 {"page order", &LCDEVMODE::dmPageOrder},   {"orientation", &LCDEVMODE::dmOrientation},
                 {"category", &LCDEVMODE::dmPaperCategory}, {"mirror", &LCDEVMODE::dmMirror},
                 {"layout", &LCDEVMODE::dmJFOption},        {"duplex", &LCDEVMODE::dmDuplex},
                 {"size", &LCDEVMODE::dmPaperSize},         {"paper", &LCDEVMODE::dmMediaType},
                 {"tray", &LCDEVMODE::dmDefaultSource},     {"both trays", &LCDEVMODE::dmUseBothTrays},
                 {"quality", &LCDEVMODE::dmPrintQuality}};
    for (const auto& [name, field] : kSame)
      ASSERT_EQ(now.*field, letter_.*field) << names << name << (isClosedBetween ? ", closed between" : "");
    ASSERT_EQ(now.dmMediaType1, now.dmMediaType) << names << "paper of the first tray";
  }

  LCDEVMODE letter_{};

private:
  // Loaded before the constructor's body runs FillDefaultDevMode. window_ stands before settings_,
  // which points to it and so is destroyed first.
  const OutsideLibrary options_ = PlayedOptions(GetParam()).load();
  PlayedAnswers window_;
  std::optional<PrinterSettings> settings_;
};

TEST_P(Ways, AllLeadBackToTheLetter) {
  // Twelve clicks make 12 + 144 + 1728 = 1884 ways, walked twice on each model: once open
  // throughout, once closed between.
  for (bool isClosedBetween : {false, true})
    for (const Click& first : kClicks) {
      expectLetterAfter({&first}, isClosedBetween);
      for (const Click& second : kClicks) {
        expectLetterAfter({&first, &second}, isClosedBetween);
        for (const Click& third : kClicks) expectLetterAfter({&first, &second, &third}, isClosedBetween);
        // A failed ASSERT leaves only expectLetterAfter and not this test, so the loops have to
        // stop themselves.
        if (HasFatalFailure()) return;
      }
    }
}

INSTANTIATE_TEST_SUITE_P(OfBothModels, Ways, testing::Values(PlayedOptions::kHome, PlayedOptions::kOffice));

}  // namespace
}  // namespace kiv
