/*
 * Translates a page's settings and the printer's state into the list of named calls that the print
 * engine gets before a page. chooseTrayAndMedia has to run first, since describePage reads the
 * tray and the media that it leaves in the setup. describePage then picks the cartridges, turns
 * the area upright and writes down the settings in order. Small tables map numbers to the
 * engine's, each with a value to fall back on.
 */
#include "driver/render/EngineSettings.h"

#include "driver/journal/Journal.h"
#include "driver/settings/MediaTable.h"
#include "driver/settings/PaperTable.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;

// What the pages of a journal have on them, as the settings carry it.
using journal::kColour, journal::kGreyOrColour;
// kUnknown has many bits set, so it must be compared as a whole before single bits are tested;
// otherwise unknown content would pass for content with those flags.
constexpr DWORD kPictures = journal::kColourTable | journal::kPhoto, kUnknown = 0xFFFF;

// All that is a number for another one.
struct Row {
  int from, to;
};
int lookUp(std::span<const Row> rows, int value, int otherwise) {
  const auto found = std::ranges::find(rows, value, &Row::from);
  return found == rows.end() ? otherwise : found->to;
}

// The order matters: for a tray without a sensor only the first three rows are searched.
constexpr Row kSensedMedia[] = {
    {1, kCoatedPaper}, {2, kGlossyPaper}, {3, kTransparency}, {4, kIronOnPaper}, {5, kCardStock}};
constexpr Row kTrayCodes[] = {{1, 2}, {2, 3}, {3, 2}, {4, 1}, {5, 2}, {6, 2}};
// Searched before the envelope flag counts, so a size listed here keeps its kind even when the
// page is an envelope.
constexpr Row kPaperKinds[] = {{271, 4}, {kHagaki, 4}, {kLetterBanner, 2}, {kA4Banner, 2}};
constexpr Row kQualities[] = {{1, 1}, {2, 2}, {3, 2}, {4, 3}, {5, 4}};
constexpr Row kCartridgeKinds[] = {{static_cast<int>(Cartridge::kNone), 1},
                                   {static_cast<int>(Cartridge::kPhoto), 2},
                                   {static_cast<int>(Cartridge::kBlack), 3},
                                   {static_cast<int>(Cartridge::kColour), 4},
                                   {static_cast<int>(Cartridge::kOtherColour), 5}};

constexpr int kUpper = 1, kLower = 2, kByPrinter = 7;  // trays
constexpr int kScannerPhoto = 8;                       // from here on, a copy's original is a photo

// Both arrays go by the cartridge's place in the printer. A cartridge that is not used still has
// its kind reported.
struct Cartridges {
  int kinds[2];
  bool areUsed[2] = {true, true};
  Inks inks;
};

Inks combine(Cartridge first, Cartridge second) {
  using enum Inks;
  // None, black, photo, colour.
  constexpr Inks kTable[4][4] = {{kNone, kBlack, kNone, kColour},
                                 {kBlack, kBlack, kBlack, kBlackAndColour},
                                 {kNone, kBlack, kNone, kPhotoAndColour},
                                 {kColour, kBlackAndColour, kPhotoAndColour, kColour}};
  // Values above 3 count as colour, which keeps the index inside the table. The table is
  // symmetric, so the order of the two does not matter; photo alone gives kNone.
  auto place = [](Cartridge cartridge) { return std::min(static_cast<int>(cartridge), 3); };
  return kTable[place(first)][place(second)];
}

/// Text and lines in black on paper that black ink suits need no colour cartridge, which wears out the sooner.
bool isBlackEnough(const PageSetup& setup) {
  const DWORD content = setup.devMode.jobFlags;
  // Grey output asked for by the user decides before the content is looked at.
  if (setup.devMode.preferences.dmGrayscale == 1) return true;
  if (content == kUnknown || content & kColour || setup.devMode.geometry.isEnvelope) return false;
  if (setup.printMode == 1) return true;
  const int media = setup.mediaType;
  // Compared by the engine's code, so other media that the engine treats as glossy count too.
  const bool isGlossy = MediaKind::get(media).engineCode == MediaKind::get(kGlossyPaper).engineCode;
  if (content & kGreyOrColour || isGlossy || media == kIronOnPaper) return false;
  // Pictures matter on transparencies and coated paper only: a black photo on plain paper is fine
  // with black ink, on a transparency it is not.
  return (media != kTransparency && media != kCoatedPaper) || !(content & kPictures);
}

