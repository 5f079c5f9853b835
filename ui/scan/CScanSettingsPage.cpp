/*
 * Collects what a scan needs, such as the kind of scan, the device, colours, content, area and
 * crop. Changes of type, colours and content go to the shared scan settings at once, while
 * getColourMode reads the page itself. A status check turns the scanner's flags into texts and a
 * yes or no, waiting first if the lamp is warming. The page also sends the device a list of names
 * for its panel.
 */
#include "ui/scan/CScanSettingsPage.h"

#include <algorithm>

#include "ui/scan/ApplicationState.h"
#include "ui/scan/CScanTestDlg.h"
#include "ui/scan/DeviceNames.h"
#include "ui/scan/ScannerQuestion.h"
#include "ui/util/services/serveWindows.h"

namespace kiv {
namespace {

// The values are the places in the box of scan types, so both must keep the same order: kWia is 3,
// the fourth entry.
enum ScanType { kDefault, kDirect, kTwain, kWia, kVelmar };

/// What a scanner's flags say.
struct ScannerState {
  const char* status;
  bool isReady = false;
  bool isWarming = false;
  const char* feeder = nullptr;  // null: nothing about it
};

ScannerState describe(uint32_t flags) {
  if (flags & ScannerStatus::kOffline) return {"OFFLINE"};
  if (flags & ScannerStatus::kPowerSave) return {"POWERSAVE"};
  const bool isReady = flags & ScannerStatus::kReady;
  const bool isEmpty = flags & ScannerStatus::kFeederEmpty, isLoaded = flags & ScannerStatus::kFeederLoaded;
  // Warming counts only together with a word about the feeder; the warming flag alone ends as
  // ERROR.
  const bool isWarming = !isReady && flags & ScannerStatus::kWarming && (isEmpty || isLoaded);

  ScannerState state{isReady ? "READY" : "ERROR", isReady, isWarming};
  // Both at once come from devices in trouble: there is paper.
  if (isLoaded && (!isEmpty || (!isReady && !isWarming)))
    state.feeder = "Yes";
  else if (isEmpty)
    state.feeder = "No";
  auto fail = [&](const char* status) { state.status = status, state.isReady = false; };
  // A ready scanner that says anything about its feeder isn't called jammed: ready, loaded and
  // jammed still gives READY, unless it is busy or has an error.
  if (flags & ScannerStatus::kPaperJam && (!isReady || !state.feeder))
    fail("PAPER JAM");
  else if (isReady && flags & ScannerStatus::kBusy)
    fail("BUSY");
  else if (isReady && flags & ScannerStatus::kError)
    fail("ERROR");
  return state;
}

}  // namespace

BEGIN_MESSAGE_MAP(CScanSettingsPage, ScanPage)
  ON_CBN_SELCHANGE(IDC_SCAN_TYPE, &CScanSettingsPage::OnScanTypeChange)
  ON_CBN_SELCHANGE(IDC_SCAN_COLOURS, &CScanSettingsPage::OnColourModeChange)
  ON_CBN_SELCHANGE(IDC_CONTENT, &CScanSettingsPage::OnContentChange)
  ON_BN_CLICKED(IDC_SELECT_SOURCE, &CScanSettingsPage::OnSelectScanSource)
  ON_BN_CLICKED(IDC_CHECK_STATUS, &CScanSettingsPage::OnCheckStatus)
  ON_BN_CLICKED(IDC_ADD_NAME, &CScanSettingsPage::OnAddAppName)
  ON_BN_CLICKED(IDC_REMOVE_NAME, &CScanSettingsPage::OnRemoveAppName)
  ON_BN_CLICKED(IDC_SEND_NAMES, &CScanSettingsPage::OnSendAppList)
  ON_BN_CLICKED(IDC_MAGIC_CHOP, &CScanSettingsPage::OnMagicChop)
  ON_BN_CLICKED(IDC_AUTO_CROP, &CScanSettingsPage::OnAutoCrop)
  ON_BN_CLICKED(IDC_SCAN, &CScanSettingsPage::OnScan)
  ON_BN_CLICKED(IDC_PREVIEW, &CScanSettingsPage::OnPreview)
  ON_BN_CLICKED(IDC_SCAN_CANCEL, &CScanSettingsPage::ExitNow)
  ON_WM_HSCROLL()
END_MESSAGE_MAP()

void CScanSettingsPage::DoDataExchange(CDataExchange* exchange) {
  ScanPage::DoDataExchange(exchange);
  DDX_Control(exchange, IDC_APP_NAMES, names_);
  DDX_Control(exchange, IDC_TOLERANCE, tolerance_);
}

BOOL CScanSettingsPage::OnInitDialog() {
  ScanPage::OnInitDialog();
  CRect page;
  GetWindowRect(&page);
  canvasSize_ = canvasOf(page.Size());
  // Choosing an entry from code sends no CBN_SELCHANGE, so the handlers don't pass on the starting
  // choices; the settings get them here.
  constexpr int32_t kMode = ScanInfo::kColour, kContent = 0;
  application().scanSettings->setColourMode(&kMode);
  application().scanSettings->setContent(&kContent);

  offer(IDC_SCAN_TYPE, {"Default", "Direct Scan", "Twain ", "WIA", "Velmar"});
  offer(IDC_SCAN_COLOURS, {"Color (24 bits)", "Gray (8 bits)", "Black/White (1 bits)"});
  constexpr int k150 = 2;
  for (int box : {IDC_RESOLUTION_X, IDC_RESOLUTION_Y})
    offer(box, {"75", "100", "150", "300", "600", "1200", "2400", "4800", "9600", "19200"}, k150);
  offer(IDC_CONTENT, {"NoContent", "Text", "Photo", "Mixed", "Newspaper"});
  SetDlgItemText(IDC_SOURCE_NAME, QueryFirstDeviceName());
  replaceText(IDC_LEFT, "0");
  replaceText(IDC_TOP, "0");
  replaceText(IDC_WIDTH, "8.5");
  replaceText(IDC_HEIGHT, "11");
  SetDlgItemText(IDC_WARM_UP, "0");
  SetDlgItemText(IDC_FEEDER, "No");
  // Half of 244 puts the slider and its number at 122 to begin with.
  constexpr int kMostCharacters = 14, kMostTolerance = 244;
  SendDlgItemMessage(IDC_APP_NAME, EM_SETLIMITTEXT, kMostCharacters);
  showCodeType();
  tolerance_.SetRange(0, kMostTolerance, TRUE);
  tolerance_.SetPos(kMostTolerance / 2);
  SetDlgItemInt(IDC_TOLERANCE_VALUE, kMostTolerance / 2);
  check(IDC_AUTO_CROP, true);
  return TRUE;
}

// Compares the text with the entries offered in OnInitDialog, so both must be spelled alike, down
// to "1 bits". Anything else, an empty choice included, counts as colour.
int32_t CScanSettingsPage::getColourMode() const {
  const CString mode = getText(IDC_SCAN_COLOURS);
  return mode == "Gray (8 bits)"          ? ScanInfo::kGrey
         : mode == "Black/White (1 bits)" ? ScanInfo::kBlackAndWhite
                                          : ScanInfo::kColour;
}

void CScanSettingsPage::showArea(const ScanInfo::Area& area) {
  replaceText(IDC_LEFT, TextOfInches(area.x));
  replaceText(IDC_TOP, TextOfInches(area.y));
  replaceText(IDC_WIDTH, TextOfInches(area.width));
  replaceText(IDC_HEIGHT, TextOfInches(area.height));
}

// ---- scanner --------------------------------------------------------------------------------------------

CString CScanSettingsPage::QueryFirstDeviceName() {
  const std::vector<CString> names = queryDeviceNames("There are no devices attached!");
  return names.empty() ? CString() : names.front();
}

void CScanSettingsPage::showCodeType() {
  const int type = application().scanCore->getPanelCodeType(application().scanSettings);
  if (type == 0 || type == 1)
    SetDlgItemText(IDC_CODE_TYPE, type == 0 ? "EMEA" : "DBCS");
  else
    AfxMessageBox("Error in OP Panel Code type returned.");
}

void CScanSettingsPage::OnScanTypeChange() {
  const int32_t type = getChoice(IDC_SCAN_TYPE);
  ApplicationState& state = application();
  state.scanSettings->setScanType(&type);
  SetDlgItemText(IDC_SOURCE_NAME, "");
  if (type == kDefault) state.scanSettings->setDeviceName("");
  // With no buffer, the call serves only to count the devices of the type just set. More than one
  // leaves the field for the name empty until the person chooses.
  int32_t count = 0;
  state.scanCore->getDevices(state.scanSettings, nullptr, &count);
  if (count > 1) return chooser_.forget();  // the person has to choose again
  SetDlgItemText(IDC_SOURCE_NAME, QueryFirstDeviceName());
  state.scanSettings->setDeviceName(chooser_.getName());
}

void CScanSettingsPage::OnColourModeChange() {
  // In the order of the box's entries, since the chosen index picks the mode; a negative index,
  // for no choice, changes nothing.
  constexpr int32_t kModes[] = {ScanInfo::kColour, ScanInfo::kGrey, ScanInfo::kBlackAndWhite};
  const int chosen = getChoice(IDC_SCAN_COLOURS);
  if (chosen >= 0) application().scanSettings->setColourMode(&kModes[chosen]);
}

void CScanSettingsPage::OnContentChange() {
  const int32_t content = getChoice(IDC_CONTENT);
  if (content >= 0) application().scanSettings->setContent(&content);
}

void CScanSettingsPage::OnSelectScanSource() {
  if (chooser_.DoModal() != IDOK) return;
  SetDlgItemText(IDC_SOURCE_NAME, chooser_.getName());
  application().scanSettings->setDeviceName(chooser_.getName());
  const int type = getChoice(IDC_SCAN_TYPE);
  if (type == kDirect || type == kVelmar) showCodeType();
}

bool CScanSettingsPage::CheckScannerStatus() {
  ScannerStatus status = queryStatus();
  if (describe(status.flags).isWarming) status = waitForLamp(status);
  ScannerState state = describe(status.flags);
  // After the wait the lamp may still count as warming. With 0 seconds left it is taken as ready;
  // with 5 left, because the wait ran out or was broken off, the result is WARMING and false. In
  // all other states the seconds are set to 0 for display.
  if (state.isWarming) {
    state.isReady = status.warmUpSeconds == 0;
    state.status = state.isReady ? "READY" : "WARMING";
  } else {
    status.warmUpSeconds = 0;
  }
  // Null, as for an offline scanner, leaves the text from the last check in place.
  if (state.feeder) showText(IDC_FEEDER, state.feeder);
  showText(IDC_WARM_UP, std::to_string(status.warmUpSeconds).c_str());
  showText(IDC_STATUS, state.status);
  return state.isReady;
}

ScannerStatus CScanSettingsPage::waitForLamp(ScannerStatus status) {
  constexpr DWORD kPause = 1000, kMore = 10;
  const MainWindowDisabled disabled;
  // In milliseconds, 10 seconds beyond the scanner's own estimate: 30 gives 40000. The sum is done
  // in 64 bits, so that a large number of seconds doesn't overflow. The loop needs this bound
  // because each turn takes a fresh estimate, which might not fall.
  const ULONGLONG limit = (ULONGLONG{status.warmUpSeconds} + kMore) * 1000;
  const DWORD begin = GetTickCount();
  // Not null here: the caller has seen isWarming, which needs one of the feeder flags.
  showText(IDC_FEEDER, describe(status.flags).feeder);
  showText(IDC_STATUS, "WARMING");
  // The difference of two tick counts stays right when GetTickCount wraps after about 49.7 days,
  // as the subtraction is unsigned.
  while (status.warmUpSeconds > 0 && describe(status.flags).isWarming && GetTickCount() - begin < limit) {
    showText(IDC_WARM_UP, std::to_string(status.warmUpSeconds).c_str());
    if (!serveWindows(kPause)) break;
    status = queryStatus();
  }
  return status;
}

// ---- the names on the device's panel --------------------------------------------------------------------

void CScanSettingsPage::OnAddAppName() {
  const CString name = getText(IDC_APP_NAME);
  if (name.IsEmpty()) return;  // it would end the list for the device
  names_.AddString(name);
  SetDlgItemText(IDC_APP_NAME, "");
}

void CScanSettingsPage::OnRemoveAppName() {
  const int chosen = names_.GetCurSel();
  if (chosen >= 0) names_.DeleteString(static_cast<UINT>(chosen));
}

void CScanSettingsPage::OnSendAppList() {
  constexpr int kMostNames = 19;
  constexpr size_t kWorkArea = 320;
  if (names_.GetCount() < 1 || names_.GetCount() > kMostNames) {
    AfxMessageBox("Invalid number of App Names.");
  } else {
    // Each name is followed by a null character, and c_str adds one more, so an empty name ends
    // the list: AB and C become AB, null, C, null, null.
    std::string packed;
    for (int i = 0; i < names_.GetCount(); ++i) {
      CString name;
      names_.GetText(i, name);
      packed.append(name.GetString()).push_back('\0');
    }
    ApplicationState& state = application();
    BYTE workArea[kWorkArea] = {};
    state.scanCore->preparePanelList(state.scanSettings, workArea);
    state.scanCore->sendPanelList(state.scanSettings, atoi(getText(IDC_CODE_PAGE)), packed.c_str());
  }
  // The names go whether or not they were sent; after the message about their number they have to
  // be added again.
  names_.ResetContent();
}

// ---- crop -----------------------------------------------------------------------------------------------

void CScanSettingsPage::OnMagicChop() {
  // Unticking Magic Chop ticks Auto Crop, whereas unticking Auto Crop leaves both off. A click
  // never leaves both on.
  check(IDC_AUTO_CROP, !isChecked(IDC_MAGIC_CHOP));
}
void CScanSettingsPage::OnAutoCrop() {
  if (isChecked(IDC_AUTO_CROP)) check(IDC_MAGIC_CHOP, false);
}

void CScanSettingsPage::OnHScroll(UINT code, UINT position, CWnd* slider) {
  // getTolerance is asked instead of using position, which carries a value only for movements of
  // the thumb.
  SetDlgItemInt(IDC_TOLERANCE_VALUE, static_cast<UINT>(getTolerance()));
  ScanPage::OnHScroll(code, position, slider);
}

}  // namespace kiv
