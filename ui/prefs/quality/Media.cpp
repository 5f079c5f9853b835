/*
 * Builds the list of papers a person can choose and finds the text for a given paper type. Both
 * ask PhotoPaperNames, which reads two product settings when it is made and turns a photo paper
 * into a text by its distance from kPhotoPaper. The texts of a region must therefore be numbered
 * in the order of the types.
 */
#include "ui/prefs/quality/Media.h"

#include <algorithm>

#include "ui/prefs/Preferences.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;

/// The first of four texts.
constexpr struct {
  LONG region;
  UINT first;
} kRegions[] = {{1, TXT_PHOTO_PAPERS_1}, {2, TXT_PHOTO_PAPERS_2}, {3, TXT_PHOTO_PAPERS_3}};

}  // namespace

PhotoPaperNames::PhotoPaperNames()
    : areRegional(preferences().product.CompareSetting("IDO_REGION_PHOTO_MEDIA", 1)),
      areMakers(preferences().product.CompareSetting("IDO_QUENLOR_PHOTO_MEDIA", 1)) {}

UINT PhotoPaperNames::get(LONG type, LONG region) const {
  const auto which = static_cast<UINT>(type - kPhotoPaper);
  if (!areRegional && which < 2) return TXT_MAKERS_PHOTO_PAPERS + which;
  for (const auto& row : kRegions)
    if (row.region == region) return row.first + which;
  return kRegions[0].first + which;
}

std::vector<Media> getOfferedMedia(const PhotoPaperNames& photoPapers, LONG region) {
  const bool isKnown = std::ranges::any_of(kRegions, [&](auto& row) { return row.region == region; });
  // Regional names with region 2 give four photo papers, but a region outside kRegions gives none,
  // although get would still name them from the first row.
  const int count = photoPapers.areRegional ? (isKnown ? 4 : 0) : photoPapers.areMakers ? 2 : 0;
  std::vector<Media> offered;
  for (const Media& media : kNamedMedia) {
    offered.push_back(media);
    if (media.type != kGlossyPaper) continue;
    for (LONG type = kPhotoPaper; type < kPhotoPaper + count; ++type)
      offered.push_back({type, photoPapers.get(type, region)});
  }
  return offered;
}

UINT getMediaName(LONG type, const PhotoPaperNames& photoPapers, LONG region) {
  if (type >= kPhotoPaper && type <= kLastPhotoPaper) return photoPapers.get(type, region);
  if (type == kPhotoCard) return TXT_PHOTO_CARD;
  const Media* media = findNamedMedia(type);
  return media ? media->name : TXT_PLAIN_PAPER;
}

}  // namespace kiv
