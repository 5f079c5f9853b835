#include "ui/prefs/layout/PageLayout.h"

#include <gmock/gmock.h>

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
       if (canPrintTwoSided(settings))
         chooseDuplex(settings, settings.layout.isTwoSided() ? DMDUP_SIMPLEX : DMDUP_VERTICAL);
     }},
};

class Ways : public testing::Test {
protected:
  Ways() {
    settings_.window = &window_;
    settings_.resolves = true;
    settings_.portType = 3;
    window_.answers.assign(20, SettingsWindow::kKeepFirst);
  }

  /// From there back to a letter: copies, collation, page order and orientation are as before, and nothing special is left.
  void expectLetterAfter(const LCDEVMODE& letter, std::initializer_list<const Click*> way) {
    settings_.Load(letter);
    window_.asked.clear();
    std::string names;
    for (const Click* click : way) {
      click->act(settings_);
      names += std::string(click->name) + ", ";
    }
    choose<PageLayout::kNormal>(settings_);
    PaperChooser(settings_).SwitchToPlain();
    if (settings_.layout.isTwoSided()) chooseDuplex(settings_, DMDUP_SIMPLEX);
    LCDEVMODE now = letter;
    settings_.Save(now);
    constexpr LONG LCDEVMODE::*kSame[] = {&LCDEVMODE::dmCopies,        &LCDEVMODE::dmCollate,
                                          &LCDEVMODE::dmPageOrder,     &LCDEVMODE::dmOrientation,
                                          &LCDEVMODE::dmPaperCategory, &LCDEVMODE::dmMirror,
                                          &LCDEVMODE::dmJFOption,      &LCDEVMODE::dmDuplex};
    for (size_t field = 0; field < std::size(kSame); ++field)
      ASSERT_EQ(now.*kSame[field], letter.*kSame[field]) << names << "field " << field;
  }

private:
  const OutsideLibrary options_ = PlayedOptions().load();
  PlayedAnswers window_;
  PrinterSettings settings_;
};

TEST_F(Ways, AllLeadBackToTheLetter) {
  LCDEVMODE letter{};
  FillDefaultDevMode(letter);
  letter.dmCopies = 3, letter.dmMediaType = LCDEVMODE::kPlainPaper;
  for (const Click& first : kClicks) {
    expectLetterAfter(letter, {&first});
    for (const Click& second : kClicks) {
      expectLetterAfter(letter, {&first, &second});
      for (const Click& third : kClicks) expectLetterAfter(letter, {&first, &second, &third});
      if (HasFatalFailure()) return;
    }
  }
}

}  // namespace
}  // namespace kiv
