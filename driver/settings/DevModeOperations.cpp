/*
 * Keeps a printer's record consistent while presets, a person's preferences or a program's
 * DEVMODEW flow into it. The product's facts go in first, because their lists of qualities and
 * resolutions decide how later choices are read. Preferences are carried over into the general
 * part and back. A merge takes from the general part only fields that both records declare, then
 * corrects paper, bin and media, and works out the page last. Lengths have three units: tenths of
 * a millimetre in the general part, 300ths of an inch in the custom size, 1200ths in the paper
 * table.
 */
#include "driver/settings/DevModeOperations.h"

#include <cctype>
#include <cstring>
#include <string_view>

#include "driver/settings/Country.h"
#include "driver/settings/FillDefaultDevMode.h"
#include "driver/settings/MediaTable.h"
#include "driver/settings/rescale.h"

namespace kiv {
namespace {

// Tenths of a millimetre, in which programs think, and what the driver measures in.
SHORT fromTwelfths(int length) {
  // An inch is 254 tenths of a millimetre, so Letter's width of 10200 gives 2159.
  return static_cast<SHORT>(rescale(length, 254, 1200));
}
SHORT fromThirds(int length) {
  return static_cast<SHORT>(rescale(length, 254, 300));
}
int toThirds(int length) {
  return rescale(length, 300, 254);
}

void setPaperLengths(DEVMODEW& general) {
  const Paper& paper = Paper::get(general.dmPaperSize);
  general.dmPaperWidth = fromTwelfths(paper.width);
  general.dmPaperLength = fromTwelfths(paper.length);
}

bool isSameModel(const DriverDevMode& one, const DriverDevMode& other) {
  // std::tolower is undefined for negative numbers other than EOF, and a plain char above 127 may
  // be one.
  auto lower = [](char c) { return std::tolower(static_cast<unsigned char>(c)); };
  return std::ranges::equal(textOf(one.modelName), textOf(other.modelName), {}, lower, lower);
}

/// By its place in the parallel lists; -1 for their presets.
void setQuality(DriverDevMode& record, int place) {
  // All three change together, so that they describe the same mode. The place is not checked here:
  // it has to come from a search in the lists, or be -1.
  record.general.dmPrintQuality = record.reportedResolutions.at(place);
  record.quality = record.qualities.at(place);
  record.renderResolution = static_cast<WORD>(record.renderResolutions.at(place));
}

/// The first resolution that is at least the wanted one. Several qualities may have the same: then the one that was
/// chosen before.
int findResolution(const DriverDevMode& record, int resolution, const DriverDevMode* own) {
  const auto resolutions = record.reportedResolutions.all();
  // The place will be used in both lists, so the shorter one limits it.
  const int first = record.firstResolution,
            count = static_cast<int>(std::min(resolutions.size(), record.qualities.all().size()));
  if (first >= count) return -1;
  auto atLeast = [&](bool isExact) {
    for (int i = first; i < count; ++i)
      if (isExact ? resolutions[i] == resolution : resolutions[i] >= resolution) return i;
    return -1;
  };
  // An exact match goes before a larger one, wherever it stands. Say the list is 600, 300, 600,
  // 1200 and the first place is 1: then 600 and 400 both find place 2, and 4800 gets the last
  // place, 3.
  const int found = atLeast(true);
  if (found < 0) return atLeast(false) < 0 ? count - 1 : atLeast(false);
  // When programs see the list only from a later place, place 0 is not searched above. If it has
  // the same resolution, the other record's quality decides: in that example its first quality
  // gives place 0 instead of 2.
  const bool isAlsoFirst = first != 0 && resolutions[found] == resolutions[0];
  const int before = own && isAlsoFirst ? record.qualities.find(own->quality) : -1;
  return before < 0 ? found : before;
}

}  // namespace

bool IsDriverDevMode(const DEVMODEW& record) {
  // The sizes are compared first, since the marks lie behind the DEVMODEW and may be read only if
  // the record claims to reach that far.
  if (record.dmSpecVersion != DriverDevMode::kSpecVersion || record.dmSize != sizeof(DEVMODEW) ||
      record.dmDriverExtra != sizeof(DriverDevMode) - sizeof(DEVMODEW))
    return false;
  const auto& own = reinterpret_cast<const DriverDevMode&>(record);
  return own.firstMark == DriverDevMode::kMark && own.secondMark == DriverDevMode::kSecondMark &&
         own.thirdMark == DriverDevMode::kMark && own.fourthMark == DriverDevMode::kMark;
}

void FillDevModeFromConfig(DriverDevMode& record, const ProductFacts& facts) {
  using Facts = ProductFacts;
  constexpr struct {
    Facts::Feature id;
    WORD DriverDevMode::*field;
  } kValues[] = {
      {Facts::kTurnsPages, &DriverDevMode::turnsPages},
      {Facts::kCountsLifePages, &DriverDevMode::countsLifePages},
      {Facts::kLifePageThreshold, &DriverDevMode::lifePageThreshold},
      {Facts::kPagesPerMinute, &DriverDevMode::pagesPerMinute},
      {Facts::kHasSuppliesMonitor, &DriverDevMode::hasSuppliesMonitor},
      {Facts::kDetectsEdges, &DriverDevMode::detectsEdges},
      {Facts::kHasDuplex, &DriverDevMode::hasDuplex},
      {Facts::kMostCopies, &DriverDevMode::mostCopies},
      {Facts::kFirstResolution, &DriverDevMode::firstResolution},
      {Facts::kNeedsAlignmentFile, &DriverDevMode::needsAlignmentFile},
      {Facts::kHelpTopic, &DriverDevMode::helpTopic},
  };
  constexpr struct {
    Facts::Feature id;
    FeatureList DriverDevMode::*field;
  } kLists[] = {
      {Facts::kBins, &DriverDevMode::bins},
      {Facts::kQualities, &DriverDevMode::qualities},
      {Facts::kQualityDetails, &DriverDevMode::qualityDetails},
      {Facts::kPrintModes, &DriverDevMode::printModes},
      {Facts::kTraySelect, &DriverDevMode::traySelect},
      {Facts::kSensingBins, &DriverDevMode::sensingBins},
  };

  for (const auto& value : kValues) record.*value.field = facts.getValue(value.id);
  for (const auto& list : kLists) record.*list.field = facts.getList(list.id);

  // Place 0 belongs to the automatic quality, which leaves nine of the ten places for modes.
  const int modes = static_cast<int>(std::min<DWORD>(facts.getNumber(Facts::kModeCount), 9));
  for (auto [item, field] : {std::pair{Facts::kRenderResolution, &DriverDevMode::renderResolutions},
                             std::pair{Facts::kReportedResolution, &DriverDevMode::reportedResolutions}}) {
    FeatureList& list = record.*field;
    // Emptied first, so that without modes the list is absent, its preset is 0 and no old value
    // stays.
    list = {};
    if (modes == 0) continue;
    list.isPresent = 1;
    list.count = static_cast<SHORT>(modes + 1);
    for (int i = 1; i <= modes; ++i)
      list.values[i] = static_cast<SHORT>(facts.getNumber(item, static_cast<DWORD>(i)));
    // The automatic quality prints in the second mode.
    list.preset = list.values[0] = list.values[std::min(modes, 2)];
  }

  auto copy = [](const std::string& text, auto& field) {
    // Clears all of the field and then fills at most its size less one, so a text that is too long
    // is cut but still ends in NUL.
    std::memset(field, 0, sizeof field);
    text.copy(field, sizeof field - 1);
  };
  copy(facts.getText(Facts::kRegistryBase), record.registryBase);
  copy(facts.getText(Facts::kUsageFile), record.usageFile);
  if (record.usageFile[0]) record.countsUsage = facts.getValue(Facts::kCountsUsage);
}

// The facts come first, for PrefsToDevMode looks up the quality in their lists and hasDuplex
// decides about DM_DUPLEX. The general fields are set after PrefsToDevMode, because some of them
// replace what it wrote. The geometry is not worked out here.
void BuildDefaultDevMode(DriverDevMode& record, const ProductFacts& facts) {
  FillDevModeFromConfig(record, facts);
  const Country country = Country::ofUser();
  LCDEVMODE preset = record.preferences;
  FillDefaultDevMode(preset);
  preset.dmRegion = country.region;
  PrefsToDevMode(preset, record);

  DEVMODEW& general = record.general;
  general.dmSpecVersion = DriverDevMode::kSpecVersion;
  general.dmDriverVersion = DriverDevMode::kDriverVersion;
  general.dmSize = sizeof(DEVMODEW);
  general.dmDriverExtra = sizeof(DriverDevMode) - sizeof(DEVMODEW);
  // MergeDevMode goes by these bits too: what has no bit here is ignored in a program's record,
  // such as duplex on a printer without it.
  general.dmFields = DM_ORIENTATION | DM_PAPERSIZE | DM_PAPERLENGTH | DM_PAPERWIDTH | DM_COPIES |
                     DM_DEFAULTSOURCE | DM_PRINTQUALITY | DM_COLOR | DM_COLLATE | DM_MEDIATYPE |
                     (record.hasDuplex ? DM_DUPLEX : 0);
  general.dmPrintQuality = record.reportedResolutions.preset;
  general.dmDitherType = general.dmTTOption = 1;
  record.renderResolution = static_cast<WORD>(record.renderResolutions.preset);
  record.quality = static_cast<SHORT>(preset.dmPrintQuality);
  record.firstMark = record.thirdMark = record.fourthMark = DriverDevMode::kMark;
  record.secondMark = DriverDevMode::kSecondMark;
  record.jobFlags = 0xFFFF;
  record.customCategories = kCustomSize;

  // PrefsToDevMode has set isMetric by the presets' units. The country has the last word, and both
  // fields must agree.
  record.isMetric = !country.usesLetter;
  record.preferences.dmCustomPaperUnits = country.usesLetter ? LCDEVMODE::kInches : LCDEVMODE::kMillimetres;
}

void PrefsToDevMode(const LCDEVMODE& chosen, DriverDevMode& record) {
  DEVMODEW& general = record.general;
  record.preferences = chosen;
  // The preferences' defaults have no custom size, but programs may choose that paper all the same.
  LONG &width = record.preferences.dmCustomPaperWidth, &length = record.preferences.dmCustomPaperLength;
  // One missing side replaces both, with 2550 by 3300, which is Letter in 300ths of an inch. Only
  // the record's copy changes, not what was handed in.
  if (width <= 0 || length <= 0) width = 17 * 300 / 2, length = 11 * 300;
  record.isMetric = chosen.dmCustomPaperUnits != LCDEVMODE::kInches;
  general.dmOrientation = static_cast<SHORT>(chosen.dmOrientation);
  general.dmPaperSize = static_cast<SHORT>(chosen.dmPaperSize);
  if (general.dmPaperSize == DMPAPER_USER) {
    // The paper table cannot know the categories of a custom size, so they are kept in the record,
    // where DevModeToPrefs and ComputePageGeometry look for them.
    record.customCategories = static_cast<DWORD>(chosen.dmPaperCategory) | kCustomSize;
    general.dmPaperWidth = fromThirds(width);
    general.dmPaperLength = fromThirds(length);
    general.dmFields |= DM_PAPERWIDTH | DM_PAPERLENGTH;
  } else {
    setPaperLengths(general);
  }
  general.dmCopies = static_cast<SHORT>(chosen.dmCopies);
  general.dmDefaultSource = static_cast<SHORT>(chosen.dmDefaultSource);
  general.dmColor = static_cast<SHORT>(chosen.dmColor);
  general.dmDuplex = static_cast<SHORT>(chosen.dmDuplex);
  general.dmCollate = static_cast<SHORT>(chosen.dmCollate);
  general.dmMediaType = static_cast<DWORD>(chosen.dmMediaType);
  // A quality that is not in the list gives place -1 and thus the presets, while the preferences
  // keep the number that was chosen.
  setQuality(record, record.qualities.find(chosen.dmPrintQuality));
}

// Starts from the stored preferences and lets the general part override them, since programs may
// have changed it. The quality is left as stored, because the general part has only a resolution
// for it.
LCDEVMODE DevModeToPrefs(const DriverDevMode& record, const std::string& printer) {
  const DEVMODEW& general = record.general;
  LCDEVMODE settings = record.preferences;
  auto& name = settings.dmPrinterFriendlyName;
  std::memset(name, 0, sizeof name);
  printer.copy(name, sizeof name - 1);
  settings.dmCopies = general.dmCopies;
  settings.dmDefaultSource = general.dmDefaultSource;
  settings.dmColor = general.dmColor;
  settings.dmOrientation = general.dmOrientation;
  settings.dmDuplex = general.dmDuplex;
  settings.dmCollate = general.dmCollate;
  settings.dmPaperSize = general.dmPaperSize;
  settings.dmMediaType = static_cast<LONG>(general.dmMediaType);
  settings.dmAutoMedia = record.sensingBins.isPresent && settings.dmMediaType == LCDEVMODE::kDetectedPaper;
  const Paper& paper = Paper::get(general.dmPaperSize);
  const DWORD categories = paper.categories & kCustomSize ? record.customCategories : paper.categories;
  settings.dmPaperCategory = static_cast<LONG>(categories & kPreferencesCategories);
  return settings;
}

// The bin is settled before the media, because it depends on the final bin whether paper can be
// detected.
void ValidateDevMode(DriverDevMode& record) {
  using enum LCDEVMODE::Media;
  DEVMODEW& general = record.general;
  if (!Paper::find(general.dmPaperSize))
    general.dmPaperSize = Country::ofUser().usesLetter ? DMPAPER_LETTER : DMPAPER_A4;
  if (general.dmDefaultSource != kProgramsOwnBin && !record.bins.contains(general.dmDefaultSource))
    general.dmDefaultSource = record.bins.preset;

  const bool isSensed = record.sensingBins.isPresent && record.sensingBins.contains(general.dmDefaultSource);
  const LONG media = static_cast<LONG>(general.dmMediaType);
  if (media == kDetectedPaper) {
    record.preferences.dmAutoMedia = isSensed;
    if (!isSensed) general.dmMediaType = kPlainPaper;
  } else if (!MediaKind::find(media)) {
    // An unknown number becomes detected paper only if the bin senses and dmAutoMedia was on. A
    // known kind stays and leaves dmAutoMedia alone.
    general.dmMediaType = isSensed && record.preferences.dmAutoMedia ? kDetectedPaper : kPlainPaper;
  }
}

void MergeDevMode(DriverDevMode& record, const DEVMODEW& other) {
  DEVMODEW& general = record.general;
  const auto* own = IsDriverDevMode(other) ? reinterpret_cast<const DriverDevMode*>(&other) : nullptr;
  // From here on a null pointer means a foreign record or another model's, of which only the
  // DEVMODEW is read.
  if (own && !isSameModel(*own, record)) own = nullptr;
  const DWORD fields = other.dmFields & general.dmFields;
  auto isBetween = [](int value, int least, int most) { return least <= value && value <= most; };

  if (fields & DM_ORIENTATION && isBetween(other.dmOrientation, DMORIENT_PORTRAIT, DMORIENT_LANDSCAPE))
    general.dmOrientation = other.dmOrientation;
  if (fields & DM_MEDIATYPE) general.dmMediaType = other.dmMediaType;
  // That is 76 to 216 mm by 127 to 432 mm. For a custom size, a length outside counts further down
  // as not given.
  const bool hasWidth = fields & DM_PAPERWIDTH && isBetween(other.dmPaperWidth, 760, 2160),
             hasLength = fields & DM_PAPERLENGTH && isBetween(other.dmPaperLength, 1270, 4320);
  if (hasWidth) general.dmPaperWidth = other.dmPaperWidth;
  if (hasLength) general.dmPaperLength = other.dmPaperLength;
  // Comes after the lengths, because a named paper replaces them with its own; only DMPAPER_USER
  // keeps them.
  if (fields & DM_PAPERSIZE) {
    general.dmPaperSize = other.dmPaperSize;
    if (general.dmPaperSize != DMPAPER_USER) setPaperLengths(general);
  }
  // With 99 as the most, 150 becomes 99, and 0 changes nothing. Where mostCopies is 0, the old
  // number stays.
  if (fields & DM_COPIES && other.dmCopies > 0 && record.mostCopies > 0)
    general.dmCopies = static_cast<SHORT>(std::min<int>(other.dmCopies, record.mostCopies));
  if (fields & DM_DEFAULTSOURCE) general.dmDefaultSource = other.dmDefaultSource;
  if (fields & DM_PRINTQUALITY) general.dmPrintQuality = other.dmPrintQuality;
  if (fields & DM_COLLATE) general.dmCollate = other.dmCollate;
  if (fields & DM_COLOR && isBetween(other.dmColor, DMCOLOR_MONOCHROME, DMCOLOR_COLOR))
    general.dmColor = other.dmColor;
  if (fields & DM_DUPLEX) general.dmDuplex = record.hasDuplex ? other.dmDuplex : DMDUP_SIMPLEX;

  LCDEVMODE& preferences = record.preferences;
  if (own) {
    // Replaces the preferences whole, so it has to come before the changes to greys, custom size
    // and quality below, which it would undo.
    preferences = own->preferences;
    // How the document is printed is its own affair; what the printer is and where its files lie is not.
    constexpr size_t kBegin = offsetof(DriverDevMode, thirdMark),
                     kEnd = offsetof(DriverDevMode, pagesPerMinute);
    // The order of the fields in DriverDevMode decides what is taken: quality, geometry and
    // printPath lie within this span, mostCopies and the file names behind it. A new field that
    // describes the printer must stay outside.
    std::memcpy(reinterpret_cast<char*>(&record) + kBegin, reinterpret_cast<const char*>(own) + kBegin,
                kEnd - kBegin);
  }
  // Who asks for colour gets it, also where grey is what the user prints in otherwise.
  if (fields & DM_COLOR && other.dmColor == DMCOLOR_COLOR && preferences.dmColor == DMCOLOR_MONOCHROME)
    preferences.dmGrayscale = 0;
  if (general.dmPaperSize == DMPAPER_USER) {
    // Tenths of a millimetre are coarser than 300ths of an inch: 1177 and 1178 both give 997. So
    // the custom size changes only when the tenths differ, or else 1177 would become 1178 without
    // anybody's wish.
    auto agree = [](bool isGiven, SHORT& given, LONG& custom) {
      if (!isGiven)
        given = fromThirds(custom);
      else if (given != fromThirds(custom))
        custom = toThirds(given);
    };
    agree(hasWidth, general.dmPaperWidth, preferences.dmCustomPaperWidth);
    agree(hasLength, general.dmPaperLength, preferences.dmCustomPaperLength);
  }

  if (fields & DM_PRINTQUALITY) {
    const int wanted = other.dmPrintQuality;
    // Below 0 it names a quality, otherwise a resolution. This follows the copying above, which
    // brought the other record's quality along.
    setQuality(record, wanted < 0 ? record.qualities.find(wanted) : findResolution(record, wanted, own));
    preferences.dmPrintQuality = record.quality;
  }
  // Must precede the geometry, since an unknown paper is replaced here.
  ValidateDevMode(record);
  record.geometry =
      ComputePageGeometry(Paper::get(general.dmPaperSize), record, general.dmOrientation, record.quality);
}

// Reckons upright and in 1200ths of an inch, then turns the page, then scales it. The record must
// already have the number of the same paper, for the landscape case reads it there.
PageGeometry ComputePageGeometry(const Paper& paper, const DriverDevMode& record, int orientation,
                                 int resolution) {
  if (resolution <= 0) resolution = record.renderResolution;
  const bool isCustom = paper.categories & kCustomSize;
  const DWORD categories = isCustom ? record.customCategories : paper.categories;
  // From 300ths to 1200ths of an inch: 2550 gives 10200. The bounds keep the product at 131068 or
  // less, so it cannot overflow.
  auto fromCustom = [](int thirds) { return std::clamp(thirds, 0, 0x7FFF) * 4; };  // any program may set it
  int width = isCustom ? fromCustom(record.preferences.dmCustomPaperWidth) : paper.width;
  int length = isCustom ? fromCustom(record.preferences.dmCustomPaperLength) : paper.length;

  auto [top, bottom, left, right] = paper.margins;
  const bool isPlayed =
      record.printPath == DriverDevMode::kJournal || record.printPath == DriverDevMode::kRendering;
  if (record.turnsPages && paper.categories & kTurnable && isPlayed) {
    std::swap(top, bottom);
    std::swap(left, right);
  }
  constexpr int kWidest = 8 * 1200;
  // No more than 8 inches are printed across. With side margins of 300 each, a width of 12000
  // counts as 10200, also as the paper's width in the result.
  if (!(categories & kBorderless)) width = std::min(width, left + right + kWidest);

  PageGeometry page{};
  page.width = width - right - left;
  page.length = length - bottom - top;
  page.left = left;
  page.top = top;
  page.bottomMargin = bottom;
  if (orientation == DMORIENT_LANDSCAPE) {
    const int code = record.general.dmPaperSize & 0x7FFF;
    const bool isMirrored = record.preferences.dmMirror == 1 && code != kLetterBanner && code != kA4Banner;
    std::swap(width, length);
    std::swap(page.width, page.length);
    // The upright page's top becomes the left edge, or its bottom when mirrored. Letter at 600
    // dots has 40 above and 300 below, so the left margin is 40 or 300.
    page.left = page.bottomMargin = isMirrored ? bottom : top;
    page.top = isMirrored ? left : right;
  }
  page.paperWidth = width;
  page.paperLength = length;
  // Shifting drops fractions: at 300 dots 4950 gives 1237. Each measure is cut by itself, so
  // Letter's 150 + 4799 + 150 at 600 dots is one less than its 5100.
  const int shift = resolution == 600 ? 1 : resolution == 300 ? 2 : 0;
  for (LONG PageGeometry::*dots :
       {&PageGeometry::paperWidth, &PageGeometry::paperLength, &PageGeometry::width, &PageGeometry::length,
        &PageGeometry::left, &PageGeometry::top, &PageGeometry::bottomMargin})
    page.*dots >>= shift;
  page.isEnvelope = categories & kEnvelope ? 1 : 0;
  page.categories = categories;
  page.paperId = paper.engineNumber;
  return page;
}

}  // namespace kiv
