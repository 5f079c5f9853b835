#include "ui/scan/CDataDirectorPage.h"

#include <fileapi.h>

#include "ui/scan/ApplicationState.h"
#include "ui/scan/Applications.h"
#include "ui/scan/CScanTestDlg.h"
#include "ui/scan/OpenDialog.h"
#include "ui/scan/RunScanCore.h"
#include "ui/scan/SaveDialog.h"

namespace kiv {

/// In the order in which they are served.
struct CDataDirectorPage::Destination {
  int box;
  SCSendInfo::Destination code;
  void (CDataDirectorPage::*prepare)() = nullptr;
  void (CDataDirectorPage::*complete)(bool isSent) = nullptr;
};

const CDataDirectorPage::Destination CDataDirectorPage::kDestinations[] = {
    {IDC_TO_PRINTER, SCSendInfo::kPrinter, &CDataDirectorPage::preparePrinter,
     &CDataDirectorPage::forgetFastPath},
    {IDC_TO_APPLICATION, SCSendInfo::kApplication, &CDataDirectorPage::prepareApplication,
     &CDataDirectorPage::forgetOcr},
    {IDC_TO_FILE, SCSendInfo::kFile, &CDataDirectorPage::prepareFile},
    {IDC_TO_EMAIL, SCSendInfo::kEmail},
    {IDC_TO_WALLPAPER, SCSendInfo::kWallpaper},
    {IDC_TO_CLIPBOARD, SCSendInfo::kClipboard},
};

BEGIN_MESSAGE_MAP(CDataDirectorPage, ScanPage)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_TO_PRINTER, IDC_TO_EMAIL, &CDataDirectorPage::OnDestination)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_TO_FILE, IDC_TO_FILE, &CDataDirectorPage::OnDestination)
  ON_CONTROL_RANGE(BN_CLICKED, IDC_TO_CLIPBOARD, IDC_TO_CLIPBOARD, &CDataDirectorPage::OnDestination)
  ON_CBN_SELCHANGE(IDC_APPLICATION, &CDataDirectorPage::OnApplicationChange)
  ON_BN_CLICKED(IDC_BROWSE_APPLICATION, &CDataDirectorPage::OnBrowseApplication)
  ON_BN_CLICKED(IDC_BROWSE_FILE, &CDataDirectorPage::OnBrowseFile)
  ON_BN_CLICKED(IDC_DIRECTOR_LOAD_IMAGE, &CDataDirectorPage::OnLoadImage)
  ON_BN_CLICKED(IDC_PRINTER_SETTINGS, &CDataDirectorPage::OnPrinterSettings)
  ON_BN_CLICKED(IDC_OUTPUT_SETTINGS, &CDataDirectorPage::OnOutputSettings)
  ON_BN_CLICKED(IDC_SEND, &CDataDirectorPage::OnSend)
  ON_BN_CLICKED(IDC_DIRECTOR_CANCEL, &CDataDirectorPage::ExitNow)
END_MESSAGE_MAP()

BOOL CDataDirectorPage::OnInitDialog() {
  ScanPage::OnInitDialog();
  check(IDC_TO_PRINTER, true);
  offer(IDC_APPLICATION, {}, -1);
  for (const PictureApplication& application : getApplications())
    SendDlgItemMessage(IDC_APPLICATION, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(application.name));
  SendDlgItemMessage(IDC_APPLICATION, CB_SETCURSEL, 0);
  replaceText(IDC_APPLICATION_PATH, "C:\\Program Files\\Internet Explorer\\IExplore.exe");
  offer(IDC_APPLICATION_TYPES, {"JPG"});
  offer(IDC_FILE_TYPE, {"JPG", "TIF", "PCX", "PNG", "BMP", "CMP", "PSD"});
  replaceText(IDC_FILE_NAME, "C:\\TultestTemp.jpg");
  return TRUE;
}

void CDataDirectorPage::sendToApplication() {
  check(IDC_TO_PRINTER, false);
  check(IDC_TO_APPLICATION, true);
}

void CDataDirectorPage::OnDestination(UINT box) {
  for (const Destination& destination : kDestinations)
    check(destination.box, destination.box == static_cast<int>(box));
}

void CDataDirectorPage::OnPrinterSettings() {
  main_.ShowPage(main_.printerSettings);
}
void CDataDirectorPage::OnOutputSettings() {
  main_.ShowPage(main_.outputSettings);
}

// ---- programs and files ---------------------------------------------------------------------------------

void CDataDirectorPage::OnApplicationChange() {
  const int chosen = getChoice(IDC_APPLICATION);
  if (chosen < 0) return;
  const PictureApplication& application = getApplications()[static_cast<size_t>(chosen)];
  const CString path = application.findPath();
  if (application.missing && GetFileAttributesA(path) == INVALID_FILE_ATTRIBUTES)
    AfxMessageBox(application.missing);
  replaceText(IDC_APPLICATION_PATH, path);
  SendDlgItemMessage(IDC_APPLICATION_TYPES, CB_RESETCONTENT);
  for (LPCSTR type : application.types)
    SendDlgItemMessage(IDC_APPLICATION_TYPES, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(type));
  SendDlgItemMessage(IDC_APPLICATION_TYPES, CB_SELECTSTRING, static_cast<WPARAM>(-1),
                     reinterpret_cast<LPARAM>(application.firstType));
  if (application.kind) kiv::application().sendSettings->setApplicationKind(&*application.kind);
}

