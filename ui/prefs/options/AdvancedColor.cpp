/*
 * Runs a dialog for colours, sharpness and the highest resolution on copies of the settings. The
 * constructor takes the copies and asks the product which parts it has; OnInitDialog prepares
 * those and hides the rest. Clicks and slider moves change only the copies, and showColours brings
 * the colour buttons in line with a choice. OnOK writes back the parts that are shown, so closing
 * the dialog in another way leaves the settings as they were.
 */
#include "ui/prefs/options/AdvancedColor.h"

#include <algorithm>

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlHelp.h"
#include "ui/prefs/window/ControlText.h"
#include "ui/prefs/window/PageBackground.h"
#include "ui/util/controls/CGUIInkDisplay.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {
namespace {

/// What each choice means in the record.
constexpr struct Choice {
  int control;
  // Gray and the automatic choice share one mode and differ only in colour, so it takes both
  // values to tell the choices apart.
  LONG mode, colour;
} kChoices[] = {{IDC_GRAY, LCDEVMODE::kColoursAsTheyAre, DMCOLOR_MONOCHROME},
                {IDC_NATURAL_AUTOMATICALLY, LCDEVMODE::kColoursAsTheyAre, DMCOLOR_COLOR},
                {IDC_NATURAL, LCDEVMODE::kNaturalColours, DMCOLOR_COLOR},
                {IDC_VIVID, LCDEVMODE::kVividColours, DMCOLOR_COLOR}};

constexpr ControlText kColourTexts[] = {{IDC_COLOUR_NAME, TXT_COLOUR_NAME},
                                        {IDC_NATURAL_AUTOMATICALLY, TXT_NATURAL_AUTOMATICALLY},
                                        {IDC_CHOOSE_COLOUR, TXT_CHOOSE_COLOUR},
                                        {IDC_NATURAL, TXT_NATURAL},
                                        {IDC_VIVID, TXT_VIVID},
                                        {IDC_GRAY, TXT_GRAY},
                                        {IDC_NATURAL_TEXT, TXT_NATURAL_TEXT},
                                        {IDC_VIVID_TEXT, TXT_VIVID_TEXT},
                                        {IDC_GRAY_TEXT, TXT_GRAY_TEXT},
                                        {IDC_SMOOTHING_NAME, TXT_SMOOTHING_NAME}};
constexpr ControlText kSharpnessTexts[] = {{IDC_SHARPNESS_NAME, TXT_SHARPNESS_NAME},
                                           {IDC_SOFT, TXT_SOFT},
                                           {IDC_SHARP, TXT_SHARP},
                                           {IDC_SHARPNESS_TEXT, TXT_SHARPNESS_TEXT}};
constexpr ControlText kResolutionTexts[] = {{IDC_RESOLUTION_NAME, TXT_QUALITY_LABEL},
                                            {IDC_MAXIMUM_RESOLUTION, TXT_MAXIMUM_RESOLUTION},
                                            {IDC_RESOLUTION_TEXT, TXT_RESOLUTION_TEXT}};

constexpr ControlHelp kHelp[] = {{IDH_NATURAL_AUTOMATICALLY, {IDC_NATURAL_AUTOMATICALLY}},
                                 {IDH_CHOOSE_COLOUR, {IDC_CHOOSE_COLOUR}},
                                 {IDH_NATURAL, {IDC_NATURAL}},
                                 {IDH_VIVID, {IDC_VIVID}},
                                 {IDH_GRAY, {IDC_GRAY}},
                                 {IDH_SMOOTHING, {IDC_SMOOTHING}},
                                 {IDH_MAXIMUM_RESOLUTION, {IDC_MAXIMUM_RESOLUTION}},
                                 {IDH_SHARPNESS, {IDC_SHARPNESS}}};

}  // namespace

IMPLEMENT_DYNAMIC(AdvancedColor, CDialog)

