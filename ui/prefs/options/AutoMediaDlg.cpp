/*
 * Lets the user switch paper detection on or off and start a calibration. A click only notes that
 * something has changed and enables or disables the calibration button. OnOK then writes the
 * switch in both of its places, sets a matching media type and resolves conflicts.
 */
#include "ui/prefs/options/AutoMediaDlg.h"

#include "ui/prefs/Help.h"
#include "ui/prefs/Preferences.h"
#include "ui/prefs/StatusProgram.h"
#include "ui/prefs/model/SettingsChange.h"
#include "ui/prefs/quality/Media.h"
#include "ui/prefs/resources/help.h"
#include "ui/prefs/resources/resource.h"
#include "ui/prefs/resources/texts.h"
#include "ui/prefs/window/ControlText.h"

namespace kiv {

IMPLEMENT_DYNAMIC(AutoMediaDlg, CDialog)

BEGIN_MESSAGE_MAP(AutoMediaDlg, CDialog)
  ON_BN_CLICKED(IDC_DETECT, &AutoMediaDlg::OnDetect)
  ON_BN_CLICKED(IDC_CALIBRATE, &AutoMediaDlg::OnCalibrate)
  ON_BN_CLICKED(IDC_DETECTION_HELP, &AutoMediaDlg::OnHelp)
  ON_WM_HELPINFO()
END_MESSAGE_MAP()

void AutoMediaDlg::DoDataExchange(CDataExchange* exchange) {
  CDialog::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_DETECTION_TEXT, about_);
}

BOOL AutoMediaDlg::OnInitDialog() {
  CDialog::OnInitDialog();
  about_.SetWindowText(getText(TXT_DETECTION_TEXT));
  setFonts(*this, {IDC_DETECT, IDC_CALIBRATION_TEXT, IDC_CALIBRATE, IDOK, IDCANCEL, IDC_DETECTION_HELP},
           font_);
  // Either place may hold the switch. A printer that cannot detect paper shows an empty box even
  // if 1 is stored.
  const bool isOn = settings_.job.GetAutoMedia() == 1 || settings_.autoMedia == 1;
  CheckDlgButton(IDC_DETECT, isOn && settings_.canDetectMedia());
  GetDlgItem(IDC_DETECT)->EnableWindow(settings_.canDetectMedia());
  GetDlgItem(IDC_CALIBRATE)->EnableWindow(isTicked());
  return TRUE;
}

bool AutoMediaDlg::isTicked() const {
  return IsDlgButtonChecked(IDC_DETECT) != 0;
}

void AutoMediaDlg::OnDetect() {
  // Two clicks that end where they began count too: OK then still sets the media type.
  isChanged_ = true;
  GetDlgItem(IDC_CALIBRATE)->EnableWindow(isTicked());
}

void AutoMediaDlg::OnOK() {
  if (isChanged_) {
    // Must be made before the first setter, and its scope must close before UpdateTabButton shows
    // the settings.
    SettingsChange change(settings_);
    const bool isOn = isTicked();
    settings_.job.SetAutoMedia(isOn);
    settings_.autoMedia = isOn;
    settings_.paper.SetMediaType(isOn ? LCDEVMODE::kDetectedPaper : LCDEVMODE::kPlainPaper);
    settings_.ResolveConflicts();
  }
  settings_.window->UpdateTabButton();
  EndDialog(IDOK);
}

void AutoMediaDlg::OnCalibrate() {
  startStatusProgram(settings_, StatusTopic::kCalibration);
}
void AutoMediaDlg::OnHelp() {
  LaunchHelpTopic(settings_, IDH_DETECTION);
}

}  // namespace kiv
