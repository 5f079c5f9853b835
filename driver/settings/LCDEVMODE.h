#pragma once
#include <windows.h>

namespace kiv {

/// How a document is to be printed, as the preferences' window leaves it. The driver carries it in the printer's settings,
/// and saved settings keep it whole, so its layout never changes. Lengths are in 1/300 inch.
struct LCDEVMODE {
  char dmPrinterFriendlyName[256];
  LONG dmReturnState;  // of the window: 1 accepted, 3 cancelled
  LONG dmOrientation;  // 1 portrait, 2 landscape
  LONG dmPageOrder;
  LONG dmPaperSize;  // the system's codes, from 256 on the driver's own
  LONG dmCustomPaperLength;
  LONG dmCustomPaperWidth;
  LONG dmCustomPaperUnits;  // in which it is shown: 1 inches, 2 millimetres
  LONG dmCopies;
  LONG dmDefaultSource;
  LONG dmPrintQuality;  // -1 draft to -4 best, -99 automatic
  LONG dmColor;         // 1 monochrome, 2 colour
  LONG dmDuplex;        // 1 one side, 2 and 3 both
  LONG dmCollate;
  LONG dmPaperCategory;  // bits: 0x10000000 borderless, 0x40000000 banner, 0x80000000 envelopes
  LONG dmMediaType;      // the system's codes, from 257 (detected) on the driver's own
  LONG dmPrintInstructionSheet;
  LONG dmColorMode;
  LONG dmHalftoning;
  LONG dmMirror;
  LONG dmJFOption;  // 0 normal, 1 several pages on a sheet, 2 booklet, 4 poster
  LONG dmAutoMedia;
  LONG dmMediaType1;  // of each tray
  LONG dmMediaType2;
  LONG dmUpdateMediaType2;
  LONG dmUseBothTrays;
  LONG dmGrayscale;
  LONG dmClaimPrintMode;  // 1 the highest resolution
  LONG dmRegion;
  LONG dmAutoImageSharpening;
  LONG dmManualImageSharpeningValue;
  LONG dmPosterRows;
  LONG dmPosterColumns;
  LONG dmPosterCropMarks;
  LONG dmPosterPagesToSave[16];  // row by row, 1 for those to print
  LONG dmPosterPagesToDisplay[16];
  LONG dmPosterOverlap;
  LONG dmNupPages;
  LONG dmNupPageBorders;
  LONG dmBookletSheetsPerBundle;
  LONG dmBookletUnscaledPaperSize;
  LONG dmBookletScaledPaperSize;
  LONG dmBookletBookScaled;
  LONG dmBookletFoldMarks;
  LONG dmWebSmoothing;
  LONG dmFitToPaperSize;
  LONG dmSequenceBeginRight;
  LONG dmSequenceBeginBottom;
  LONG dmSequenceVertical;
  // What the values were before a layout or a task changed them.
  LONG dmSaveCollate;
  LONG dmSavePageOrder;
  LONG dmSaveCopies;
  LONG dmSavePrintQuality;
  LONG dmSaveOrientation;
  LONG dmSaveMediaType;
  LONG dmSavePaperSize1;
};
static_assert(sizeof(LCDEVMODE) == 596);

}  // namespace kiv
