#pragma once
#include "driver/settings/LCDEVMODE.h"

namespace kiv {

/// How one prints who has chosen nothing yet. Paper and units go by the user's locale. What has no preset stays as it
/// is.
void FillDefaultDevMode(LCDEVMODE& record);
/// Whether the user prints on Letter, not on A4.
bool LocaleUsesLetter();

}  // namespace kiv
