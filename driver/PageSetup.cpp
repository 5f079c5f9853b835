/*
 * Turns the settings of a device context into values that the rest of the driver can use, or into
 * nothing. The checks come first, since the later steps index lists and calculate with these
 * numbers. The work is done on a copy inside the result, so the caller's settings stay as they
 * were while the copy is put in order.
 */
#include "driver/PageSetup.h"

#include "driver/settings/PaperTable.h"

namespace kiv {

std::optional<PageSetup> PageSetup::from(const DEVMODEW& settings) {
  // Has to come before the cast, which reads beyond the DEVMODEW.
  if (!IsDriverDevMode(settings)) return {};
  PageSetup setup{};
  setup.devMode = reinterpret_cast<const DriverDevMode&>(settings);
  DriverDevMode& devMode = setup.devMode;
  // The counts come from outside too and must fit their arrays before find() and at() use the
  // lists.
  for (const FeatureList* list : {&devMode.bins, &devMode.traySelect, &devMode.sensingBins,
                                  &devMode.qualities, &devMode.renderResolutions, &devMode.printModes})
    if (list->count < 0 || list->count > static_cast<int>(std::size(list->values))) return {};

  // One index serves three parallel lists. The quality is then rewritten from its list, so that it
  // agrees with the resolution and print mode chosen.
  const int quality = devMode.qualities.find(devMode.quality);
  setup.resolution = devMode.renderResolutions.at(quality);
  setup.printMode = devMode.printModes.at(quality);
  devMode.quality = devMode.qualities.at(quality);
  const PageGeometry& page = devMode.geometry;
  auto isPrintable = [](LONG dots) { return dots >= 1 && dots <= 0x7FFF; };
  if (!isPrintable(page.width) || !isPrintable(page.length)) return {};
  if (setup.resolution != 300 && setup.resolution != 600 && setup.resolution != 1200) return {};

  DEVMODEW& general = devMode.general;
  // The top bit of the paper size is a flag and must be read before it is cleared: 0x8001 means
  // one page on paper 1.
  setup.isOnePage = general.dmPaperSize & 0x8000;
  general.dmPaperSize &= 0x7FFF;
  const bool isDrawnHere = setup.isOnePage || devMode.printPath == DriverDevMode::kRendering;
  setup.printPath = isDrawnHere ? DriverDevMode::kRaw : devMode.printPath;
  if (general.dmDuplex == 0) general.dmDuplex = DMDUP_SIMPLEX;
  setup.paperSize = general.dmPaperSize;
  setup.copies = general.dmCopies;
  setup.source = general.dmDefaultSource;
  setup.mediaType = static_cast<int>(general.dmMediaType);
  setup.colourMode = general.dmColor == DMCOLOR_MONOCHROME ? 0 : devMode.preferences.dmColorMode;
  const bool isPhotoMode = setup.printMode >= 3 && setup.printMode <= 5;
  // Print modes 3 to 5 override the halftoning wish, so isBlackAndWhite(), which looks for 4, is
  // false for them.
  setup.outputFormat = isPhotoMode ? 1 : devMode.preferences.dmHalftoning;
  return setup;
}

bool PageSetup::isBanner() const {
  return paperSize == kLetterBanner || paperSize == kA4Banner;
}

}  // namespace kiv
