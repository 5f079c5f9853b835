#include "ui/prefs/quality/Media.h"

#include <algorithm>
#include <span>

#include "ui/prefs/Preferences.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;

constexpr Media kBeforePhotoPapers[] = {
    {kPlainPaper, TXT_PLAIN_PAPER}, {kCoatedPaper, TXT_COATED_PAPER}, {kGlossyPaper, TXT_GLOSSY_PAPER}};
constexpr Media kBehindPhotoPapers[] = {
    {kTransparency, TXT_TRANSPARENCY}, {kCardStock, TXT_CARD_STOCK}, {kIronOnPaper, TXT_IRON_ON_PAPER}};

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
  std::vector<Media> offered(std::begin(kBeforePhotoPapers), std::end(kBeforePhotoPapers));
  const bool isKnown = std::ranges::any_of(kRegions, [&](auto& row) { return row.region == region; });
  const int count = photoPapers.areRegional ? (isKnown ? 4 : 0) : photoPapers.areMakers ? 2 : 0;
  for (LONG type = kPhotoPaper; type < kPhotoPaper + count; ++type)
    offered.push_back({type, photoPapers.get(type, region)});
  offered.insert(offered.end(), std::begin(kBehindPhotoPapers), std::end(kBehindPhotoPapers));
  return offered;
}

UINT getMediaName(LONG type, const PhotoPaperNames& photoPapers, LONG region) {
  if (type >= kPhotoPaper && type <= kLastPhotoPaper) return photoPapers.get(type, region);
  if (type == kPhotoCard) return TXT_PHOTO_CARD;
  for (const auto& group : {std::span(kBeforePhotoPapers), std::span(kBehindPhotoPapers)})
    for (const Media& media : group)
      if (media.type == type) return media.name;
  return kBeforePhotoPapers[0].name;
}

}  // namespace kiv
