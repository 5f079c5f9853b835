#pragma once
#include "driver/settings/DriverDevMode.h"
#include "driver/settings/PaperTable.h"
#include "driver/settings/ProductFacts.h"

namespace kiv {

// How a printer's settings come into being, and what becomes of them when a program or a person changes some. All work
// on the caller's records alone.

/// A printer's first settings. Its model's name and its own stay as they are; all else should be zeros.
void BuildDefaultDevMode(DriverDevMode& record, const ProductFacts& facts);
/// What is known about the printer.
void FillDevModeFromConfig(DriverDevMode& record, const ProductFacts& facts);

/// Takes over what a person has chosen in the preferences.
void PrefsToDevMode(const LCDEVMODE& chosen, DriverDevMode& record);
/// What a person is going to change there. The printer's whole name leads to what was saved for it.
LCDEVMODE DevModeToPrefs(const DriverDevMode& record, const std::string& printer);

/// Takes over what the other record says and the printer can do. It may be any program's: only of a record of this
/// model is anything believed behind the first part, and never what describes the printer or names a file.
void MergeDevMode(DriverDevMode& record, const DEVMODEW& other);
/// Paper, bin and media that the printer does not have become ones that it has.
void ValidateDevMode(DriverDevMode& record);

/// In dots of 300 or 600 to the inch, else 1200. A resolution of 0 or less is the record's own.
PageGeometry ComputePageGeometry(const Paper& paper, const DriverDevMode& record, int orientation,
                                 int resolution);

}  // namespace kiv
