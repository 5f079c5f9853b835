#include "ui/prefs/paper/PaperChooser.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/quality/Media.h"

namespace kiv {

constexpr LONG kFirstTray = 1, kSecondTray = 2, kOneSided = 1;

void PaperChooser::SwitchToPlain() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  if (paper.GetPaperCategory()) {
    RememberPaperForCategory();
    if (paper.GetSavedPaperSource() != kSecondTray) paper.SetPaperSource(paper.GetSavedPaperSource());
    settings_.layout.SetDuplex(kOneSided);
    setPlainDefault();
  } else {
    paper.SetPaperSize(paper.GetSavePaperSize());
  }
  paper.SetPaperCategory(0);
  settings_.ResolveConflicts();
}

void PaperChooser::SwitchToEnvelope() {
  SettingsChange change(settings_);
  RememberPaperForCategory();
  rememberForReturn();
  useFirstTray();
  LayoutSettings& layout = settings_.layout;
  if (layout.GetLayout() == LayoutSettings::kBooklet) layout.SetLayout(LayoutSettings::kNormal);
  if (settings_.paper.GetMediaType() == kIronOnPaper) layout.SetMirror(0);
  layout.SetDuplex(kOneSided);
  set(kEnvelope, settings_.paper.GetEnvelopePaperSize());
}

void PaperChooser::SwitchToBanner() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  RememberPaperForCategory();
  const LONG media = paper.GetMediaType();
  if (isPhotoMedia(media) || media == kTransparency || media == kIronOnPaper) paper.SetMediaType(kPlainPaper);
  rememberForReturn();
  if (preferences().product.CompareSetting("IDO_DUALPAPERTRAY", 1)) useFirstTray();
  settings_.layout.SetLayout(LayoutSettings::kNormal);
  settings_.layout.SetMirror(0);
  settings_.layout.SetDuplex(kOneSided);
  set(kBanner, paper.GetBannerPaperSize());
}

void PaperChooser::SwitchToBorderless() {
  SettingsChange change(settings_);
  PaperSettings& paper = settings_.paper;
  RememberPaperForCategory();
  rememberForReturn();
  if (paper.GetMediaType() == kIronOnPaper) paper.SetMediaType(kPlainPaper);
  if (preferences().product.CompareSetting("IDO_DUALPAPERTRAY", 1)) useFirstTray();
  settings_.layout.SetLayout(LayoutSettings::kNormal);
  settings_.layout.SetMirror(0);
  settings_.layout.SetDuplex(kOneSided);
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
  if (isSpecial()) return;
  settings_.paper.SetSavedCategory(settings_.paper.GetPaperCategory());
  settings_.paper.SetSaveMediaType(settings_.paper.GetMediaType());
}

void PaperChooser::useFirstTray() {
  PaperSettings& paper = settings_.paper;
  if (!paper.GetPaperCategory()) paper.SetSavedPaperSource(paper.GetPaperSource());
  paper.SetPaperSource(kFirstTray);
  paper.SetUseBothTrays(0);
}

void PaperChooser::setPlainDefault() {
  settings_.paper.SetPaperSize(settings_.plainDefaultSize);
  settings_.paper.SetSavePaperSize(settings_.plainDefaultSize);
}

void PaperChooser::RestorePlainPaper() {
  if (!isSpecial()) return;
  PaperSettings& paper = settings_.paper;
  paper.SetPaperCategory(paper.GetSavedCategory());
  paper.SetMediaType(paper.GetSaveMediaType());
  if (isSpecial()) {
    paper.SetPaperCategory(0);
    paper.SetMediaType(kPlainPaper);
    setPlainDefault();
  } else if (paper.isEnvelope()) {
    paper.SetPaperSize(paper.GetEnvelopePaperSize());
  } else if (paper.GetSavePaperSize() == PaperSettings::kOwnSize) {
    paper.SetPaperSize(settings_.plainDefaultSize);
  } else {
    paper.SetPaperSize(paper.GetSavePaperSize());
  }
  settings_.ResolveConflicts();
}

}  // namespace kiv