BEGIN_MESSAGE_MAP(AdvancedColor, CDialog)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_NATURAL_AUTOMATICALLY, IDC_VIVID, &AdvancedColor::chooseColours)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_GRAY, IDC_GRAY, &AdvancedColor::chooseColours)
  ON_BN_CLICKED(IDC_SMOOTHING, &AdvancedColor::OnSmoothing)
  ON_BN_CLICKED(IDC_MAXIMUM_RESOLUTION, &AdvancedColor::OnMaximumResolution)
  ON_BN_CLICKED(IDC_COLOUR_HELP, &AdvancedColor::OnHelp)
  ON_WM_HSCROLL()
  ON_WM_ERASEBKGND()
  ON_WM_HELPINFO()
  ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

AdvancedColor::AdvancedColor(PrinterSettings& settings)
    : CDialog(5217),
      settings_(settings),
      hasSharpness_(preferences().product.CompareSetting("IDO_MANUAL_IMAGE_SHARPENING", 1)),
      hasResolution_(preferences().product.CompareSetting("IDO_MAX_CLAIM_MODE", 1)),
      isForColours_(!preferences().product.getNumber("IDO_MANUAL_IMAGE_SHARPENING") &&
                    !preferences().product.getNumber("IDO_MAX_CLAIM_MODE")),
      colourMode_(settings.job.GetColorMode()),
      colour_(settings.layout.GetColor()),
      smoothing_(settings.layout.GetWebSmoothing()),
      sharpness_(settings.job.GetManualImageSharpeningValue()),
      hasMaximumResolution_(settings.job.GetClaimPrintMode()) {
  // For OnEraseBkgnd, which hands this font on with the captions that prepareSharpness and
  // prepareResolution make bold.
  boldFont_.SetBold(TRUE);
}

void AdvancedColor::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_SHARPNESS_NAME, sharpnessName_);
  DDX_Control(exchange, IDC_RESOLUTION_NAME, resolutionName_);
  DDX_Control(exchange, IDC_SHARPNESS, slider_);
}

BOOL AdvancedColor::OnInitDialog() {
  // The base class runs DoDataExchange, which attaches slider_ and the two captions to their
  // controls. The prepare methods use them, so this has to come first.
  CDialog::OnInitDialog();
  setFonts(*this, {IDC_SMOOTHING, IDC_SMOOTHING_TEXT, IDOK, IDCANCEL, IDC_COLOUR_HELP}, font_);
  // The colour part needs both product options to be 0. Sharpness and resolution are tested
  // separately, so a product may show either or both.
  if (isForColours_)
    prepareColours();
  else
    hide({IDC_COLOUR_NAME, IDC_NATURAL_AUTOMATICALLY, IDC_CHOOSE_COLOUR, IDC_NATURAL, IDC_VIVID, IDC_GRAY,
          IDC_NATURAL_TEXT, IDC_VIVID_TEXT, IDC_GRAY_TEXT, IDC_SMOOTHING_NAME, IDC_SMOOTHING,
          IDC_SMOOTHING_TEXT});
  if (hasSharpness_)
    prepareSharpness();
  else
    hide({IDC_SHARPNESS_NAME, IDC_SHARPNESS, IDC_SOFT, IDC_SHARP, IDC_SHARPNESS_TEXT});
  if (hasResolution_)
    prepareResolution();
  else
    hide({IDC_RESOLUTION_NAME, IDC_MAXIMUM_RESOLUTION, IDC_RESOLUTION_TEXT});
  return TRUE;
}

void AdvancedColor::hide(std::initializer_list<int> controls) {
  // Each number must belong to a control of this dialog, because the pointer is used without a
  // check; the same holds for enable().
  for (int control : controls) GetDlgItem(control)->ShowWindow(SW_HIDE);
}
void AdvancedColor::enable(std::initializer_list<int> controls, bool areEnabled) {
  for (int control : controls) GetDlgItem(control)->EnableWindow(areEnabled);
}

// ---- colours ----------------------------------------------------------------------------------------------------

