#pragma once
#include "ui/prefs/model/PrinterSettings.h"

namespace kiv {

/// Changes the kind of paper, with all that depends on it: its last size, the tray, and layouts that do not go with it.
/// Each kind remembers what the one before it had, so that the way back is open.
///
///   plain <--> envelope
///     ^  \      /  ^
///     |   v    v   |       a banner and borderless paper remember plain paper or an envelope, never each other
///     +-- banner --+
///     +- borderless +
///
/// Copies, collation, page order and orientation are the business of SettingsChange.
class PaperChooser {
public:
  explicit PaperChooser(PrinterSettings& settings) : settings_(settings) {}

  /// In the locale's size. Nothing happens where the paper is plain already.
  void SwitchToPlain();
  void SwitchToEnvelope();
  void SwitchToBanner();
  void SwitchToBorderless();

  /// By its number in PaperSettings. What the second tray does not take comes back when it is left.
  void ChooseTray(LONG tray);
  /// Whichever has some, one after the other: both hold the same paper then.
  void FeedFromBothTrays(bool areBoth);

  /// Keeps the size for the next time that this kind is chosen.
  void RememberPaperForCategory();
  /// A layout ends a banner or borderless paper: what was there before comes back.
  void RestorePlainPaper();

  bool isSpecial() const { return settings_.paper.isBanner() || settings_.paper.isBorderless(); }

private:
  void set(DWORD category, LONG size);
  /// What is left now is what comes back later.
  void rememberForReturn();
  void useTrays(LONG source, bool areBoth);
  void setPlainDefault();

  PrinterSettings& settings_;
};

}  // namespace kiv
