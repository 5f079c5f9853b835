/*
 * Chooses the text and the picture that each control of the summary shows for given settings.
 * getSummaryText() and getSummaryPicture() go by the control, and look the value up in small
 * tables or leave it to a helper where several settings play together. Both give resource numbers,
 * with 0 for a control they do not know. Nothing is kept between calls, so they must be asked
 * again after each change of the settings.
 */
#include "ui/driver/sheets/Summary.h"

#include <algorithm>
#include <utility>

#include "driver/settings/PaperTable.h"
#include "ui/driver/strings/resource.h"
#include "ui/prefs/resources/summary.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

// The first row with the value wins. Taking the array by reference keeps its length, so a row can
// be added to a table without any other change.
template <size_t kCount>
int find(const std::pair<int, int> (&rows)[kCount], int value, int otherwise) {
  const auto* found = std::ranges::find(rows, value, &std::pair<int, int>::first);
  return found == std::end(rows) ? otherwise : found->second;
}

// Best and better share one text, so the summary does not tell them apart.
constexpr std::pair<int, int> kQualities[] = {{LCDEVMODE::kAutomatic, TXT_IS_AUTOMATIC},
                                              {LCDEVMODE::kBest, TXT_PHOTO},
                                              {LCDEVMODE::kBetter, TXT_PHOTO},
                                              {LCDEVMODE::kNormalQuality, TXT_IS_NORMAL},
                                              {LCDEVMODE::kDraft, TXT_IS_DRAFT}};
constexpr std::pair<int, int> kCollations[] = {{0, TXT_IS_OFF}, {1, TXT_IS_ON}};
constexpr std::pair<int, int> kOtherMedia[] = {{LCDEVMODE::kDetectedPaper, TXT_IS_DETECTED},
                                               {LCDEVMODE::kEnvelopeMedia, TXT_ENVELOPE_MEDIA},
                                               {LCDEVMODE::kBannerMedia, TXT_IS_BANNER},
                                               {LCDEVMODE::kPhotoCard, TXT_PHOTO_CARD},
                                               {LCDEVMODE::kPhotoPaper, TXT_MAKERS_PHOTO_PAPERS},
                                               {LCDEVMODE::kSecondPhotoPaper, TXT_MAKERS_PHOTO_PAPERS + 1}};
constexpr std::pair<int, int> kOrientations[] = {{DMORIENT_PORTRAIT, TXT_PORTRAIT},
                                                 {DMORIENT_LANDSCAPE, TXT_LANDSCAPE}};
constexpr std::pair<int, int> kBindings[] = {{DMDUP_SIMPLEX, TXT_IS_OFF},
                                             {DMDUP_VERTICAL, TXT_IS_BOUND_AT_SIDE},
                                             {DMDUP_HORIZONTAL, TXT_IS_BOUND_AT_HEAD}};
// A layout without a row here is no mistake: getLayoutText() then goes by paper and mirroring.
constexpr std::pair<int, int> kLayouts[] = {{LCDEVMODE::kSeveralPages, TXT_IS_SEVERAL_PAGES},
                                            {LCDEVMODE::kBooklet, TXT_IS_BOOKLET},
                                            {LCDEVMODE::kBanner, TXT_IS_BANNER},
                                            {LCDEVMODE::kPoster, TXT_IS_POSTER},
                                            {LCDEVMODE::kMirrored, TXT_IS_MIRRORED},
                                            {LCDEVMODE::kBorderless, TXT_IS_BORDERLESS}};

/// Each region has its own names for the last two photo papers.
int getMediaText(const DriverDevMode& settings) {
  // `which` counts from kPhotoPaper; 2 and 3 are the papers whose names depend on the region.
  const int media = static_cast<int>(settings.general.dmMediaType), which = media - LCDEVMODE::kPhotoPaper;
  // Media with a name of their own come first, so the tables below only see the others.
  if (const Media* named = findNamedMedia(media)) return static_cast<int>(named->name);
  if (which != 2 && which != 3) return find(kOtherMedia, media, TXT_IS_NOTHING);
  constexpr std::pair<int, int> kRegions[] = {{2, TXT_PHOTO_PAPERS_2}, {3, TXT_PHOTO_PAPERS_3}};
  // The text numbers must follow this count. For kPhotoPaper + 3 in region 2 the result is
  // TXT_PHOTO_PAPERS_2 + 3; a region other than 2 and 3 gets TXT_PHOTO_PAPERS_1 + 3.
  return find(kRegions, settings.preferences.dmRegion, TXT_PHOTO_PAPERS_1) + which;
}

int getLayoutText(const DriverDevMode& settings) {
  // kBorderless and kBanner without LCDEVMODE are bits of the paper's categories, not the layouts
  // of the same names. A paper can have several of them.
  const DWORD paper = Paper::get(settings.general.dmPaperSize).categories;
  // The order decides when more than one holds: borderless goes before banner, and banner before
  // mirrored.
  const int plain = paper & kBorderless                  ? TXT_IS_BORDERLESS
                    : paper & kBanner                    ? TXT_IS_BANNER
                    : settings.preferences.dmMirror == 1 ? TXT_IS_MIRRORED
                                                         : TXT_IS_NORMAL;
  // A layout that was chosen outright goes before all that the paper suggests.
  return find(kLayouts, settings.preferences.dmJFOption, plain);
}