Cartridges chooseCartridges(const PageSetup& setup, const PrinterValues& printer) {
  Cartridge second = printer.cartridges[1];
  Cartridges chosen{};
  for (int i : {0, 1}) chosen.kinds[i] = lookUp(kCartridgeKinds, static_cast<int>(printer.cartridges[i]), 1);
  if (printer.completesInColour && !setup.devMode.geometry.isEnvelope && second != Cartridge::kPhoto) {
    // With the second one gone, combine cannot answer kBlackAndColour, so the branch below never
    // switches off the first as well.
    chosen.areUsed[1] = false;
    second = Cartridge::kNone;
  }
  chosen.inks = combine(printer.cartridges[0], second);
  if (chosen.inks == Inks::kBlackAndColour && isBlackEnough(setup)) {
    chosen.areUsed[0] = false;
    chosen.inks = Inks::kBlack;
  }
  return chosen;
}

int chooseHalftone(const PageSetup& setup, Inks inks) {
  // Print mode 1 changes the result for formats 1 and 5 only, and for format 1 not with photo and
  // colour.
  const int fast = setup.printMode == 1 ? 2 : 1;
  switch (setup.outputFormat) {
    case 1:
      return inks == Inks::kPhotoAndColour ? 1 : fast;
    case 2:
      return 3;
    case 3:
      return 4;
    case 4:
      return 3;
    case 5:
      return fast;
    default:
      return 1;
  }
}

int chooseColours(const PageSetup& setup) {
  // A scanner job decides alone; the colour mode counts only without one.
  if (const DWORD scanner = setup.devMode.scannerJob) return scanner == kScannerPhoto ? 1 : 2;
  return setup.colourMode == LCDEVMODE::kNaturalColours ? 1 : 2;
}

/// Of the page as the engine gets it.
struct Area {
  LONG left, top, width, length, paperWidth;
};

/// A landscape page's left edge comes first; a mirrored one begins at its right.
Area placeArea(const PageSetup& setup) {
  const PageGeometry& page = setup.devMode.geometry;
  if (!setup.isLandscape()) return {page.left, page.top, page.width, page.length, page.paperWidth};
  // What is left of the paper below and to the right of the area. Paper of 5100 x 6600 with left
  // 100, top 150, width 4800 and length 6200 has 250 and 200. Turned, the area starts at (250,
  // 100), or mirrored at (150, 200), is 6200 x 4800, and the paper is 6600 wide.
  const LONG bottom = page.paperLength - page.top - page.length,
             right = page.paperWidth - page.left - page.width;
  return setup.devMode.preferences.dmMirror == 1
             ? Area{page.top, right, page.length, page.width, page.paperLength}
             : Area{bottom, page.left, page.length, page.width, page.paperLength};
}

int chooseTrayCode(const PageSetup& setup) {
  // A single bin has kLower as its source, which the table would turn into 3, so it is handled
  // first.
  return setup.devMode.bins.count == 1 ? 2 : lookUp(kTrayCodes, setup.source, 2);
}

}  // namespace

void chooseTrayAndMedia(PageSetup& setup, const PrinterValues& printer) {
  const DriverDevMode& devMode = setup.devMode;
  // With one bin the tray asked for is ignored.
  setup.source = devMode.bins.count == 1 ? kLower : devMode.general.dmDefaultSource;
  if (setup.source == kByPrinter)
    setup.source = devMode.traySelect.isPresent && printer.selectedTray == kLower ? kLower : kUpper;

  setup.mediaType = static_cast<int>(devMode.general.dmMediaType);
  // Media that the user has named stay as they are; only detected paper is looked up.
  if (setup.mediaType != kDetectedPaper) return;
  const bool isSensed = devMode.sensingBins.isPresent && devMode.sensingBins.contains(setup.source);
  // The second value is used for a lower tray with a sensor, the first in all other cases. A 5 is
  // card stock from a sensed tray, but plain paper from one without a sensor.
  const int sensed = isSensed && setup.source == kLower ? printer.secondMedia : printer.media;
  // A tray without a sensor is taken to have the same as the others, unless that is something rare.
  setup.mediaType = lookUp(std::span(kSensedMedia).first(isSensed ? 5 : 3), sensed, kPlainPaper);
}

