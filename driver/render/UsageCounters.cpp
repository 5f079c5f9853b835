/*
 * Gathers a document's counts in memory and adds them to the counter file only when the object
 * ends. beginPage() notes the page's paper, media and mode, on which endPage() relies, so each
 * page needs both in this order. endPage() sorts the engine's drops by ink into `drops_`, where
 * they add up over pages of one mode until countDrops() turns them into thousands.
 */
#include "driver/render/UsageCounters.h"

#include <numeric>

#include "driver/settings/CounterFile.h"
#include "driver/settings/MediaTable.h"
#include "framework/base/Exception.h"

namespace kiv {
namespace {

// The inks of all cartridges that there are, in the order of `drops_`; the colour cartridges come with three or six.
constexpr size_t kBlack = 0, kColour = 1, kPhoto = 7, kOtherColour = 10;
// Inks 8 and 10 share the total TPCD, and 9 and 11 share TPMD; only their keys with the mode
// differ.
constexpr struct {
  const char *all, *inMode;  // to the second, the letter of the print mode is added
} kInkKeys[] = {{"TBD", "TBD"},   {"TCD", "TCD"},     {"TMD", "TMD"},     {"TYD", "TYD"},
                {"TSCD", "TSCD"}, {"TSMD", "TSMD"},   {"TSYD", "TSYD"},   {"TPBD", "TBP"},
                {"TPCD", "TCP"},  {"TPMD", "TMP"},    {"TPCD", "TPCD"},   {"TPMD", "TPMD"},
                {"TPYD", "TPYD"}, {"TSPCD", "TSPCD"}, {"TSPMD", "TSPMD"}, {"TSPYD", "TSPYD"}};
constexpr bool isSecondSet(size_t ink) {
  return (ink >= 4 && ink < 7) || ink >= 13;
}

constexpr struct {
  const char* key;
  size_t first, end;
} kCartridgeKeys[] = {{"TBCP", kBlack, kColour},
                      {"TCCP", kColour, kPhoto},
                      {"TPCP", kPhoto, kOtherColour},
                      {"TPPC", kOtherColour, 16}};

/// Null for a mode that is not counted.
const char* getModeKey(int printMode) {
  // The third letter also ends the ink keys: mode 2 is TPN, so TBD becomes TBDN.
  constexpr const char* kKeys[] = {nullptr, "TPD", "TPN", nullptr, "TPH", "TPM"};
  return printMode < 0 || printMode >= static_cast<int>(std::size(kKeys)) ? nullptr : kKeys[printMode];
}

/// Where a cartridge's inks belong, by the way in which the engine tells them.
std::vector<size_t> getInks(const DropCounts::Cartridge& cartridge) {
  constexpr int kOtherKind = 5;
  const size_t colour = cartridge.kind == kOtherKind ? kOtherColour : kColour;
  switch (cartridge.layout) {
    case 1:
      return {colour, colour + 1, colour + 2};
    case 2:
      // Here the engine's numbers alternate between the two sets: kind 5 gives 10, 13, 11, 14, 12,
      // 15.
      return {colour, colour + 3, colour + 1, colour + 4, colour + 2, colour + 5};
    case 3:
      return {kPhoto, kPhoto + 1, kPhoto + 2};
    case 4:
      return {kBlack};
    default:
      return {};
  }
}

}  // namespace

UsageCounters::UsageCounters(const DriverDevMode& settings, const std::string& port)
    : file_(textOf(settings.usageFile)), section_(textOf(settings.modelName) + ", " + port) {}

UsageCounters::~UsageCounters() {
  // The last pages' drops are still uncounted, so they come first. A write that fails ends the
  // loop, and the keys behind it are lost.
  guard([this] {
    countDrops();
    const CounterFile file(file_);
    for (const auto& [key, count] : counts_)
      if (count) file.add(section_, key.c_str(), count);
  });
}

void UsageCounters::countDrops() {
  if (const char* mode = getModeKey(page_.printMode)) {
    uint64_t second = 0;
    for (size_t ink = 0; ink < kInks; ++ink) {
      counts_[kInkKeys[ink].all] += drops_[ink] / 1000;
      counts_[std::string(kInkKeys[ink].inMode) + mode[2]] += drops_[ink] / 1000;
      if (isSecondSet(ink)) second += drops_[ink];
    }
    // Taken from the undivided drops: two inks with 600 each add 0 to their own keys, but 1 here.
    counts_["TD"] += std::accumulate(drops_.begin(), drops_.end(), uint64_t{0}) / 1000;
    counts_["TSD"] += second / 1000;
  }
  drops_ = {};
}

void UsageCounters::beginPage(const PageSetup& setup) {
  // Before `page_` changes, because the drops gathered so far belong to the old mode.
  if (setup.printMode != page_.printMode) countDrops();
  page_ = {setup.paperSize, setup.mediaType, setup.printMode};
}

void UsageCounters::endPage(const DropCounts& drops) {
  // Kept apart from `drops_`, since a cartridge counts once for each page on which it has printed.
  std::array<uint64_t, kInks> page{};
  for (const DropCounts::Cartridge& cartridge : drops.cartridges) {
    const int* count = cartridge.inks;
    // By way of DWORD, so that a count that shows as negative is not widened to a huge 64-bit
    // number.
    for (size_t ink : getInks(cartridge)) page[ink] += static_cast<DWORD>(*count++);
  }
  for (size_t ink = 0; ink < kInks; ++ink) drops_[ink] += page[ink];
  for (const auto& [key, first, end] : kCartridgeKeys)
    if (std::any_of(&page[first], page.data() + end, [](uint64_t count) { return count != 0; }))
      ++counts_[key];

  ++counts_["TP"];
  ++counts_["PS " + std::to_string(page_.paperSize)];
  const MediaKind* media = MediaKind::find(page_.mediaType);
  if (media && media->counter) ++counts_[media->counter];
  if (const char* mode = getModeKey(page_.printMode)) ++counts_[mode];
}

}  // namespace kiv
