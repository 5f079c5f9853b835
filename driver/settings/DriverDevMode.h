#pragma once
#include <windows.h>
#include <wingdi.h>

#include <algorithm>
#include <cstddef>
#include <span>
#include <string>

#include "driver/settings/LCDEVMODE.h"

namespace kiv {

/// Values that a printer offers for one thing.
struct FeatureList {
  LONG isPresent;
  SHORT preset;
  SHORT count;
  SHORT values[10];

  std::span<const SHORT> all() const { return {values, static_cast<size_t>(std::clamp<int>(count, 0, 10))}; }
  /// The value's place in the list; -1 when it is not there.
  int find(int value) const {
    const auto found = std::ranges::find(all(), value);
    return found == all().end() ? -1 : static_cast<int>(found - all().begin());
  }
  bool contains(int value) const { return find(value) >= 0; }
  /// The preset for the place -1.
  SHORT at(int place) const { return place < 0 ? preset : values[place]; }
};
static_assert(sizeof(FeatureList) == 28);

/// A page in the printer's dots.
struct PageGeometry {
  LONG paperWidth, paperLength;
  LONG width, length;  // that can be printed on
  LONG left, top;      // and where they begin
  LONG bottomMargin;
  LONG reserved;
  LONG isEnvelope;
  DWORD categories;
  LONG paperId;  // the engine's number
};
static_assert(sizeof(PageGeometry) == 44);

/// The source of documents that bring the printer's commands themselves: nothing is drawn.
constexpr SHORT kProgramsOwnBin = 556;

/// How a document is printed, as all of this driver's parts know it: what every printer has, what the preferences keep,
/// and what the driver knows about the printer. Printers, documents and journals keep it whole, so its layout never
/// changes.
///
/// Where `general` and `preferences` both have a value, that of `general` counts, for programs know only that. But for
/// the quality: there `general` has a resolution, which several qualities share, and `quality` counts.
///
/// Whoever gets one from outside asks IsDriverDevMode before he looks behind the first part.
struct DriverDevMode {
  static constexpr WORD kSpecVersion = 0x401;
  static constexpr WORD kDriverVersion = 0xA4E7;
  static constexpr DWORD kMark = 0xBC97A4E7;
  static constexpr WORD kSecondMark = 312;

  // What prints it (printPath).
  static constexpr BYTE kRaw = 1, kMetafile = 2, kJournal = 4, kOtherPrintProcessor = 0x40, kRendering = 0x80;

  DEVMODEW general;
  LCDEVMODE preferences;
  DWORD firstMark;
  char modelName[32];
  WORD secondMark;
  WORD reserved1;
  DWORD thirdMark;
  SHORT quality;          // one of the qualities
  WORD renderResolution;  // 300, 600 or 1200
  PageGeometry geometry;
  DWORD availableMemory;
  DWORD customCategories;  // of the custom size
  BYTE isMetric;
  BYTE reserved2[2];
  BYTE printPath;
  DWORD jobFlags;
  DWORD scannerJob;
  WORD pagesPerMinute;
  WORD mostCopies;
  WORD turnsPages;
  WORD countsLifePages;
  WORD lifePageThreshold;
  WORD hasSuppliesMonitor;
  WORD detectsEdges;
  WORD hasDuplex;
  WORD firstResolution;  // that programs see, as an index
  WORD needsAlignmentFile;
  WORD helpTopic;
  WORD countsUsage;
  char usageFile[260];
  char registryBase[260];
  FeatureList bins;
  FeatureList traySelect;
  FeatureList sensingBins;  // they tell which paper lies in them
  // The same place in each of these is the same quality.
  FeatureList qualities;
  FeatureList renderResolutions;
  FeatureList reportedResolutions;
  FeatureList qualityDetails;
  FeatureList printModes;
  DWORD fourthMark;
};
static_assert(sizeof(DriverDevMode) == 1700);
static_assert(offsetof(DriverDevMode, firstMark) == 816 && offsetof(DriverDevMode, geometry) == 864 &&
              offsetof(DriverDevMode, printPath) == 919 && offsetof(DriverDevMode, usageFile) == 952 &&
              offsetof(DriverDevMode, bins) == 1472 && offsetof(DriverDevMode, fourthMark) == 1696);

/// A text of such a record. One that fills its field has no NUL.
template <size_t kSize>
std::string textOf(const char (&field)[kSize]) {
  return {field, std::find(field, field + kSize, '\0')};
}

/// Whether the record that begins so is one of this driver's. Reads no further than the record says that it goes.
bool IsDriverDevMode(const DEVMODEW& record);

}  // namespace kiv
