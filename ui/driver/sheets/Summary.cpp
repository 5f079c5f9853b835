#include "ui/driver/sheets/Summary.h"

#include <algorithm>
#include <utility>

#include "driver/settings/PaperTable.h"
#include "ui/driver/strings/resource.h"

namespace kiv {
namespace {

constexpr int kNothingSelected = 196;

template <size_t kCount>
int find(const std::pair<int, int> (&rows)[kCount], int value, int otherwise) {
  const auto* found = std::ranges::find(rows, value, &std::pair<int, int>::first);
  return found == std::end(rows) ? otherwise : found->second;
}

constexpr std::pair<int, int> kQualities[] = {{LCDEVMODE::kAutomatic, 504},
                                              {LCDEVMODE::kBest, 516},
                                              {LCDEVMODE::kBetter, 516},
                                              {LCDEVMODE::kNormalQuality, 320},
                                              {LCDEVMODE::kDraft, 33}};
constexpr std::pair<int, int> kCollations[] = {{0, 30}, {1, 29}};
constexpr std::pair<int, int> kMedia[] = {
    {LCDEVMODE::kPlainPaper, 108},    {LCDEVMODE::kTransparency, 311}, {LCDEVMODE::kGlossyPaper, 109},
    {LCDEVMODE::kDetectedPaper, 492}, {LCDEVMODE::kIronOnPaper, 312},  {LCDEVMODE::kEnvelopeMedia, 323},
    {LCDEVMODE::kBannerMedia, 322},   {LCDEVMODE::kCoatedPaper, 113},  {LCDEVMODE::kCardStock, 319},
    {LCDEVMODE::kPhotoCard, 424},     {LCDEVMODE::kPhotoPaper, 542},   {LCDEVMODE::kPhotoPaper + 1, 543}};
constexpr std::pair<int, int> kOrientations[] = {{DMORIENT_PORTRAIT, 21}, {DMORIENT_LANDSCAPE, 20}};
constexpr std::pair<int, int> kBindings[] = {
    {DMDUP_SIMPLEX, 30}, {DMDUP_VERTICAL, 327}, {DMDUP_HORIZONTAL, 328}};
constexpr std::pair<int, int> kLayouts[] = {{LCDEVMODE::kSeveralPages, 326}, {LCDEVMODE::kBooklet, 325},
                                            {LCDEVMODE::kBanner, 322},       {LCDEVMODE::kPoster, 321},
                                            {LCDEVMODE::kMirrored, 324},     {LCDEVMODE::kBorderless, 505}};

int getLayoutText(const DriverDevMode& settings) {
  const DWORD paper = Paper::get(settings.general.dmPaperSize).categories;
  const int plain = paper & kBorderless                  ? 505
                    : paper & kBanner                    ? 322
                    : settings.preferences.dmMirror == 1 ? 324
                                                         : 320;
  return find(kLayouts, settings.preferences.dmJFOption, plain);
}

int getQualityPicture(const DriverDevMode& settings) {
  constexpr struct {
    int quality, colour, monochrome;
  } kPictures[] = {{LCDEVMODE::kAutomatic, 5386, 5386},
                   {LCDEVMODE::kBest, 5321, 5322},
                   {LCDEVMODE::kBetter, 5074, 5078},
                   {LCDEVMODE::kNormalQuality, 5073, 5077},
                   {LCDEVMODE::kDraft, 5076, 5075}};
  for (const auto& [quality, colour, monochrome] : kPictures)
    if (quality == settings.quality)
      return settings.general.dmColor == DMCOLOR_MONOCHROME ? monochrome : colour;
  return 0;
}

int getLayoutPicture(const DriverDevMode& settings) {
  const LCDEVMODE& preferences = settings.preferences;
  const bool isPortrait = settings.general.dmOrientation != DMORIENT_LANDSCAPE;
  const int duplex = settings.general.dmDuplex;
  const DWORD paper = Paper::get(settings.general.dmPaperSize).categories;
  const int banner = isPortrait ? 5160 : 5159, borderless = isPortrait ? 5391 : 5390;
  const bool isTwoSided = duplex == DMDUP_VERTICAL || duplex == DMDUP_HORIZONTAL;
  // Where the pages hang together: at their side, or at their head.
  const bool isBoundAtSide = (duplex == DMDUP_VERTICAL) == isPortrait;

  int picture = preferences.dmMirror == 1 ? 5164 : 0;
  if (paper & kBanner) picture = banner;
  if (paper & kBorderless) picture = borderless;
  if (isTwoSided) picture = isBoundAtSide ? 5167 : 5166;
  switch (preferences.dmJFOption) {
    case LCDEVMODE::kSeveralPages: {
      constexpr struct {
        int pages, oneSided, boundAtSide, boundAtHead;
      } kPictures[] = {
          {2, 5155, 5163, 5151}, {3, 5156, 5148, 5152}, {4, 5157, 5149, 5153}, {8, 5158, 5150, 5154}};
      for (const auto& row : kPictures)
        if (row.pages == preferences.dmNupPages)
          return !isTwoSided ? row.oneSided : isBoundAtSide ? row.boundAtSide : row.boundAtHead;
      return picture;
    }
    case LCDEVMODE::kBooklet:
      return 5165;
    case LCDEVMODE::kBanner:
      return banner;
    case LCDEVMODE::kPoster: {
      constexpr std::pair<int, int> kRows[] = {{2, 5161}, {3, 5162}, {4, 5147}};
      return find(kRows, preferences.dmPosterRows, picture);
    }
    case LCDEVMODE::kMirrored:
      return 5164;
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
      return find(kQualities, settings.quality, kNothingSelected);
    case IDC_COLLATION:
      return find(kCollations, general.dmCollate, kNothingSelected);
    case IDC_MEDIA:
      return find(kMedia, static_cast<int>(general.dmMediaType), kNothingSelected);
    case IDC_PAPER:
      return Paper::get(general.dmPaperSize).name;
    case IDC_ORIENTATION:
      return find(kOrientations, general.dmOrientation, kNothingSelected);
    case IDC_LAYOUT:
      return getLayoutText(settings);
    case IDC_DUPLEX:
      return settings.hasDuplex ? find(kBindings, general.dmDuplex, kNothingSelected) : 0;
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
      return 5393;
    case IDC_PAPER_PICTURE:
      return settings.general.dmOrientation == DMORIENT_LANDSCAPE ? paper.landscapePicture
                                                                  : paper.portraitPicture;
    case IDC_LAYOUT_PICTURE:
      return getLayoutPicture(settings);
    default:
      return 0;
  }
}

}  // namespace kiv