void AdvancedColor::prepareColours() {
  setTexts(*this, kColourTexts, font_);
  const CGUIInkDisplay ink;
  const auto& cartridges = settings_.cartridges;
  auto any = [&](auto isKind) { return std::ranges::any_of(cartridges, isKind); };
  const bool isAnyMissing = any([&](LONG id) { return ink.IsItMissing(id); });
  const bool isAnyPhoto = any([&](LONG id) { return ink.IsItKCM(id); });
  hasBlack_ = any([&](LONG id) { return ink.IsItBlack(id); });
  hasColour_ = any([&](LONG id) { return ink.IsItCMY(id); });
  // Gray needs a black cartridge, and no cartridge that is missing or that IsItKCM reports. Black
  // beside a colour cartridge will do; black beside a missing one will not. showColours reads
  // this, so it must be known before the first call.
  canPrintGray_ = hasBlack_ && !isAnyMissing && !isAnyPhoto;

  const auto* current = std::ranges::find_if(kChoices, [this](const Choice& choice) {
    // Monochrome matches whatever the mode is: a record with kVividColours and DMCOLOR_MONOCHROME
    // still marks IDC_GRAY.
    return choice.colour == colour_ && (choice.mode == colourMode_ || colour_ == DMCOLOR_MONOCHROME);
  });
  showColours(current == std::end(kChoices) ? 0 : current->control);
  const bool isFirstBlack = ink.IsItBlack(cartridges[0]) || ink.IsItMissing(cartridges[0]);
  if (isFirstBlack && preferences().product.CompareSetting("IDO_PRINTSTYLE", 1)) {
    // Only the marks change here. colourMode_ and colour_ keep what was loaded, and OK stores that
    // unless the user picks something.
    showColours(IDC_NATURAL_AUTOMATICALLY);
    enable({IDC_CHOOSE_COLOUR}, false);
  }
  // Unlike the case above, this really chooses: a stored gray becomes DMCOLOR_COLOR with
  // kColoursAsTheyAre once OK is pressed. It comes after the other marks so that it has the last
  // word, and with IDC_CHOOSE_COLOUR disabled there is no way to the single choices.
  if (!hasColour_) {
    chooseColours(IDC_NATURAL_AUTOMATICALLY);
    enable({IDC_CHOOSE_COLOUR}, false);
  }

  CheckDlgButton(IDC_SMOOTHING, smoothing_ == 1);
  // Hiding the box does not touch smoothing_, so storeColours writes back the value that was
  // loaded.
  if (!preferences().product.getNumber("IDO_SUPPORT_IMAGESMOOTHING") ||
      CRegistry::GetOSPlatform() == CRegistry::kNtFamily)
    hide({IDC_SMOOTHING_NAME, IDC_SMOOTHING, IDC_SMOOTHING_TEXT});
}

// Serves the buttons of both ranges in the message map. A control other than IDC_CHOOSE_COLOUR
// must have a row in kChoices, since the result of the search is used without comparing it with
// the end.
void AdvancedColor::chooseColours(UINT control) {
  // IDC_CHOOSE_COLOUR only opens the group of single choices and has no row of its own. A click on
  // it starts with IDC_NATURAL, which gives kNaturalColours and DMCOLOR_COLOR.
  const int wanted = control == IDC_CHOOSE_COLOUR ? IDC_NATURAL : static_cast<int>(control);
  const Choice& choice = *std::ranges::find(kChoices, wanted, &Choice::control);
  colourMode_ = choice.mode;
  colour_ = choice.colour;
  showColours(wanted);
}

void AdvancedColor::showColours(int control) {
  const bool isAutomatic = control == IDC_NATURAL_AUTOMATICALLY;
  for (const Choice& choice : kChoices) CheckDlgButton(choice.control, choice.control == control);
  // Marked along with natural, vivid or gray, as the head of their group. For 0 it stays empty
  // like the others, yet natural and vivid are enabled so that the user can pick one.
  CheckDlgButton(IDC_CHOOSE_COLOUR, control && !isAutomatic);
  enable({IDC_NATURAL, IDC_NATURAL_TEXT, IDC_VIVID, IDC_VIVID_TEXT}, !isAutomatic);
  enable({IDC_GRAY, IDC_GRAY_TEXT}, !isAutomatic && canPrintGray_);
}

