/*
 * Derives the layout in force from the settings and changes it to another. For most layouts
 * chooseLayout ends the old one with leave and puts the new one in place with set; a booklet has
 * its own steps, and banner and borderless are left to PaperChooser. Since ResolveConflicts may
 * turn a layout down, set reads it back, and callers learn the outcome from getLayout.
 * chooseLayout does not ask canChoose, so callers do that first.
 */
#include "ui/prefs/layout/PageLayout.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/paper/PaperChooser.h"
#include "ui/prefs/quality/Media.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {
namespace {

using enum LCDEVMODE::Media;

constexpr LONG kCustom = DMPAPER_USER;

/// Iron-on paper needs a mirror image; on old systems one model asks before it is given up.
bool mayBecomeNormal(PrinterSettings& settings) {
  // CheckLayoutChange stands last and so is reached only when iron-on paper, a Windows 9x system
  // and the product setting come together; otherwise the change goes ahead unasked.
  return settings.paper.GetMediaType() != kIronOnPaper ||
         CRegistry::GetOSPlatform() != CRegistry::kWin9xFamily ||
         !preferences().product.CompareSetting("IDO_NORTHFIELD88DRIVER", 1) || settings.CheckLayoutChange();
}

/// Ends what was in force, and prints on one side where that has forbidden anything else.
void leave(PrinterSettings& settings) {
  PaperChooser paper(settings);
  paper.RememberPaperForCategory();
  const LONG layout = settings.layout.GetLayout();
  // Asked while the old paper is still in place; RestorePlainPaper comes last.
  const bool forbadeTwoSided =
      layout == LCDEVMODE::kBooklet || layout == LCDEVMODE::kPoster || paper.isSpecial();
  if (forbadeTwoSided) settings.layout.SetDuplex(DMDUP_SIMPLEX);
  paper.RestorePlainPaper();
}

/// What follows belongs to the layout, and is done only while it holds.
bool set(PrinterSettings& settings, LONG layout) {
  settings.layout.SetLayout(layout);
  settings.ResolveConflicts();
  // ResolveConflicts may have put another layout in place. Then the mirror image stays as it was,
  // and the caller leaves out its own follow-up.
  if (settings.layout.GetLayout() != layout) return false;
  settings.layout.SetMirror(0);
  return true;
}

void makeBooklet(PrinterSettings& settings) {
  PaperSettings& paper = settings.paper;
  PaperChooser(settings).RememberPaperForCategory();
  paper.SetPaperCategory(0);
  // Cleared along with the current value, as with the media type below, so that what was given up
  // does not linger as the saved one.
  paper.SetSavedCategory(0);
  if (paper.GetMediaType() == kIronOnPaper) {
    paper.SetMediaType(kPlainPaper);
    paper.SetSaveMediaType(kPlainPaper);
  }
  // A booklet is made on Letter or A4; any other size gives way to the default for plain paper.
  if (!paper.isLetterOrA4()) paper.SetPaperSize(settings.plainDefaultSize);
  if (set(settings, LCDEVMODE::kBooklet)) settings.layout.SetDuplex(DMDUP_VERTICAL);
}

}  // namespace

PageLayout getLayout(const PrinterSettings& settings) {
  // The paper counts before dmJFOption: banner paper with several pages set is still kBanner.
  if (settings.paper.isBanner()) return PageLayout::kBanner;
  if (settings.paper.isBorderless()) return PageLayout::kBorderless;
  if (settings.layout.GetMirror()) return PageLayout::kMirror;
  switch (settings.layout.GetLayout()) {
    case LCDEVMODE::kSeveralPages:
      return PageLayout::kSeveralPages;
    case LCDEVMODE::kBooklet:
      return PageLayout::kBooklet;
    case LCDEVMODE::kPoster:
      return PageLayout::kPoster;
    default:
      return PageLayout::kNormal;
  }
}

void chooseLayout(PrinterSettings& settings, PageLayout layout) {
  if (layout == getLayout(settings)) return;
  // Asked before anything is changed here, so that a refusal ends the matter without leave or set.
  if (layout == PageLayout::kNormal && !mayBecomeNormal(settings)) return;
  SettingsChange change(settings);
  switch (layout) {
    case PageLayout::kNormal:
      leave(settings);
      set(settings, LCDEVMODE::kNormalLayout);
      break;
    case PageLayout::kMirror:
      leave(settings);
      // set has just cleared the mirror image, so it can be switched on only afterwards.
      if (set(settings, LCDEVMODE::kNormalLayout)) settings.layout.SetMirror(1);
      break;
    case PageLayout::kSeveralPages:
      leave(settings);
      set(settings, LCDEVMODE::kSeveralPages);
      break;
    case PageLayout::kPoster:
      leave(settings);
      if (set(settings, LCDEVMODE::kPoster)) settings.layout.SetDuplex(DMDUP_SIMPLEX);
      break;
    case PageLayout::kBooklet:
      makeBooklet(settings);
      break;
    case PageLayout::kBanner:
      PaperChooser(settings).SwitchToBanner();
      break;
    case PageLayout::kBorderless:
      PaperChooser(settings).SwitchToBorderless();
      break;
  }
  // Once more, for the duplex and mirror values written after the call in set.
  settings.ResolveConflicts();
}

LONG getPagesOrientation(const PrinterSettings& settings) {
  // With the pages that are there already an envelope was kept, and stays.
  const bool ends =
      getLayout(settings) != PageLayout::kSeveralPages && SettingsChange::hasBroughtOrientation(settings);
  return ends ? settings.job.GetSaveOrientation() : settings.job.GetOrientation();
}

void chooseDuplex(PrinterSettings& settings, LONG duplex) {
  SettingsChange change(settings);
  settings.layout.SetDuplex(duplex);
  settings.ResolveConflicts();
}

bool canChoose(const PrinterSettings& settings, PageLayout layout) {
  if (layout == PageLayout::kBorderless && !preferences().product.CompareSetting("IDO_SUPPORT_E2E", 1))
    return false;
  if (layout == PageLayout::kBooklet && !settings.canDetectMedia()) return false;
  const bool fitsAnySize = layout == PageLayout::kNormal || layout == PageLayout::kMirror;
  // A custom size leaves only normal and mirror image: kPoster gives false here, kMirror true.
  return fitsAnySize || settings.paper.GetPaperSize() != kCustom;
}

bool canPrintTwoSided(const PrinterSettings& settings) {
  const LONG layout = settings.layout.GetLayout();
  // A custom size keeps two-sided printing from being switched on, but while it is on the choice
  // remains, so that it can be switched off.
  return settings.canDetectMedia() && !settings.paper.GetPaperCategory() && layout != LCDEVMODE::kBooklet &&
         layout != LCDEVMODE::kPoster &&
         (settings.paper.GetPaperSize() != kCustom || settings.layout.isTwoSided());
}

}  // namespace kiv
