#pragma once
#include <array>

#include "driver/settings/LCDEVMODE.h"

namespace kiv {

/// All that can be chosen: copy it to put everything back later.
struct SettingsValues {
  LCDEVMODE record{};
  float customPaperLength = 0, customPaperWidth = 0;  // the record has no fractions

  // What no record keeps.

  LONG savedCategory = 0;
  LONG bannerPaperSize = 0, plainPaperSize = 0, envelopePaperSize = 0, borderlessPaperSize = 0;
  LONG savedPaperSource = 0, savedUseBothTrays = 0, trayChoice = 0;
  LONG savedDuplex = 0;
  LONG posterGrid = 0;
  std::array<LONG, 16> posterChoice{};
  LONG showOnStartup = 0, showProcessWindow = 0;
};

// The three views of these values have an accessor pair for each: GetCopies() and SetCopies(3).
#define SETTING(name, place)   \
  LONG Get##name() const {     \
    return place;              \
  }                            \
  void Set##name(LONG value) { \
    place = value;             \
  }

}  // namespace kiv
