/*
 * Turns the printer settings into the texts and picture numbers of the main window's summary. Four
 * steps, for quality, media, paper and layout, fill their own fields and read none of the others',
 * so their order doesn't matter. What depends on the product comes in ready-made, and values
 * without an entry of their own fall back to a default such as draft.
 */
#include "ui/prefs/main/Summary.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/FormatCustomPaperSize.h"
#include "ui/prefs/resources/summary.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/PaperLook.h"

namespace kiv {
namespace {

/// Sizes that are not known yet look like Letter.
CString describeCustomSize(const PaperSettings& paper) {
  // In 1/300 inch: 2550 / 300 = 8.5 in and 3300 / 300 = 11 in.
  constexpr float kLetterWidth = 2550, kLetterLength = 3300;
  float width = paper.GetCustomPaperWidth(), length = paper.GetCustomPaperLength();
  // One missing side replaces both: 1200 by 0 is shown as 2550 by 3300, not as 1200 by 3300.
  if (width == 0 || length == 0) width = kLetterWidth, length = kLetterLength;
  return FormatCustomPaperSize(width, length, paper.GetCustomPaperUnits());
}

}  // namespace

Summary::Product::Product()
    : better(getBetterQualityText()),
      best(preferences().product.CompareSetting("IDO_SUPPORT_PHOTODPI", 1) ? TXT_PHOTO : TXT_HIGHEST),
      detectsMedia(preferences().product.getNumber("IDO_AUTOMEDIASENSE_AUTOQUALITY") != 0) {}

Summary::Summary(const PrinterSettings& settings, const Product& product) {
  describeQuality(settings, product);
  describeMedia(settings, product);
  describePaper(settings);
  describeLayout(settings);
}

void Summary::describeQuality(const PrinterSettings& settings, const Product& product) {
  const std::pair<LONG, UINT> kNames[] = {{LCDEVMODE::kAutomatic, TXT_IS_AUTOMATIC},
                                          {LCDEVMODE::kNormalQuality, TXT_IS_NORMAL},
                                          {LCDEVMODE::kBetter, product.better},
                                          {LCDEVMODE::kBest, product.best}};
  const LONG wanted = settings.job.GetPrintQuality(), colour = settings.layout.GetColor();
  const bool isColourKnown = colour == DMCOLOR_COLOR || colour == DMCOLOR_MONOCHROME;
  const auto* name = std::ranges::find(kNames, wanted, &std::pair<LONG, UINT>::first);
  // This search decides whether the quality is known at all; a miss in kNames alone only affects
  // the text.
  const auto* picture = std::ranges::find(kQualityPictures, wanted, &QualityPictures::quality);
  // Draft in black is the last resort.
  if (picture == std::end(kQualityPictures) || (!isColourKnown && wanted != LCDEVMODE::kAutomatic)) {
    quality = getPlainText(TXT_IS_DRAFT);
    qualityPicture = PIC_IS_DRAFT_IN_GRAY;
  } else {
    // Draft has no entry in kNames, so a quality that has pictures but no name there is called
    // draft.
    quality = getPlainText(name == std::end(kNames) ? TXT_IS_DRAFT : name->second);
    qualityPicture = colour == DMCOLOR_COLOR ? picture->inColour : picture->inGray;
  }
}

void Summary::describeMedia(const PrinterSettings& settings, const Product& product) {
  const PaperSettings& paper = settings.paper;
  // With the second tray as the source, detected paper isn't reported as such; it goes through
  // getMediaName like the other types.
  const bool isDetected =
      paper.GetMediaType() == LCDEVMODE::kDetectedPaper && paper.GetPaperSource() != LCDEVMODE::kSecondTray;
  media = getPlainText(isDetected && product.detectsMedia
                           ? TXT_IS_DETECTED
                           : getMediaName(paper.GetMediaType(), product.photoPapers, paper.getRegion()));
}

void Summary::describePaper(const PrinterSettings& settings) {
  const LONG code = settings.paper.GetPaperSize();
  const bool isPortrait = settings.job.GetOrientation() == DMORIENT_PORTRAIT;
  const PaperLook look = PaperLook::get(code);
  size = code == DMPAPER_USER ? describeCustomSize(settings.paper) : getPlainText(look.name);
  paperPicture = isPortrait ? look.portrait : look.landscape;
  // Cards have a picture for Letter and A4 only, the same for portrait and landscape; with other
  // sizes the picture of the size stays.
  if (settings.paper.GetMediaType() == LCDEVMODE::kPhotoCard) {
    if (code == DMPAPER_LETTER) paperPicture = PIC_LETTER_CARDS;
    if (code == DMPAPER_A4) paperPicture = PIC_A4_CARDS;
  }
  orientation = getPlainText(isPortrait ? TXT_IS_PORTRAIT : TXT_IS_LANDSCAPE);
}

void Summary::describeLayout(const PrinterSettings& settings) {
  const LayoutSettings& now = settings.layout;
  const bool isPortrait = settings.job.GetOrientation() == DMORIENT_PORTRAIT;
  const LONG sides = now.GetDuplex();
  auto set = [this](UINT name, UINT picture) {
    layout = getPlainText(name);
    layoutPicture = picture;
  };
  duplex = getPlainText(sides == DMDUP_HORIZONTAL ? TXT_IS_BOUND_AT_HEAD
                        : sides == DMDUP_VERTICAL ? TXT_IS_BOUND_AT_SIDE
                                                  : TXT_IS_OFF);

  // The first match wins, so the order is a ranking: borderless paper with several pages on a
  // sheet is summed up as borderless, not as several pages.
  if (now.GetLayout() == LCDEVMODE::kPoster) {
    // Only square grids count: 3 by 3 gives 3, but 2 by 3 gives 0, which ends at the 4 by 4
    // picture.
    const LONG rows = now.GetPosterRows() == now.GetPosterColumns() ? now.GetPosterRows() : 0;
    set(TXT_IS_POSTER, rows == 2 ? PIC_IS_2_BY_2 : rows == 3 ? PIC_IS_3_BY_3 : PIC_IS_4_BY_4);
    if (const CString pages = now.describePosterPages(); !pages.IsEmpty()) layout += ": " + pages;
  } else if (settings.paper.isBanner()) {
    set(TXT_IS_BANNER, isPortrait ? PIC_IS_BANNER : PIC_IS_BANNER_LANDSCAPE);
  } else if (settings.paper.isBorderless()) {
    set(TXT_IS_BORDERLESS, isPortrait ? PIC_IS_BORDERLESS : PIC_IS_BORDERLESS_LANDSCAPE);
  } else if (now.GetMirror() == 1) {
    set(TXT_IS_MIRRORED, PIC_IS_MIRRORED);
  } else if (now.GetLayout() == LCDEVMODE::kBooklet) {
    set(TXT_IS_BOOKLET, PIC_IS_BOOKLET);
  } else if (now.GetLayout() == LCDEVMODE::kSeveralPages) {
    // 0 means there is no picture for that number of pages; the one for 8 pages is shown then.
    const UINT picture = getPagesSummary(now.GetNupPages(), isPortrait, sides);
    set(TXT_IS_SEVERAL_PAGES, picture ? picture : getPagesSummary(8, isPortrait, sides));
  } else {
    set(TXT_IS_NORMAL, sides == DMDUP_HORIZONTAL ? PIC_IS_BOUND_AT_HEAD
                       : sides == DMDUP_VERTICAL ? PIC_IS_BOUND_AT_SIDE
                                                 : 0);
  }
}

}  // namespace kiv
