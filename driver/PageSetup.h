#pragma once
#include <optional>

#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// How the pages of one device context come out: the settings that it was made with, and what follows from them.
struct PageSetup {
  /// Nothing when the settings are not this driver's, or no page can be like that. Programs and stored documents bring
  /// them.
  static std::optional<PageSetup> from(const DEVMODEW& settings);

  bool isLandscape() const { return devMode.general.dmOrientation == DMORIENT_LANDSCAPE; }
  bool isBanner() const;
  /// Drawn with one bit a dot.
  bool isBlackAndWhite() const { return outputFormat == 4; }

  DriverDevMode devMode;
  BYTE printPath;  // what prints it: DriverDevMode::kRaw when it is this driver
  int paperSize;
  int copies;
  int source;
  int resolution;
  int printMode;
  int mediaType;
  int outputFormat;
  int colourMode;  // 0 when all is to be black
  bool isOnePage;  // all of the document is one page for the engine
};

}  // namespace kiv
