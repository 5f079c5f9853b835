/*
 * Carries the settings between an LCDEVMODE record and the values that the pages edit. Load copies
 * the record, fills in what is to come back later and derives the values kept outside it. Save
 * works on a copy, takes the bytes that are not ours from the target, and only then overwrites it.
 * In between, the conflict rules run inside a SettingsChange, whose end settles what depends on
 * layout and paper.
 */
#include "ui/prefs/model/PrinterSettings.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>

#include "driver/settings/FillDefaultDevMode.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/quality/Media.h"
#include "ui/util/services/CDwerDataRetriever.h"

namespace kiv {
namespace {

/// No page changes these: they stay as they are in the record that is saved to.
constexpr struct {
  // The end is not included: dmNupPages itself is saved. The ranges rest on the order of the
  // fields in LCDEVMODE.
  size_t begin, end;
} kNotOurs[] = {
    {offsetof(LCDEVMODE, dmPosterOverlap), offsetof(LCDEVMODE, dmNupPages)},
    {offsetof(LCDEVMODE, dmBookletUnscaledPaperSize), offsetof(LCDEVMODE, dmBookletBookScaled)},
    {offsetof(LCDEVMODE, dmBookletFoldMarks), offsetof(LCDEVMODE, dmWebSmoothing)},
    {offsetof(LCDEVMODE, dmFitToPaperSize), offsetof(LCDEVMODE, dmSaveCollate)},
};

/// 0 for what is no length.
LONG toWholeUnits(float length) {
  // Casting a float that LONG cannot hold is undefined. NaN fails both comparisons and gives 0,
  // too.
  const bool fits = length > -2147483648.0F && length < 2147483648.0F;
  return fits ? static_cast<LONG>(length) : 0;
}

/// Whoever chose a banner in another program has remembered nothing of what was before. What stands there now is as
/// good.
void fillRememberedValues(LCDEVMODE& record) {
  // Must come before the loop, which fills dmSavePageOrder. Collation cannot tell by itself, since
  // 0 is a proper value there.
  if (!record.dmSavePageOrder) record.dmSaveCollate = record.dmCollate;
  constexpr struct {
    LONG LCDEVMODE::*saved;
    LONG LCDEVMODE::*value;
  } kRemembered[] = {
      {&LCDEVMODE::dmSavePageOrder, &LCDEVMODE::dmPageOrder},
      {&LCDEVMODE::dmSaveCopies, &LCDEVMODE::dmCopies},
      {&LCDEVMODE::dmSavePrintQuality, &LCDEVMODE::dmPrintQuality},
      {&LCDEVMODE::dmSaveMediaType, &LCDEVMODE::dmMediaType},
  };
  for (const auto& [saved, value] : kRemembered)
    if (!(record.*saved)) record.*saved = record.*value;
  // Not the present orientation, which a banner sets to landscape.
  if (!record.dmSaveOrientation) record.dmSaveOrientation = DMORIENT_PORTRAIT;
}

LONG findPosterGrid(const LCDEVMODE& record, LONG before) {
  // No sheet marked means no choice. Otherwise 3 by 3 gives 3, and a poster that is not such a
  // square leaves the earlier grid.
  if (std::ranges::find(record.dmPosterPagesToSave, 1) == std::end(record.dmPosterPagesToSave)) return 0;
  const LONG rows = record.dmPosterRows;
  return rows == record.dmPosterColumns && rows >= 2 && rows <= 4 ? rows : before;
}

}  // namespace

PrinterSettings::PrinterSettings() {
  SetLocalePaperDefaults();
}

void PrinterSettings::SetLocalePaperDefaults() {
  const bool usesLetter = LocaleUsesLetter();
  // These keep the locale's sizes, while those in paper can change: Load replaces the plain one.
  plainDefaultSize = usesLetter ? DMPAPER_LETTER : DMPAPER_A4;
  bannerDefaultSize = usesLetter ? kLetterBanner : kA4Banner;
  borderlessDefaultSize = usesLetter ? kLetterBorderless : kA4Borderless;
  paper.SetPlainPaperSize(plainDefaultSize);
  paper.SetBannerPaperSize(bannerDefaultSize);
  paper.SetBorderlessPaperSize(borderlessDefaultSize);
  paper.SetEnvelopePaperSize(usesLetter ? DMPAPER_ENV_10 : DMPAPER_ENV_DL);
}

void PrinterSettings::Load(const LCDEVMODE& record) {
  values_.record = record;
  LCDEVMODE& now = values_.record;
  // The name may fill its whole array, and strlen in Save needs an end.
  now.dmPrinterFriendlyName[sizeof now.dmPrinterFriendlyName - 1] = '\0';
  fillRememberedValues(now);
  // Read as unsigned: -1 becomes about 4294967296, which Save writes as 0.
  values_.customPaperLength = static_cast<float>(static_cast<DWORD>(now.dmCustomPaperLength));
  values_.customPaperWidth = static_cast<float>(static_cast<DWORD>(now.dmCustomPaperWidth));
  values_.savedPaperSource = now.dmDefaultSource;
  values_.savedUseBothTrays = now.dmUseBothTrays;
  values_.plainPaperSize = now.dmSavePaperSize1;
  values_.savedDuplex = now.dmDuplex;
  values_.posterGrid = findPosterGrid(now, values_.posterGrid);
  values_.posterChoice = std::to_array(now.dmPosterPagesToSave);
  // Comes after the two lines above, because it resets both the grid and the choice.
  if (now.dmJFOption != LCDEVMODE::kPoster) layout.forgetPosterPages();
  paper.SetTrayMediaType(paper.GetMediaType());
}

void PrinterSettings::Save(LCDEVMODE& record) const {
  LCDEVMODE saved = values_.record;
  saved.dmCustomPaperLength = toWholeUnits(values_.customPaperLength);
  saved.dmCustomPaperWidth = toWholeUnits(values_.customPaperWidth);
  // A layout that needs its own paper does not outlast it in the saved record.
  if ((saved.dmJFOption == LCDEVMODE::kBanner && !paper.isBanner()) ||
      (saved.dmJFOption == LCDEVMODE::kBorderless && !paper.isBorderless()))
    saved.dmJFOption = LCDEVMODE::kNormalLayout;
  if (!allowsMaximumResolution(*this)) saved.dmClaimPrintMode = 0;
  // Where no layout or paper holds a value, the one to come back is the present one: 3 copies make
  // dmSaveCopies 3.
  SettingsChange::renewUnused(saved);

  auto keep = [&](size_t begin, size_t end) {
    memcpy(reinterpret_cast<char*>(&saved) + begin, reinterpret_cast<const char*>(&record) + begin,
           end - begin);
  };
  // Keeps the target's bytes behind the name's terminator. The offsets count from the start of the
  // record, so the name must be its first field.
  keep(strlen(saved.dmPrinterFriendlyName) + 1, sizeof saved.dmPrinterFriendlyName);
  for (const auto& [begin, end] : kNotOurs) keep(begin, end);
  record = saved;
}

void PrinterSettings::ResolveConflicts() {
  if (!resolves || isAsking()) return;
  // Lives until the rules are done. If the caller already has one, this one settles nothing and
  // the outermost does it.
  SettingsChange change(*this);
  rules_.resolve(*this);
}

bool PrinterSettings::CheckLayoutChange() {
  SettingsChange change(*this);
  return rules_.allowNormalLayout(*this);
}

DWORD PrinterSettings::GetAutoMediaType1() const {
  CDwerDataRetriever printer;
  // Asked anew on each call; a failed query gives 0.
  const DWORD media = printer.GetPrinterCacheData(GetFriendlyName()) ? printer.GetMedia1() : 0;
  preferences().spy.trace("GetAutoMediaType1(): m_AutoMediaType1 == %u", media);
  return media;
}

bool PrinterSettings::canDetectMedia() const {
  return !PORTINFO::isNetwork(portType) && portType != PORTINFO::kNeverSeen;
}

}  // namespace kiv
