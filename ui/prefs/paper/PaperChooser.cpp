/*
 * Moves the settings between plain paper, envelopes, banners and borderless sheets, and between
 * the trays. Each switch first saves the current size under its kind, then adjusts material,
 * layout, mirroring and duplex, and last sets the new size and category and resolves conflicts.
 * What was in use before a special kind is kept too, so that RestorePlainPaper() can go back to
 * it. All state lives in the settings, and the saving must come before anything is overwritten.
 */
#include "ui/prefs/paper/PaperChooser.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/quality/Media.h"

namespace kiv {

using enum LCDEVMODE::Media;

// ---- kinds --------------------------------------------------------------------------------------------------------

void PaperChooser::SwitchToPlain() {
  PaperSettings& paper = settings_.paper;
  // Category 0 is plain paper, so there is nothing to leave.
  if (!paper.GetPaperCategory()) return;
  SettingsChange change(settings_);
  // Has to see the old size and category, both of which are replaced below.
  RememberPaperForCategory();
  settings_.layout.SetDuplex(DMDUP_SIMPLEX);
  setPlainDefault();
  paper.SetPaperCategory(0);
  settings_.ResolveConflicts();
}

void PaperChooser::SwitchToEnvelope() {
  SettingsChange change(settings_);
  RememberPaperForCategory();
  rememberForReturn();
  LayoutSettings& layout = settings_.layout;
  if (layout.GetLayout() == LCDEVMODE::kBooklet) layout.SetLayout(LCDEVMODE::kNormalLayout);
  if (settings_.paper.GetMediaType() == kIronOnPaper) layout.SetMirror(0);
  layout.SetDuplex(DMDUP_SIMPLEX);
  set(kEnvelope, settings_.paper.GetEnvelopePaperSize());
}

void PaperChooser::SwitchToBanner() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  RememberPaperForCategory();
  const LONG media = paper.GetMediaType();
  // Comes before rememberForReturn(), so plain paper is what a later return brings back.
  // SwitchToBorderless() remembers first, and there iron-on paper does come back.
  if (isPhotoMedia(media) || media == kTransparency || media == kIronOnPaper) paper.SetMediaType(kPlainPaper);
  rememberForReturn();
  settings_.layout.SetLayout(LCDEVMODE::kNormalLayout);
  settings_.layout.SetMirror(0);
  settings_.layout.SetDuplex(DMDUP_SIMPLEX);
  set(kBanner, paper.GetBannerPaperSize());
}

void PaperChooser::SwitchToBorderless() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  RememberPaperForCategory();
  rememberForReturn();
  if (paper.GetMediaType() == kIronOnPaper) paper.SetMediaType(kPlainPaper);
  settings_.layout.SetLayout(LCDEVMODE::kNormalLayout);
  settings_.layout.SetMirror(0);
  settings_.layout.SetDuplex(DMDUP_SIMPLEX);
  set(kBorderless, paper.GetBorderlessPaperSize());
}

void PaperChooser::set(DWORD category, LONG size) {
  settings_.paper.SetPaperSize(size);
  settings_.paper.SetPaperCategory(static_cast<LONG>(category));
  settings_.ResolveConflicts();
}

void PaperChooser::RememberPaperForCategory() {
  PaperSettings& paper = settings_.paper;
  const LONG size = paper.GetPaperSize();
  // Each kind has a size field of its own, so that switching back finds the size last used there.
  // Whatever is none of the three counts as plain.
  if (paper.isEnvelope())
    paper.SetEnvelopePaperSize(size);
  else if (paper.isBanner())
    paper.SetBannerPaperSize(size);
  else if (paper.isBorderless())
    paper.SetBorderlessPaperSize(size);
  else
    paper.SetSavePaperSize(size);
}

void PaperChooser::rememberForReturn() {
  // Going from one special kind to another keeps the first way back, instead of making the special
  // kind its own return.
  if (isSpecial()) return;
  settings_.paper.SetSavedCategory(settings_.paper.GetPaperCategory());
  settings_.paper.SetSaveMediaType(settings_.paper.GetMediaType());
}

void PaperChooser::setPlainDefault() {
  settings_.paper.SetPaperSize(settings_.plainDefaultSize);
  // The saved size follows, or a later return would bring back the one before.
  settings_.paper.SetSavePaperSize(settings_.plainDefaultSize);
}

void PaperChooser::RestorePlainPaper() {
  if (!isSpecial()) return;
  PaperSettings& paper = settings_.paper;
  paper.SetPaperCategory(paper.GetSavedCategory());
  paper.SetMediaType(paper.GetSaveMediaType());
  // If the remembered category is itself special, there is no ordinary paper to return to, and
  // plain paper in the default size takes its place.
  if (isSpecial()) {
    paper.SetPaperCategory(0);
    paper.SetMediaType(kPlainPaper);
    setPlainDefault();
  } else if (paper.isEnvelope()) {
    paper.SetPaperSize(paper.GetEnvelopePaperSize());
  } else if (paper.GetSavePaperSize() == DMPAPER_USER) {
    paper.SetPaperSize(settings_.plainDefaultSize);
  } else {
    paper.SetPaperSize(paper.GetSavePaperSize());
  }
  settings_.ResolveConflicts();
}

// ---- trays --------------------------------------------------------------------------------------------------------

void PaperChooser::ChooseTray(LONG tray) {
  const PaperSettings& paper = settings_.paper;
  const bool isChosen = paper.GetPaperSource() == tray;
  // Choosing the same tray again still matters while both trays are in use, since it ends that.
  // Any tray, once chosen, is left as it is.
  if (isChosen && (tray == LCDEVMODE::kAnyTray || !paper.GetUseBothTrays())) return;
  useTrays(tray, false);
}

void PaperChooser::FeedFromBothTrays(bool areBoth) {
  useTrays(LCDEVMODE::kAnyTray, areBoth);
}

void PaperChooser::useTrays(LONG source, bool areBoth) {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  // Must be read before chooseTrays() changes the answer; the steps below compare before and
  // after.
  const bool usedSecond = paper.usesSecondTray();
  if (areBoth || source == LCDEVMODE::kSecondTray) SwitchToPlain();
  paper.chooseTrays(source, areBoth);
  // Special paper keeps its size and material; the rest is for plain paper.
  if (paper.GetPaperCategory()) return settings_.ResolveConflicts();

  if (!usedSecond && paper.usesSecondTray()) {
    // Saves the size for the way back: Legal gives way to the default size in the second tray, and
    // leaving that tray restores Legal.
    RememberPaperForCategory();
    if (!paper.isLetterOrA4()) paper.SetPaperSize(settings_.plainDefaultSize);
  } else if (usedSecond && !paper.usesSecondTray()) {
    paper.SetPaperSize(paper.GetSavePaperSize());
  }
  const LONG before = paper.GetMediaType();
  // The second tray has its own material; any other source, both trays included, goes by the first
  // one's.
  const LONG media = source == LCDEVMODE::kSecondTray ? paper.GetMediaType2() : paper.GetMediaType1();
  paper.SetMediaType(media);
  // Only newly arrived iron-on paper turns mirroring on, so a choice made while it was already
  // loaded stays.
  if (media == kIronOnPaper && before != kIronOnPaper) settings_.layout.SetMirror(1);
  settings_.ResolveConflicts();
}

}  // namespace kiv
