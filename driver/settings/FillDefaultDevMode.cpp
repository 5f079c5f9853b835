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
    {&LCDEVMODE::dmOrientation, DMORIENT_PORTRAIT},
    {&LCDEVMODE::dmPageOrder, LCDEVMODE::kLastPageFirst},
    {&LCDEVMODE::dmCustomPaperLength, 0},
    {&LCDEVMODE::dmCustomPaperWidth, 0},
    {&LCDEVMODE::dmCopies, 1},
    {&LCDEVMODE::dmDefaultSource, LCDEVMODE::kFirstTray},
    {&LCDEVMODE::dmPrintQuality, LCDEVMODE::kAutomatic},
    {&LCDEVMODE::dmColor, DMCOLOR_COLOR},
    {&LCDEVMODE::dmDuplex, DMDUP_SIMPLEX},
    {&LCDEVMODE::dmCollate, 1},
    {&LCDEVMODE::dmPaperCategory, 0},
    {&LCDEVMODE::dmMediaType, LCDEVMODE::kDetectedPaper},
    {&LCDEVMODE::dmPrintInstructionSheet, LCDEVMODE::kWithInstructions},
    {&LCDEVMODE::dmColorMode, LCDEVMODE::kColoursAsTheyAre},
    {&LCDEVMODE::dmHalftoning, 5},
    {&LCDEVMODE::dmMirror, 0},
    {&LCDEVMODE::dmJFOption, LCDEVMODE::kNormalLayout},
    {&LCDEVMODE::dmAutoMedia, 1},
    {&LCDEVMODE::dmMediaType1, LCDEVMODE::kDetectedPaper},
    {&LCDEVMODE::dmMediaType2, LCDEVMODE::kDetectedPaper},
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
  record.dmCustomPaperUnits = locale == kUnitedStates ? LCDEVMODE::kInches : LCDEVMODE::kMillimetres;
}

bool LocaleUsesLetter() {
  return usesLetter(getUserLocale().locale);
}

}  // namespace kiv