void CDataDirectorPage::OnBrowseApplication() {
  CFileDialog dialog(TRUE, nullptr, ".exe", OFN_HIDEREADONLY | OFN_FILEMUSTEXIST, nullptr, this);
  if (dialog.DoModal() == IDOK) replaceText(IDC_APPLICATION_PATH, dialog.GetPathName());
}

void CDataDirectorPage::OnBrowseFile() {
  SaveDialog dialog(this, getText(IDC_FILE_NAME));
  if (dialog.DoModal() != IDOK) return;
  const CString path = dialog.GetPathName();
  const int dot = path.ReverseFind('.');
  const CString name = dot > path.ReverseFind('\\') ? path.Left(dot) : path;
  replaceText(IDC_FILE_NAME, name + "." + getText(IDC_FILE_TYPE).MakeLower());
}

void CDataDirectorPage::OnLoadImage() {
  const CString path = loadImage(this);
  if (!path.IsEmpty() && isChecked(IDC_USE_FILE)) replaceText(IDC_SOURCE_FILE, path);
}

// ---- sending --------------------------------------------------------------------------------------------

void CDataDirectorPage::OnSend() {
  const BusyButton busy(GetDlgItem(IDC_SEND));
  takeScanSettings();
  for (const Destination& destination : kDestinations) {
    if (!isChecked(destination.box)) continue;
    if (!runScanCore(ResultsOf::kSending, [&] { return send(destination); })) break;
  }
  if (application().currentImage) application().showCurrentImage();
}

void CDataDirectorPage::takeScanSettings() {
  const int32_t x = main_.scanSettings.getResolutionX(), y = main_.scanSettings.getResolutionY(),
                mode = main_.scanSettings.getColourMode();
  main_.scanSettings.takeArea();
  application().scanSettings->setResolution(&x, &y);
  application().scanSettings->setColourMode(&mode);
}

int CDataDirectorPage::send(const Destination& destination) {
  if (destination.prepare) (this->*destination.prepare)();
  const int result = acquire(destination.code);
  if (destination.complete) (this->*destination.complete)(result == 0);
  return result;
}

int CDataDirectorPage::acquire(SCSendInfo::Destination destination) {
  ApplicationState& state = application();
  auto ask = [&](HGLOBAL* image) {
    state.sendSettings->setDestination(destination);
    return state.scanCore->acquire(image, state.scanSettings, state.imageSettings, state.sendSettings);
  };
  const bool usesFile = isChecked(IDC_USE_FILE);
  if (state.currentImage && !usesFile) return ask(state.currentImage.address());

  state.sendSettings->setSourceFile(usesFile ? getText(IDC_SOURCE_FILE) : CString());
  Image sent;
  const int result = ask(sent.address());
  if (result == 0 && sent) {
    state.canvas.ClearCanvas();
    state.canvas.DrawImage(sent.get());
  }
  return result;
}

void CDataDirectorPage::preparePrinter() {
  application().sendSettings->setJobName(main_.printerSettings.getJobName());
  if (isChecked(IDC_FAST_PATH)) application().sendSettings->setFastPath(1);
}

void CDataDirectorPage::forgetFastPath(bool isSent) {
  application().sendSettings->setFastPath(0);
  if (isSent) check(IDC_FAST_PATH, false);
}

void CDataDirectorPage::prepareApplication() {
  constexpr int32_t kTextDpi = 300;
  ApplicationState& state = application();
  char path[MAX_PATH] = "";
  const CString wanted = getText(IDC_APPLICATION_PATH);
  const DWORD length = GetShortPathNameA(wanted, path, sizeof path);
  state.sendSettings->setApplicationPath(length > 0 && length < sizeof path ? path : wanted.GetString());

  // Letters are read from a picture that is not too coarse.
  const CString type = getText(IDC_APPLICATION_TYPES);
  const bool isText = type.CompareNoCase("RTF") == 0 || type.CompareNoCase("TXT") == 0;
  if (isText && main_.scanSettings.getResolutionX() < kTextDpi &&
      main_.scanSettings.getResolutionY() < kTextDpi)
    state.scanSettings->setResolution(&kTextDpi, &kTextDpi);
  if (isChecked(IDC_OCR)) state.sendSettings->setOcr(1);
}

void CDataDirectorPage::forgetOcr(bool isSent) {
  application().sendSettings->setOcr(0);
  if (isSent) check(IDC_OCR, false);
}

void CDataDirectorPage::prepareFile() {
  application().sendSettings->setFileName(getText(IDC_FILE_NAME));
}

}  // namespace kiv