UINT getQualityPicture(const DriverDevMode& settings) {
  const auto* row = std::ranges::find(kQualityPictures, settings.quality, &QualityPictures::quality);
  // A quality without a row has no picture.
  if (row == std::end(kQualityPictures)) return 0;
  return settings.general.dmColor == DMCOLOR_MONOCHROME ? row->inGray : row->inColour;
}

int getLayoutPicture(const DriverDevMode& settings) {
  const LCDEVMODE& preferences = settings.preferences;
  // Whatever is not landscape counts as portrait, even a value that was never set.
  const bool isPortrait = settings.general.dmOrientation != DMORIENT_LANDSCAPE;
  const int duplex = settings.general.dmDuplex;
  const DWORD paper = Paper::get(settings.general.dmPaperSize).categories;
  const int banner = isPortrait ? PIC_IS_BANNER : PIC_IS_BANNER_LANDSCAPE,
            borderless = isPortrait ? PIC_IS_BORDERLESS : PIC_IS_BORDERLESS_LANDSCAPE;
  const bool isTwoSided = duplex == DMDUP_VERTICAL || duplex == DMDUP_HORIZONTAL;
  // Where the pages hang together: at their side, or at their head.
  const bool isBoundAtSide = (duplex == DMDUP_VERTICAL) == isPortrait;

  // Each of the next lines overrides the one before. A mirrored document on borderless paper shows
  // the borderless picture, and printed on two sides it shows its binding.
  int picture = preferences.dmMirror == 1 ? PIC_IS_MIRRORED : 0;
  if (paper & kBanner) picture = banner;
  if (paper & kBorderless) picture = borderless;
  // Vertical in portrait compares true with true: bound at the side. Vertical in landscape gives
  // true and false: at the head. Horizontal in landscape gives false and false: at the side again.
  // One-sided pages in landscape would also come out as bound at the side, so isTwoSided has to be
  // asked first.
  if (isTwoSided) picture = isBoundAtSide ? PIC_BIND_AT_SIDE : PIC_BIND_AT_HEAD;
  // A chosen layout replaces the picture found so far, which remains as the way out for values
  // without one of their own.
  switch (preferences.dmJFOption) {
    case LCDEVMODE::kSeveralPages:
      // 0 means that there is no picture for this number of pages.
      if (const UINT pages = getPagesSummary(preferences.dmNupPages, isPortrait, duplex))
        return static_cast<int>(pages);
      return picture;
    case LCDEVMODE::kBooklet:
      return PIC_IS_BOOKLET;
    case LCDEVMODE::kBanner:
      return banner;
    case LCDEVMODE::kPoster: {
      constexpr std::pair<int, int> kRows[] = {{2, PIC_IS_2_BY_2}, {3, PIC_IS_3_BY_3}, {4, PIC_IS_4_BY_4}};
      // Three rows give PIC_IS_3_BY_3; a number outside 2 to 4 keeps the picture from above.
      return find(kRows, preferences.dmPosterRows, picture);
    }
    case LCDEVMODE::kMirrored:
      return PIC_IS_MIRRORED;
    case LCDEVMODE::kBorderless:
      return borderless;
    default:
      return picture;
  }
}

}  // namespace

int getSummaryText(int control, const DriverDevMode& settings) {
  const DEVMODEW& general = settings.general;
  switch (control) {
    case IDC_QUALITY:
      return find(kQualities, settings.quality, TXT_IS_NOTHING);
    case IDC_COLLATION:
      return find(kCollations, general.dmCollate, TXT_IS_NOTHING);
    case IDC_MEDIA:
      return getMediaText(settings);
    case IDC_PAPER:
      return Paper::get(general.dmPaperSize).name;
    case IDC_ORIENTATION:
      return find(kOrientations, general.dmOrientation, TXT_IS_NOTHING);
    case IDC_LAYOUT:
      return getLayoutText(settings);
    case IDC_DUPLEX:
      // Without a duplex unit there is no text at all, whereas an unknown binding gets
      // TXT_IS_NOTHING.
      return settings.hasDuplex ? find(kBindings, general.dmDuplex, TXT_IS_NOTHING) : 0;
    default:
      return 0;
  }
}

int getSummaryPicture(int control, const DriverDevMode& settings) {
  const Paper& paper = Paper::get(settings.general.dmPaperSize);
  switch (control) {
    case IDC_QUALITY_PICTURE:
      return getQualityPicture(settings);
    case IDC_PRINTER_PICTURE:
      return PIC_PRINTER;
    case IDC_PAPER_PICTURE:
      // Each paper brings both of its pictures, so only the orientation is left to decide.
      return settings.general.dmOrientation == DMORIENT_LANDSCAPE ? paper.landscapePicture
                                                                  : paper.portraitPicture;
    case IDC_LAYOUT_PICTURE:
      return getLayoutPicture(settings);
    default:
      return 0;
  }
}

}  // namespace kiv
