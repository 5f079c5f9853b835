#pragma once
#include <winddiui.h>

#include "driver/settings/DriverDevMode.h"

namespace kiv {

/// What the spooler may show of a document's layout. The driver itself puts the pages where they belong.
inline ATTRIBUTE_INFO_3 getJobAttributes(const DriverDevMode& settings) {
  const LCDEVMODE& preferences = settings.preferences;
  const bool hasSeveral = preferences.dmJFOption == LCDEVMODE::kSeveralPages;
  ATTRIBUTE_INFO_3 found{};
  found.dwJobNumberOfPagesPerSide = hasSeveral ? static_cast<DWORD>(preferences.dmNupPages) : 1;
  found.dwDrvNumberOfPagesPerSide = 1;
  found.dwNupBorderFlags = hasSeveral && preferences.dmNupPageBorders == 1 ? BORDER_PRINT : NO_BORDER_PRINT;
  found.dwJobPageOrderFlags = preferences.dmPageOrder == LCDEVMODE::kLastPageFirst ? REVERSE_PRINT
                              : preferences.dmJFOption == LCDEVMODE::kBooklet      ? BOOKLET_PRINT
                                                                                   : NORMAL_PRINT;
  found.dwJobNumberOfCopies = static_cast<DWORD>(settings.general.dmCopies);
  found.dwDrvNumberOfCopies = 1;
  found.dmPrintQuality = settings.quality;
  found.dmYResolution = settings.general.dmYResolution;
  return found;
}

}  // namespace kiv
