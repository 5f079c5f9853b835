#include "ui/prefs/window/Summary.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/FormatCustomPaperSize.h"
#include "ui/prefs/window/PaperLook.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Quality;

constexpr LONG kAnyColour = 0;
constexpr UINT kBetterName = 1, kBestName = 2;  // in place of a text: what the product calls them

/// The first row that fits. Draft in black is the last resort.
constexpr struct {
  LONG quality, colour;
  UINT name, picture;
} kQualities[] = {{kAutomatic, kAnyColour, 504, 5386},
                  {kDraft, DMCOLOR_COLOR, 33, 5076},
                  {kNormalQuality, DMCOLOR_COLOR, 320, 5073},
                  {kBetter, DMCOLOR_COLOR, kBetterName, 5074},
                  {kBest, DMCOLOR_COLOR, kBestName, 5321},
                  {kNormalQuality, DMCOLOR_MONOCHROME, 320, 5077},
                  {kBetter, DMCOLOR_MONOCHROME, kBetterName, 5078},
                  {kBest, DMCOLOR_MONOCHROME, kBestName, 5322},
                  {0, kAnyColour, 33, 5075}};

/// Of several pages on a sheet, by what it is printed on.
constexpr struct {
  LONG pages;
  UINT oneSided, longEdge, shortEdge;
} kPagesPerSheet[] = {
    {2, 5155, 5163, 5151}, {3, 5156, 5148, 5152}, {4, 5157, 5149, 5153}, {0, 5158, 5150, 5154}};

/// Sizes that are not known yet look like Letter.
CString describeCustomSize(const PaperSettings& paper) {
  constexpr float kLetterWidth = 2550, kLetterLength = 3300;
  float width = paper.GetCustomPaperWidth(), length = paper.GetCustomPaperLength();
  if (width == 0 || length == 0) width = kLetterWidth, length = kLetterLength;
  return FormatCustomPaperSize(width, length, paper.GetCustomPaperUnits());
}

}  // namespace

Summary::Product::Product()
    : better(getBetterQualityText()),
      best(preferences().product.CompareSetting("IDO_SUPPORT_PHOTODPI", 1) ? 516 : 338),
      detectsMedia(preferences().product.getNumber("IDO_AUTOMEDIASENSE_AUTOQUALITY") != 0) {}

Summary::Summary(const PrinterSettings& settings, const Product& product) {
  describeQuality(settings, product);
  describeMedia(settings, product);
  describePaper(settings);
  describeLayout(settings);
}

void Summary::describeQuality(const PrinterSettings& settings, const Product& product) {
  const LONG wanted = settings.job.GetPrintQuality(), colour = settings.layout.GetColor();
  const auto& row = *std::ranges::find_if(kQualities, [&](auto& row) {
    return (row.quality == wanted || !row.quality) && (row.colour == colour || row.colour == kAnyColour);
  });
  quality = getPlainText(row.name == kBetterName ? product.better
                         : row.name == kBestName ? product.best
                                                 : row.name);
  qualityPicture = row.picture;
}

void Summary::describeMedia(const PrinterSettings& settings, const Product& product) {
  const PaperSettings& paper = settings.paper;
  const bool isDetected =
      paper.GetMediaType() == LCDEVMODE::kDetectedPaper && paper.GetPaperSource() != LCDEVMODE::kSecondTray;
  media = getPlainText(isDetected && product.detectsMedia
                           ? 492
                           : getMediaName(paper.GetMediaType(), product.photoPapers, paper.getRegion()));
}

void Summary::describePaper(const PrinterSettings& settings) {
  const LONG code = settings.paper.GetPaperSize();
  const bool isPortrait = settings.job.GetOrientation() == DMORIENT_PORTRAIT;
  const PaperLook look = PaperLook::get(code);
  size = code == DMPAPER_USER ? describeCustomSize(settings.paper) : getPlainText(look.name);
  paperPicture = isPortrait ? look.portrait : look.landscape;
  if (settings.paper.GetMediaType() == LCDEVMODE::kPhotoCard) {
    if (code == DMPAPER_LETTER) paperPicture = 5361;
    if (code == DMPAPER_A4) paperPicture = 5358;
  }
  orientation = getPlainText(isPortrait ? 493 : 494);
}

void Summary::describeLayout(const PrinterSettings& settings) {
  const LayoutSettings& now = settings.layout;
  const bool isPortrait = settings.job.GetOrientation() == DMORIENT_PORTRAIT;
  const LONG sides = now.GetDuplex();
  auto set = [this](UINT name, UINT picture) {
    layout = getPlainText(name);
    layoutPicture = picture;
  };
  duplex = getPlainText(sides == DMDUP_HORIZONTAL ? 328 : sides == DMDUP_VERTICAL ? 327 : 30);

  if (now.GetLayout() == LCDEVMODE::kPoster) {
    const LONG rows = now.GetPosterRows() == now.GetPosterColumns() ? now.GetPosterRows() : 0;
    set(321, rows == 2 ? 5161 : rows == 3 ? 5162 : 5147);
  } else if (settings.paper.isBanner()) {
    set(322, isPortrait ? 5160 : 5159);
  } else if (settings.paper.isBorderless()) {
    set(505, isPortrait ? 5391 : 5390);
  } else if (now.GetMirror() == 1) {
    set(324, 5164);
  } else if (now.GetLayout() == LCDEVMODE::kBooklet) {
    set(325, 5165);
  } else if (now.GetLayout() == LCDEVMODE::kSeveralPages) {
    const auto& row = *std::ranges::find_if(
        kPagesPerSheet, [&](auto& row) { return row.pages == now.GetNupPages() || !row.pages; });
    set(326, sides == DMDUP_HORIZONTAL ? row.shortEdge
             : sides == DMDUP_VERTICAL ? row.longEdge
                                       : row.oneSided);
  } else {
    set(320, sides == DMDUP_HORIZONTAL ? 5072 : sides == DMDUP_VERTICAL ? 5071 : 0);
  }
}

}  // namespace kiv
