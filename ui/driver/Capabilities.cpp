#include "ui/driver/Capabilities.h"

#include <windows.h>
#include <winspool.h>

#include <algorithm>
#include <vector>

#include "driver/settings/DevModeOperations.h"
#include "driver/settings/rescale.h"
#include "framework/base/StringBuilder.h"
#include "ui/driver/PreferencesLibrary.h"
#include "ui/prefs/resources/texts.h"

namespace kiv {
namespace {

using Settings = const DriverDevMode&;

/// A list that a program may only count.
template <class Value, class Range, class Make>
DWORD give(void* output, const Range& all, Make make) {
  if (output) std::ranges::transform(all, static_cast<Value*>(output), make);
  return static_cast<DWORD>(std::size(all));
}

POINT sizeOf(Settings settings, const Paper& paper) {
  if (paper.categories & kCustomSize)
    return {rescale(settings.preferences.dmCustomPaperWidth, 254, 300),
            rescale(settings.preferences.dmCustomPaperLength, 254, 300)};
  const PageGeometry page = ComputePageGeometry(paper, settings, DMORIENT_PORTRAIT, 1200);
  return {rescale(page.paperWidth, 254, 1200), rescale(page.paperLength, 254, 1200)};
}

/// Texts of the preferences, each in a place of that many characters. One that is missing is empty.
template <size_t kPlace>
DWORD giveNames(void* output, size_t count, const std::vector<int>& ids) {
  if (!output) return static_cast<DWORD>(count);
  constexpr size_t kLongest = std::min<size_t>(kPlace - 1, 32);
  auto* place = static_cast<WCHAR*>(output);
  std::fill_n(place, count * kPlace, u'\0');
  const PreferencesLibrary preferences;
  for (size_t i = 0; i < std::min(count, ids.size()); ++i, place += kPlace)
    toWideString(preferences.LoadPrpString(ids[i])).copy(place, kLongest);
  return static_cast<DWORD>(count);
}

DWORD givePaperNames(Settings, void* output) {
  std::vector<int> ids;
  for (const Paper& paper : Paper::all()) ids.push_back(paper.name);
  return giveNames<64>(output, ids.size(), ids);
}

DWORD giveBinNames(Settings settings, void* output) {
  const size_t count = settings.bins.all().size();
  return giveNames<24>(output, count,
                       count == 3 ? std::vector{TXT_TRAY_1_OF_2, TXT_TRAY_2_OF_2, TXT_BOTH_TRAYS}
                                  : std::vector{TXT_TRAY_1, TXT_TRAY_2});
}

DWORD giveResolutions(Settings settings, void* output) {
  const auto all = settings.reportedResolutions.all();
  const auto seen = all.subspan(std::min<size_t>(settings.firstResolution, all.size()));
  return give<POINT>(output, seen, [](SHORT dots) { return POINT{dots, dots}; });
}

constexpr DWORD extent(WORD width, WORD length) {
  return width | DWORD{length} << 16;
}

constexpr struct {
  WORD question;
  DWORD (*answer)(Settings settings, void* output);
} kAnswers[] = {
    {DC_FIELDS, [](Settings s, void*) { return s.general.dmFields | DM_PAPERLENGTH | DM_PAPERWIDTH; }},
    {DC_PAPERS,
     [](Settings, void* output) {
       return give<WORD>(output, Paper::all(), [](auto& paper) { return static_cast<WORD>(paper.code); });
     }},
    {DC_PAPERSIZE,
     [](Settings s, void* output) {
       return give<POINT>(output, Paper::all(), [&](auto& paper) { return sizeOf(s, paper); });
     }},
    {DC_MINEXTENT, [](Settings, void*) { return extent(760, 1270); }},
    {DC_MAXEXTENT, [](Settings, void*) { return extent(2160, 4320); }},
    {DC_BINS,
     [](Settings s, void* output) {
       return give<WORD>(output, s.bins.all(), [](SHORT bin) { return static_cast<WORD>(bin); });
     }},
    {DC_DUPLEX, [](Settings s, void*) { return DWORD{s.hasDuplex != 0}; }},
    {DC_SIZE, [](Settings s, void*) { return DWORD{s.general.dmSize}; }},
    {DC_EXTRA, [](Settings s, void*) { return DWORD{s.general.dmDriverExtra}; }},
    {DC_DRIVER, [](Settings s, void*) { return DWORD{s.general.dmDriverVersion}; }},
    {DC_BINNAMES, giveBinNames},
    {DC_ENUMRESOLUTIONS, giveResolutions},
    {DC_FILEDEPENDENCIES,
     [](Settings, void* output) {
       if (output) *static_cast<WCHAR*>(output) = 0;
       return DWORD{0};
     }},
    {DC_PAPERNAMES, givePaperNames},
    {DC_ORIENTATION, [](Settings, void*) { return DWORD{270}; }},
    {DC_COPIES, [](Settings s, void*) { return DWORD{s.mostCopies}; }},
    {DC_COLLATE, [](Settings, void*) { return DWORD{1}; }},
    {DC_MEDIAREADY, givePaperNames},
    {DC_PRINTRATEPPM, [](Settings s, void*) { return DWORD{s.pagesPerMinute}; }},
    {DC_COLORDEVICE, [](Settings, void*) { return DWORD{1}; }},
};

}  // namespace

DWORD getCapability(Settings settings, WORD question, void* output) {
  for (const auto& known : kAnswers)
    if (known.question == question) return known.answer(settings, output);
  return 0;
}

}  // namespace kiv
