#pragma once
#include "driver/settings/PaperTable.h"
#include "ui/prefs/model/SettingsValues.h"

namespace kiv {

class PaperSettings {
public:
  /// Japanese envelopes have their flap at the narrow side, and lie upright in the printer.
  static bool isUprightEnvelope(LONG size) { return size >= 284 && size <= 290; }

  explicit PaperSettings(SettingsValues& values) : now_(values) {}

  SETTING(PaperSource, now_.record.dmDefaultSource)
  /// What the user wants is also what comes back.
  void chooseTrays(LONG source, bool areBoth) {
    now_.record.dmDefaultSource = now_.savedPaperSource = source;
    now_.record.dmUseBothTrays = now_.savedUseBothTrays = areBoth;
  }
  SETTING(PaperSize, now_.record.dmPaperSize)
  SETTING(CustomPaperUnits, now_.record.dmCustomPaperUnits)
  SETTING(PaperCategory, now_.record.dmPaperCategory)
  SETTING(UseBothTrays, now_.record.dmUseBothTrays)
  SETTING(Grayscale, now_.record.dmGrayscale)
  SETTING(MediaType, now_.record.dmMediaType)
  SETTING(MediaType1, now_.record.dmMediaType1)  // of each tray
  SETTING(MediaType2, now_.record.dmMediaType2)
  SETTING(TrayChoice, now_.trayChoice)

  /// Of the trays that the paper comes from.
  void SetTrayMediaType(LONG type) {
    if (GetUseBothTrays() == 1 || GetPaperSource() != LCDEVMODE::kSecondTray) SetMediaType1(type);
    if (usesSecondTray()) SetMediaType2(type);
  }
  bool usesSecondTray() const { return GetUseBothTrays() == 1 || GetPaperSource() == LCDEVMODE::kSecondTray; }

  // What to go back to.

  SETTING(SaveMediaType, now_.record.dmSaveMediaType)
  SETTING(SavePaperSize, now_.record.dmSavePaperSize1)
  SETTING(SavedCategory, now_.savedCategory)
  SETTING(PlainPaperSize, now_.plainPaperSize)
  SETTING(BannerPaperSize, now_.bannerPaperSize)
  SETTING(EnvelopePaperSize, now_.envelopePaperSize)
  SETTING(BorderlessPaperSize, now_.borderlessPaperSize)

  // In 1/300 inch.

  float GetCustomPaperLength() const { return now_.customPaperLength; }
  void SetCustomPaperLength(float length) { now_.customPaperLength = length; }
  float GetCustomPaperWidth() const { return now_.customPaperWidth; }
  void SetCustomPaperWidth(float width) { now_.customPaperWidth = width; }

  /// Which every tray takes, and every booklet.
  bool isLetterOrA4() const { return GetPaperSize() == DMPAPER_LETTER || GetPaperSize() == DMPAPER_A4; }

  LONG getRegion() const { return now_.record.dmRegion; }

  // Kinds of paper; without any of them it is plain paper.

  bool isBanner() const { return has(kBanner); }
  bool isBorderless() const { return has(kBorderless); }
  bool isEnvelope() const { return has(kEnvelope); }

private:
  bool has(DWORD category) const { return (static_cast<DWORD>(GetPaperCategory()) & category) != 0; }

  SettingsValues& now_;
};

}  // namespace kiv
