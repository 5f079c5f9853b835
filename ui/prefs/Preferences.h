#pragma once
// vrkbprp, the printing preferences: the driver's windows load it by name, and people choose in it how a document comes
// out. The choice goes back as one record, LCDEVMODE.
//
//   vrkbprp/      what the driver's windows call
//   model/        the record while it is edited, and the values that come back when a layout or a paper ends
//   conflicts/    what does not go together, and the question about it
//   main/         the main window: the page selector, the summary, and the sheet with all pages
//   quality/      its first page: quality, paper, copies
//   paper/        its second page: kinds of paper, the sizes of each, and the trays
//   layout/       its third page: layouts with the options of each, and two-sided printing
//   menus/        what slides out under its three buttons
//   saved/        settings with a name, kept for each printer
//   options/      rarely needed settings, and ways into the printer's status program
//   tasks/        dialogs that lead through one task
//   window/       what pages and dialogs are made of: their ground, texts, help, lists and pictures
//   resources/    all texts, dialogs and pictures, in libraries of their own
//   caller/       a program that opens the window alone: ./show preferences
//
// Everything runs on the thread of the window.

#include "ui/util/dialogs/getText.h"
#include "ui/util/services/ActivityTracker.h"

namespace kiv {

/// What the whole library shares while it is loaded.
struct Preferences {
  CSpy spy;
  QnlProduct product;
  ActivityTracker usage;
};
Preferences& preferences();

/// The library's own text of that number, without the mark of its letter.
CString getPlainText(UINT id);

/// What the product calls the quality above the normal one.
UINT getBetterQualityText();

}  // namespace kiv
