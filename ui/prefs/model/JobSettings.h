#pragma once
#include "ui/prefs/model/SettingsValues.h"

namespace kiv {

/// Copies, collation, page order and orientation also belong to layouts and papers while those are in force: see
/// SettingsChange.h before you set one of them or its Save... value.
class JobSettings {
public:
  explicit JobSettings(SettingsValues& values) : now_(values) {}

  SETTING(Copies, now_.record.dmCopies)
  SETTING(Collate, now_.record.dmCollate)
  SETTING(PageOrder, now_.record.dmPageOrder)
  SETTING(Orientation, now_.record.dmOrientation)
  SETTING(SaveCopies, now_.record.dmSaveCopies)
  SETTING(SaveCollate, now_.record.dmSaveCollate)
  SETTING(SavePageOrder, now_.record.dmSavePageOrder)
  SETTING(SaveOrientation, now_.record.dmSaveOrientation)

  SETTING(PrintQuality, now_.record.dmPrintQuality)
  SETTING(SavePrintQuality, now_.record.dmSavePrintQuality)
  /// What the user wants is also what comes back.
  void chooseQuality(LONG quality) { SetPrintQuality(quality), SetSavePrintQuality(quality); }

  SETTING(AutoMedia, now_.record.dmAutoMedia)
  SETTING(ColorMode, now_.record.dmColorMode)
  SETTING(Halftoning, now_.record.dmHalftoning)
  SETTING(ClaimPrintMode, now_.record.dmClaimPrintMode)
  SETTING(AutoImageSharpening, now_.record.dmAutoImageSharpening)
  SETTING(ManualImageSharpeningValue, now_.record.dmManualImageSharpeningValue)
  SETTING(PrintInstructionSheet, now_.record.dmPrintInstructionSheet)

private:
  SettingsValues& now_;
};

}  // namespace kiv
