#pragma once
#include <windows.h>

namespace kiv {

/// How a document is to be printed, as the preferences' window leaves it. The driver carries it in the printer's
/// settings, and saved settings keep it whole, so neither its layout nor its values ever change. Lengths are in 1/300
/// inch. Orientation, colour and binding have the system's values: DMORIENT_..., DMCOLOR_... and DMDUP_...
///
/// A new value has its name here, its control on a page of ui/prefs, what it rules out in ui/prefs/conflicts, its
/// meaning for the print engine in driver/render/EngineSettings.cpp, and its words in two summaries,
/// ui/prefs/main/Summary.cpp and ui/driver/sheets/Summary.cpp.
///
/// A new kind of paper has its name here and a row in MediaTable.cpp; when people can choose it, also a text and a row
/// in ui/prefs/resources/summary.h.
struct LCDEVMODE {
  enum ReturnState : LONG { kAccepted = 1, kCancelled = 3 };
  enum PageOrder : LONG { kLastPageFirst = 1, kFirstPageFirst = 2 };
  enum Units : LONG { kInches = 1, kMillimetres = 2 };
  /// The second tray takes Letter and A4 alone.
  enum Source : LONG { kFirstTray = 1, kSecondTray = 2, kByHand = 4, kAnyTray = 7 };
  enum Quality : LONG { kAutomatic = -99, kBest = -4, kBetter = -3, kNormalQuality = -2, kDraft = -1 };
  /// The system's codes, from 257 on the driver's own.
  enum Media : LONG {
    kPlainPaper = 1,
    kTransparency = 2,
    kGlossyPaper = 3,
    kDetectedPaper = 257,
    kIronOnPaper = 258,
    kEnvelopeMedia = 259,
    kBannerMedia = 260,
    kCoatedPaper = 261,
    kCardStock = 262,
    kPhotoCard = 263,
    kPhotoPaper = 265,  // the first of four
    kSecondPhotoPaper = 266,
    kThirdPhotoPaper = 267,
    kLastPhotoPaper = 268,
    kProgramsPaper = 269,  // that only programs can ask for
  };
  enum InstructionSheet : LONG { kWithoutInstructions = 1, kWithInstructions = 2 };
  enum ColorMode : LONG { kNaturalColours = 1, kVividColours = 2, kColoursAsTheyAre = 3 };
  /// The kinds of paper among them only repeat what dmPaperCategory says.
  enum Layout : LONG {
    kNormalLayout = 0,
    kSeveralPages = 1,
    kBooklet = 2,
    kBanner = 3,
    kPoster = 4,
    kMirrored = 5,
    kBorderless = 7,
  };

  char dmPrinterFriendlyName[256];
  LONG dmReturnState;  // of the window
  LONG dmOrientation;
  LONG dmPageOrder;
  LONG dmPaperSize;  // the system's codes, from 256 on the driver's own
  LONG dmCustomPaperLength;
  LONG dmCustomPaperWidth;
  LONG dmCustomPaperUnits;  // in which it is shown
  LONG dmCopies;
  LONG dmDefaultSource;
  LONG dmPrintQuality;
  LONG dmColor;
  LONG dmDuplex;
  LONG dmCollate;
  LONG dmPaperCategory;  // the bits of PaperTable.h
  LONG dmMediaType;
  LONG dmPrintInstructionSheet;
  LONG dmColorMode;
  LONG dmHalftoning;
  LONG dmMirror;
  LONG dmJFOption;  // the layout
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
