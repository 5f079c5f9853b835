#include "driver/settings/FillDefaultDevMode.h"

#include <wingdi.h>

#include <algorithm>

#include "driver/settings/LocaleLanguage.h"

namespace kiv {
namespace {

constexpr LCID kUnitedStates = 0x409;
constexpr LCID kLetterLocales[] = {kUnitedStates, 0x2409, 0x2009, 0x2C09, 0xC0C,  0x1009, 0x80A,  0x100A,
                                   0x140A,        0x180A, 0x1C0A, 0x200A, 0x240A, 0x2C0A, 0x340A, 0x380A,
                                   0x3C0A,        0x400A, 0x440A, 0x480A, 0x4C0A, 0x500A};

constexpr struct {
  LONG LCDEVMODE::*field;
  LONG value;
} kPresets[] = {
    {&LCDEVMODE::dmOrientation, 1},
    {&LCDEVMODE::dmPageOrder, 1},
    {&LCDEVMODE::dmCustomPaperLength, 0},
    {&LCDEVMODE::dmCustomPaperWidth, 0},
    {&LCDEVMODE::dmCopies, 1},
    {&LCDEVMODE::dmDefaultSource, 1},
    {&LCDEVMODE::dmPrintQuality, -99},
    {&LCDEVMODE::dmColor, 2},
    {&LCDEVMODE::dmDuplex, 1},
    {&LCDEVMODE::dmCollate, 1},
    {&LCDEVMODE::dmPaperCategory, 0},
    {&LCDEVMODE::dmMediaType, 257},
    {&LCDEVMODE::dmPrintInstructionSheet, 2},
    {&LCDEVMODE::dmColorMode, 3},
    {&LCDEVMODE::dmHalftoning, 5},
    {&LCDEVMODE::dmMirror, 0},
    {&LCDEVMODE::dmJFOption, 0},
    {&LCDEVMODE::dmAutoMedia, 1},
    {&LCDEVMODE::dmMediaType1, 257},
    {&LCDEVMODE::dmMediaType2, 257},
    {&LCDEVMODE::dmUpdateMediaType2, 0},
    {&LCDEVMODE::dmClaimPrintMode, 0},
    {&LCDEVMODE::dmAutoImageSharpening, 1},
    {&LCDEVMODE::dmManualImageSharpeningValue, 0},
    {&LCDEVMODE::dmPosterRows, 2},
    {&LCDEVMODE::dmPosterColumns, 2},
    {&LCDEVMODE::dmPosterCropMarks, 0},
    {&LCDEVMODE::dmNupPages, 2},
    {&LCDEVMODE::dmNupPageBorders, 1},
    {&LCDEVMODE::dmBookletSheetsPerBundle, 8},
    {&LCDEVMODE::dmWebSmoothing, 0},
};

bool usesLetter(LCID locale) {
  return std::ranges::find(kLetterLocales, locale) != std::end(kLetterLocales);
}

}  // namespace

void FillDefaultDevMode(LCDEVMODE& record) {
  for (const auto& preset : kPresets) record.*preset.field = preset.value;
  std::ranges::fill(record.dmPosterPagesToSave, 0);
  const LCID locale = getUserLocale().locale;
  record.dmPaperSize = record.dmSavePaperSize1 = usesLetter(locale) ? DMPAPER_LETTER : DMPAPER_A4;
  record.dmCustomPaperUnits = locale == kUnitedStates ? 1 : 2;
}

bool LocaleUsesLetter() {
  return usesLetter(getUserLocale().locale);
}

}  // namespace kiv