EnginePage describePage(const PageSetup& setup, const PrinterValues& printer) {
  const DriverDevMode& devMode = setup.devMode;
  const LCDEVMODE& preferences = devMode.preferences;
  const Cartridges cartridges = chooseCartridges(setup, printer);
  const Area area = placeArea(setup);
  const DWORD content = devMode.jobFlags;
  // Unknown content is treated as a photo, just as isBlackEnough does not take it for black.
  const bool isPhoto = content == kUnknown || content & kPictures || devMode.scannerJob >= kScannerPhoto;
  // The division drops fractions, so the paper must be at least 8 whole inches wide as the engine
  // gets it: 5100 dots at 600 give 8. For landscape pages this is the long side.
  const bool findsEdges = devMode.detectsEdges && printer.detectsEdges && setup.resolution > 300 &&
                          area.paperWidth / setup.resolution >= 8;

  EnginePage page{cartridges.inks, {}};
  // Only the pointer to the name is kept, so names must outlive the page, as literals do. Values
  // become int, a bool thus 0 or 1.
  auto set = [&](const char* function, auto... values) {
    page.settings.push_back({function, {static_cast<int>(values)...}});
  };
  for (int i : {0, 1}) set("SetInstalledCartridge", i, cartridges.kinds[i], cartridges.areUsed[i]);
  for (const Alignment& alignment : printer.alignments)
    set("SetAlignmentInformation", alignment.item, alignment.value);
  // Both directions get the same resolution. Of the settings that follow, automatic quality is
  // sent as 5 and automatic sharpening as 11, in place of the table's or the user's value.
  for (int direction : {0, 1}) set("SetInputResolution", direction, setup.resolution);
  set("SetHPERasterFormat", 1);
  set("SetOutputPrintQuality",
      devMode.quality == LCDEVMODE::kAutomatic ? 5 : lookUp(kQualities, setup.printMode, 2));
  set("SetHalftoneAlgorithm", chooseHalftone(setup, cartridges.inks));
  set("SetPageIntent", isPhoto ? 1 : 2);
  set("SetColorPreference", chooseColours(setup));
  set("SetPaperTray", chooseTrayCode(setup));
  set("SetMediaType", MediaKind::get(setup.mediaType).engineCode);
  set("SetPaperCharacteristics", lookUp(kPaperKinds, setup.paperSize, devMode.geometry.isEnvelope ? 3 : 1));
  set("SetLeftMargin", area.left);
  set("SetTopMargin", area.top);
  set("SetPrintableWidth", area.width);
  set("SetPrintableHeight", area.length);
  set("SetPhysicalWidth", area.paperWidth);
  set("SetGrayscaleOutput", devMode.general.dmColor == DMCOLOR_MONOCHROME);
  set("SetEdgeDetection", findsEdges);
  set("SetQuickPick", devMode.general.dmDuplex == DMDUP_SIMPLEX);
  set("SetEdgeToEdge", (devMode.geometry.categories & kBorderless) != 0);
  set("SetUseBothTrays", preferences.dmUseBothTrays != 0);
  set("SetImageSharpeningLevel",
      preferences.dmAutoImageSharpening ? 11 : preferences.dmManualImageSharpeningValue);
  set("SetPageCharacteristics", devMode.scannerJob != 0);
  set("SetPrintMaximumResolution", preferences.dmClaimPrintMode);
  set("SetPaperSize", devMode.geometry.paperId);
  return page;
}

}  // namespace kiv
