#include "driver/settings/MediaTable.h"

#include <algorithm>
#include <iterator>

namespace kiv {
namespace {

using enum LCDEVMODE::Media;

// The engine has no settings of their own for some kinds.
constexpr int kPlain = 1, kGlossy = 3;

constexpr MediaKind kKinds[] = {
    {kPlainPaper, kPlain, "PT1"},
    {kTransparency, 4, "PT2"},
    {kGlossyPaper, kGlossy, "PT3"},
    {kIronOnPaper, 5, "PT7"},
    {kEnvelopeMedia, kPlain, nullptr},
    {kBannerMedia, kPlain, nullptr},
    {kCoatedPaper, 2, "PT6"},
    {kCardStock, 6, "PT8"},
    {kPhotoPaper, 7, "PT4"},
    {kSecondPhotoPaper, 8, "PT5"},
    {kThirdPhotoPaper, kGlossy, "PT3"},
    {kLastPhotoPaper, kGlossy, "PT3"},
    {kProgramsPaper, 10, "PT9"},
};

}  // namespace

const MediaKind* MediaKind::find(LONG type) {
  const MediaKind* kind = std::ranges::find(kKinds, type, &MediaKind::type);
  return kind == std::end(kKinds) ? nullptr : kind;
}

const MediaKind& MediaKind::get(LONG type) {
  const MediaKind* kind = find(type);
  return kind ? *kind : kKinds[0];
}

}  // namespace kiv
