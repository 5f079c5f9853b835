/*
 * Builds the entries of a sliding menu and opens what they stand for: dialogs that edit the shared
 * settings, the status program at a given topic, or two dialogs that get the printer's serial
 * number. The port, the paper detection and the product options decide which entries are enabled.
 * SetSettings has to be called before the entries are made, because makeEntries and the actions
 * use the pointer without a check.
 */
#include "ui/prefs/options/OptionsMenuDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/StatusProgram.h"
#include "ui/prefs/options/AdvancedColor.h"
#include "ui/prefs/options/AutoMediaDlg.h"
#include "ui/prefs/options/BookletOptionsDlg.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/util/dialogs/VersionDlg.h"
#include "ui/util/dialogs/WVTOptionsDlg.h"

namespace kiv {

std::vector<SlidingMenu::Entry> OptionsMenuDlg::makeEntries() {
  QnlProduct& product = preferences().product;
  // A port that was never seen disables the three entries that start the status program.
  const bool answers = settings_->portType != PORTINFO::kNeverSeen, seesPaper = settings_->canDetectMedia();
  const bool calibrates = product.getNumber("IDO_PAPERCALIBRATIONOPTIONS") != 0;
  const int ink = product.CompareSetting("IDO_ORDER_INKCART_BUTTONS_OPTION", 1) ? StatusTopic::kInkOrder
                                                                                : StatusTopic::kSupplies;
  // The entry stays in the list below, where the same flag also disables it.
  if (!calibrates) GetDlgItem(IDC_DETECTION_ITEM)->ShowWindow(SW_HIDE);

  // The inner function copies topic because it runs when an entry is clicked, long after
  // makeEntries and its variables are gone.
  auto ask = [this](int topic) { return [this, topic] { startStatusProgram(*settings_, topic); }; };
  return {{.control = IDC_COLOUR_ITEM,
           .text = getText(TXT_COLOUR_ITEM),
           .run = [this] { AdvancedColor(*settings_).DoModal(); }},
          {.control = IDC_BOOKLET_ITEM,
           .text = getText(TXT_BOOKLET_ITEM),
           .run = [this] { BookletOptionsDlg(*settings_).DoModal(); },
           .isEnabled = seesPaper},
          {.control = IDC_PROBLEM_ITEM,
           .text = getText(TXT_PROBLEM_ITEM),
           .run = ask(StatusTopic::kTroubleshooting),
           .isEnabled = answers},
          {.control = IDC_INK_ITEM, .text = getText(TXT_INK_ITEM), .run = ask(ink), .isEnabled = answers},
          {.control = IDC_STATUS_ITEM,
           .text = getText(TXT_STATUS_ITEM),
           .run = ask(StatusTopic::kHome),
           .isEnabled = answers},
          {.control = IDC_JOB_WINDOW_ITEM,
           .text = getText(TXT_JOB_WINDOW_ITEM),
           .run = [this] { openJobWindowOptions(); }},
          {.control = IDC_VERSION_ITEM, .text = getText(TXT_VERSION_ITEM), .run = [this] { openVersions(); }},
          {.control = IDC_DETECTION_ITEM,
           .text = getText(TXT_DETECTION_ITEM),
           .run = [this] { AutoMediaDlg(*settings_).DoModal(); },
           .isEnabled = seesPaper && calibrates}};
}

void OptionsMenuDlg::openJobWindowOptions() {
  WVTOptionsDlg options;
  options.Init(settings_->serialNumber);
  // Init and InitModal both supply the dialog with its data, so they come before DoModal, which
  // returns only when it is closed.
  options.InitModal(settings_->GetFriendlyName(), settings_->moduleFolder);
  options.DoModal();
}

void OptionsMenuDlg::openVersions() {
  VersionDlg versions;
  versions.Init(settings_->serialNumber);
  versions.DoModal();
}

/// Between settings, the status program, and the rest.
void OptionsMenuDlg::drawOn(CDC& dc) {
  // Both pairs are neighbours in makeEntries; an entry put between two of them needs the line
  // moved.
  drawLineBetween(dc, IDC_BOOKLET_ITEM, IDC_PROBLEM_ITEM);
  drawLineBetween(dc, IDC_JOB_WINDOW_ITEM, IDC_VERSION_ITEM);
}

}  // namespace kiv
