#include "ui/prefs/options/OptionsMenuDlg.h"

#include "ui/prefs/Preferences.h"
#include "ui/prefs/StatusProgram.h"
#include "ui/prefs/options/AdvancedColor.h"
#include "ui/prefs/options/AutoMediaDlg.h"
#include "ui/prefs/options/BookletOptionsDlg.h"
#include "ui/prefs/resources/resource.h"
#include "ui/util/dialogs/VersionDlg.h"
#include "ui/util/dialogs/WVTOptionsDlg.h"

namespace kiv {

std::vector<SlidingMenu::Entry> OptionsMenuDlg::makeEntries() {
  disableByPort();
  auto ask = [this](int topic) { return [this, topic] { startStatusProgram(*settings_, topic); }; };
  const bool ordersInk = preferences().product.CompareSetting("IDO_ORDER_INKCART_BUTTONS_OPTION", 1);
  return {{IDC_COLOUR_ITEM, getText(417), [this] { AdvancedColor(*settings_).DoModal(); }},
          {IDC_BOOKLET_ITEM, getText(439), [this] { BookletOptionsDlg(*settings_).DoModal(); }},
          {IDC_PROBLEM_ITEM, getText(48), ask(102)},
          {IDC_INK_ITEM, getText(49), ask(ordersInk ? 700 : 203)},
          {IDC_STATUS_ITEM, getText(50), ask(100)},
          {IDC_JOB_WINDOW_ITEM, getText(419), [this] { openJobWindowOptions(); }},
          {IDC_VERSION_ITEM, getText(55), [this] { openVersions(); }},
          {.control = IDC_DETECTION_ITEM,
           .text = getText(438),
           .run = [this] { AutoMediaDlg(*settings_).DoModal(); },
           .isInColumn = false}};
}

void OptionsMenuDlg::disableByPort() {
  constexpr DWORD kNoAnswers = 10;
  auto disable = [this](std::initializer_list<int> items) {
    for (int item : items) GetDlgItem(item)->EnableWindow(FALSE);
  };
  if (!settings_->canDetectMedia()) disable({IDC_BOOKLET_ITEM, IDC_DETECTION_ITEM});
  if (settings_->portType == kNoAnswers) disable({IDC_PROBLEM_ITEM, IDC_INK_ITEM, IDC_STATUS_ITEM});
  if (!preferences().product.getNumber("IDO_PAPERCALIBRATIONOPTIONS")) {
    disable({IDC_DETECTION_ITEM});
    GetDlgItem(IDC_DETECTION_ITEM)->ShowWindow(SW_HIDE);
  }
}

void OptionsMenuDlg::openJobWindowOptions() {
  WVTOptionsDlg options;
  options.Init(settings_->serialNumber);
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
  constexpr int kFrame = 4;
  CRect area;
  GetClientRect(area);
  auto separate = [&](int above, int below) {
    const int y = (getPlace(above).bottom + getPlace(below).top) / 2;
    dc.FillSolidRect(kFrame, y, area.Width() - 2 * kFrame, 1, GetSysColor(COLOR_BTNSHADOW));
  };
  separate(IDC_BOOKLET_ITEM, IDC_PROBLEM_ITEM);
  separate(IDC_JOB_WINDOW_ITEM, IDC_VERSION_ITEM);
}

}  // namespace kiv
