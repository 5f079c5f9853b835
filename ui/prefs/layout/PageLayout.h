#pragma once
#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// What people call the layout of a page. The record has no field for it: it follows from the kind of paper, the mirror
/// image and dmJFOption, in this order. The numbers are also those of the pages with the options of each.
enum class PageLayout { kNormal, kPoster, kBanner, kBooklet, kSeveralPages, kMirror, kBorderless };

PageLayout getLayout(const PrinterSettings& settings);
/// Does nothing when it is in force already. A question may keep it from coming: ask getLayout afterwards.
void chooseLayout(PrinterSettings& settings, PageLayout layout);

/// How several pages on a sheet will lie, DMORIENT_...: what a banner or an envelope has brought ends with it.
LONG getPagesOrientation(const PrinterSettings& settings);

/// Prints on both sides, to be held at their side or at their head, or on one: DMDUP_...
void chooseDuplex(PrinterSettings& settings, LONG duplex);

/// What can be chosen now. The page shows it, and letters and shortcuts ask, too.
bool canChoose(const PrinterSettings& settings, PageLayout layout);
bool canPrintTwoSided(const PrinterSettings& settings);

}  // namespace kiv
