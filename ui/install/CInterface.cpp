#include "ui/install/CInterface.h"

#include "ui/install/ProgressDlg.h"

namespace kiv {

std::unique_ptr<CInterface> installation;

static constexpr char kWindowClass[] = "QnlGUIInstall";

CInterface::CInterface() {
  spy.OutputData("INS DLL CInterface c'tor called via Initialize()");
}

CInterface::~CInterface() {
  spy.OutputData("INS DLL CInterface d'tor called via Terminate()");
  runProgress(dialog::kClose, 0);
  if (texts_) UnregisterClassA(kWindowClass, texts_.handle());
  AfxSetResourceHandle(AfxGetInstanceHandle());
}

bool CInterface::initialize() {
  spy.OutputData("INS Initialize");
  if (!loadTexts()) return false;
  loadPictures();
  AfxSetResourceHandle(texts_.handle());
  return true;
}

bool CInterface::loadTexts() {
  if (texts_) return true;
  texts_ = OutsideLibrary("vrkbinsr.dll");
  if (!texts_) {
    MessageBoxA(nullptr, "INS Res DLL not loaded", "ERROR", MB_OK);
    return false;
  }
  WNDCLASSA dialog;
  if (GetClassInfoA(texts_.handle(), "#32770", &dialog)) {
    dialog.hInstance = texts_.handle();
    dialog.lpszClassName = kWindowClass;
    RegisterClassA(&dialog);
  }
  return true;
}

/// A module without code is looked through like any other once it is in the chain.
void CInterface::loadPictures() {
  if (pictures_) return;
  pictures_ = OutsideLibrary("vrkbinsb.dll");
  if (!pictures_) {
    MessageBoxA(nullptr, "INS Bitmap DLL not loaded", "ERROR", MB_OK);
    return;
  }
  new CDynLinkLibrary(pictures_.handle());  // the chain keeps it
  if (auto initialize = pictures_.find<void()>("InitResourceChain")) initialize();
}

int CInterface::MakeCallback(dialog::Callback* callback, int question, void* item, int number) {
  if (!callback) return 0;
  spy.OutputData("Making the callback from the Interface");
  const int answer = callback(question, item, number);
  spy.OutputData("The callback returned:");
  spy.OutputData(answer);
  return answer;
}

// ---- progress -----------------------------------------------------------------------------------------------

HWND CInterface::runProgress(int action, int type) {
  switch (action) {
    case dialog::kShow:
      return showProgress(type);
    case dialog::kUpdate:
      if (!progress_) return nullptr;
      spy.trace("INS Progress(PROGRESS_UPDATE - %s dlg)", progress_->name());
      progress_->advance();
      return progress_->bringUp();
    case dialog::kClose:
      if (!progress_) return nullptr;
      spy.trace("INS Progress(PROGRESS_CLOSE - %s dlg)", progress_->name());
      progress_->DestroyWindow();
      return nullptr;
  }
  spy.OutputData("INS Progress(unrecognized ActionType)");
  spy.OutputData("ActionType = ");
  spy.OutputData(action);
  return nullptr;
}

HWND CInterface::showProgress(int type) {
  if (progress_) {
    spy.trace("INS Progress(SHOW - Already Showing %s Progress Dlg)", progress_->name());
    return *progress_;
  }
  progress_ = ProgressDlg::open(type, progress_);
  if (!progress_) return nullptr;
  spy.trace("INS Progress(SHOW - %s dlg)", progress_->name());
  return progress_->bringUp();
}

}  // namespace kiv
