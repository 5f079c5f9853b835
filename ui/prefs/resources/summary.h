#pragma once
#include "driver/settings/LCDEVMODE.h"
#include "ui/prefs/resources/pictures.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {

// Two windows sum up the settings with these names and pictures: the preferences, and the driver's own. How they choose
// is their own business.

struct Media {
  LONG type;
  UINT name;
};
/// The kinds of paper that people can choose, in this order. Photo papers come behind glossy paper, under their
/// region's names.
constexpr Media kNamedMedia[] = {
    {LCDEVMODE::kPlainPaper, TXT_PLAIN_PAPER},   {LCDEVMODE::kCoatedPaper, TXT_COATED_PAPER},
    {LCDEVMODE::kGlossyPaper, TXT_GLOSSY_PAPER}, {LCDEVMODE::kTransparency, TXT_TRANSPARENCY},
    {LCDEVMODE::kCardStock, TXT_CARD_STOCK},     {LCDEVMODE::kIronOnPaper, TXT_IRON_ON_PAPER},
};
/// Null for all others.
constexpr const Media* findNamedMedia(LONG type) {
  for (const Media& media : kNamedMedia)
    if (media.type == type) return &media;
  return nullptr;
}

constexpr struct QualityPictures {
  LONG quality;
  UINT inColour, inGray;
} kQualityPictures[] = {{LCDEVMODE::kAutomatic, PIC_IS_AUTOMATIC, PIC_IS_AUTOMATIC},
                        {LCDEVMODE::kDraft, PIC_IS_DRAFT, PIC_IS_DRAFT_IN_GRAY},
                        {LCDEVMODE::kNormalQuality, PIC_IS_NORMAL, PIC_IS_NORMAL_IN_GRAY},
                        {LCDEVMODE::kBetter, PIC_IS_BETTER, PIC_IS_BETTER_IN_GRAY},
                        {LCDEVMODE::kBest, PIC_IS_BEST, PIC_IS_BEST_IN_GRAY}};

/// Of several pages on a sheet, by how they lie and by what it is printed on. 0 for a number that nobody offers.
inline UINT getPagesSummary(LONG pages, bool isPortrait, LONG duplex) {
  constexpr struct {
    LONG pages;
    bool isPortrait;
    UINT oneSided, boundAtSide, boundAtHead;
  } kPictures[] = {{2, true, PIC_IS_2_PAGES, PIC_IS_2_PAGES_BOUND_AT_SIDE, PIC_IS_2_PAGES_BOUND_AT_HEAD},
                   {2, false, PIC_IS_2_PAGES_LANDSCAPE, PIC_IS_2_PAGES_LANDSCAPE_BOUND_AT_SIDE,
                    PIC_IS_2_PAGES_LANDSCAPE_BOUND_AT_HEAD},
                   {3, true, PIC_IS_3_PAGES, PIC_IS_3_PAGES_BOUND_AT_SIDE, PIC_IS_3_PAGES_BOUND_AT_HEAD},
                   {3, false, PIC_IS_3_PAGES_LANDSCAPE, PIC_IS_3_PAGES_LANDSCAPE_BOUND_AT_SIDE,
                    PIC_IS_3_PAGES_LANDSCAPE_BOUND_AT_HEAD},
                   {4, true, PIC_IS_4_PAGES, PIC_IS_4_PAGES_BOUND_AT_SIDE, PIC_IS_4_PAGES_BOUND_AT_HEAD},
                   {4, false, PIC_IS_4_PAGES_LANDSCAPE, PIC_IS_4_PAGES_LANDSCAPE_BOUND_AT_SIDE,
                    PIC_IS_4_PAGES_LANDSCAPE_BOUND_AT_HEAD},
                   {8, true, PIC_IS_8_PAGES, PIC_IS_8_PAGES_BOUND_AT_SIDE, PIC_IS_8_PAGES_BOUND_AT_HEAD},
                   {8, false, PIC_IS_8_PAGES_LANDSCAPE, PIC_IS_8_PAGES_LANDSCAPE_BOUND_AT_SIDE,
                    PIC_IS_8_PAGES_LANDSCAPE_BOUND_AT_HEAD}};
  for (const auto& row : kPictures)
    if (row.pages == pages && row.isPortrait == isPortrait)
      return duplex == DMDUP_VERTICAL     ? row.boundAtSide
             : duplex == DMDUP_HORIZONTAL ? row.boundAtHead
                                          : row.oneSided;
  return 0;
}

}  // namespace kiv