void AdvancedColor::storeColours() {
  settings_.job.SetColorMode(colourMode_);
  settings_.layout.SetColor(colour_);
  settings_.layout.SetWebSmoothing(smoothing_);
  // The paper settings keep a gray flag of their own, which has to follow the colour on each
  // store.
  settings_.paper.SetGrayscale(colour_ == DMCOLOR_MONOCHROME);
  // Comes last, so that conflicts are judged by the complete new choice and not by a mixture of
  // old and new values.
  settings_.ResolveConflicts();
}

// ---- sharpness and resolution -----------------------------------------------------------------------------------

void AdvancedColor::prepareSharpness() {
  constexpr int kSharpest = 10;
  setTexts(*this, kSharpnessTexts, font_);
  sharpnessName_.SetBold();
  slider_.SetRange(0, kSharpest);
  slider_.SetPageSize(1);
  slider_.SetLineSize(1);
  // The control keeps its position between 0 and 10. A stored 12 would show as 10, while
  // sharpness_ stays 12 until OnHScroll reads the slider.
  slider_.SetPos(sharpness_);
  // With automatic sharpening the slider is only shown; OK then writes back the value that was
  // loaded.
  enable({IDC_SHARPNESS, IDC_SOFT, IDC_SHARP}, !settings_.job.GetAutoImageSharpening());
}

void AdvancedColor::prepareResolution() {
  setTexts(*this, kResolutionTexts, font_);
  resolutionName_.SetBold();
  const bool isAllowed = allowsMaximumResolution(settings_);
  // Clears the copy before the box is drawn from it, so the box is empty and OK switches the
  // setting off. Until then the setting keeps its value.
  if (!isAllowed) hasMaximumResolution_ = 0;
  CheckDlgButton(IDC_MAXIMUM_RESOLUTION, hasMaximumResolution_ != 0);
  enable({IDC_MAXIMUM_RESOLUTION}, isAllowed);
}

// ---- the rest ---------------------------------------------------------------------------------------------------

void AdvancedColor::OnOK() {
  // A part that the product lacks is skipped, so its settings are not written from a dialog that
  // never showed them.
  if (isForColours_) storeColours();
  if (hasSharpness_) settings_.job.SetManualImageSharpeningValue(sharpness_);
  if (hasResolution_) settings_.job.SetClaimPrintMode(hasMaximumResolution_);
  // Only after everything is stored, because the window paints from the settings.
  settings_.window->redraw();
  EndDialog(IDOK);
}

BOOL AdvancedColor::OnEraseBkgnd(CDC* dc) {
  constexpr PageBackground::Separator kSeparator{.rise = 1, .endMargin = 13};
  PageBackground ground(*this, dc);
  // The same flags as in OnInitDialog decide here, so a hidden caption gets no line.
  if (hasSharpness_) ground.DrawCaptionSeparator(sharpnessName_, boldFont_.GetFont(), kSeparator);
  if (hasResolution_) ground.DrawCaptionSeparator(resolutionName_, boldFont_.GetFont(), kSeparator);
  return FALSE;
}

void AdvancedColor::OnHelp() {
  LaunchHelpTopic(settings_, IDH_COLOUR);
}
BOOL AdvancedColor::OnHelpInfo(HELPINFO* request) {
  // A control without an entry in kHelp leads to the general topic on colours.
  if (!showHelpOf(*request, kHelp, settings_)) OnHelp();
  return TRUE;
}
void AdvancedColor::OnContextMenu(CWnd* control, CPoint) {
  showHelpMenu(*control, kHelp, settings_, HELP_WM_HELP);
}

}  // namespace kiv
