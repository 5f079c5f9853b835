/*
 * Starts the scan program, binds it to the scan core's library and takes it down again. WinMain
 * keeps the command line and hands over to MFC, which runs InitInstance and then ExitInstance.
 * bindScanCore has to succeed before the scanners can be counted, because it fills the pointers in
 * the shared application() state. The main window runs as a modal dialog within InitInstance, so
 * the program's work is over when that returns.
 */
#include "ui/scan/CScanTestApp.h"

#include "ui/scan/ApplicationState.h"
#include "ui/scan/CScanTestDlg.h"
#include "ui/scan/ScannerQuestion.h"

namespace kiv {
namespace {

constexpr char kNotLoaded[] = "Error loading *scw.dll";

CScanTestApp application_;

template <class Function>
Function* findFunction(const char* name) {
  return reinterpret_cast<Function*>(GetProcAddress(application().module, name));
}

template <class Object>
void destroy(const char* name, Object*& object) {
  // The pointer becomes null even when the library has no such function, so a second call does
  // nothing.
  auto function = findFunction<void(Object*)>(name);
  if (object && function) function(object);
  object = nullptr;
}

/// The file's name; empty when there is none beside the program.
CString findScanCore() {
  char path[MAX_PATH] = "";
  GetModuleFileNameA(nullptr, path, sizeof path);
  const CString program = path;
  WIN32_FIND_DATAA found;
  // Keeps the path up to and including its last backslash: C:\Scan\a.exe gives C:\Scan\*scw.dll.
  // Only the first match counts, and the answer is its bare name without the directory.
  const HANDLE search = FindFirstFileA(program.Left(program.ReverseFind('\\') + 1) + "*scw.dll", &found);
  if (search == INVALID_HANDLE_VALUE) return "";
  FindClose(search);
  return found.cFileName;
}

}  // namespace

CScanTestApp& theApp() {
  return application_;
}

// The codes must match the whole command line, except -104, which may stand anywhere in it: "x
// -104" gives kAskPanel, but "x -102" gives kNothing.
StartCode ParseStartCode(const CString& arguments) {
  if (arguments == "-102") return StartCode::kMinimized;
  if (arguments == "-103") return StartCode::kMinimizedToo;
  if (arguments.Find("-104") >= 0) return StartCode::kAskPanel;
  if (arguments == "-105") return StartCode::kSendToEmail;
  if (arguments == "-106") return StartCode::kSendToFile;
  return StartCode::kNothing;
}

BOOL CScanTestApp::InitInstance() {
  if (!bindScanCore()) return FALSE;
  int32_t scanners = 0;
  // Without a buffer for records the call only counts.
  application().scanCore->getDevices(application().scanSettings, nullptr, &scanners);
  if (scanners == 0) {
    AfxMessageBox("There are no devices attached!");
    return FALSE;
  }
  CScanTestDlg window(ParseStartCode(arguments));
  m_pMainWnd = &window;
  window.DoModal();
  // The window is a local object, so MFC must not find a pointer to it after this function. FALSE
  // then keeps MFC from starting a message loop of its own.
  m_pMainWnd = nullptr;
  return FALSE;
}

bool CScanTestApp::bindScanCore() {
  const CString name = findScanCore();
  if (name.IsEmpty()) {
    AfxMessageBox("Cannot find *scw.dll");
    return false;
  }
  ApplicationState& state = application();
  state.module = LoadLibraryA(name);
  const auto createCore = findFunction<ScanCore*()>("CreateScanCoreInstance");
  const auto createImgInfo = findFunction<ImgInfo*()>("CreateImgInfoInstance");
  const auto createScanInfo = findFunction<ScanInfo*()>("CreateScanInfoInstance");
  const auto createSendInfo = findFunction<SCSendInfo*()>("CreateSCSendInfoInstance");
  // Checked before anything is created, so that no object is made without a function to give it
  // back. These pointers only prove that the functions exist; destroy() looks them up again with
  // their real parameter.
  const bool canDestroy =
      findFunction<void()>("DestroyScanCoreInstance") && findFunction<void()>("DestroyImgInfoInstance") &&
      findFunction<void()>("DestroyScanInfoInstance") && findFunction<void()>("DestroySCSendInfoInstance");
  if (createCore && createImgInfo && createScanInfo && createSendInfo && canDestroy) {
    state.scanCore = createCore();
    state.imageSettings = createImgInfo();
    state.scanSettings = createScanInfo();
    state.sendSettings = createSendInfo();
  }
  // Catches a missing function as well as a create function that answers null. For the former it
  // relies on the pointers being null beforehand.
  if (state.scanCore && state.imageSettings && state.scanSettings && state.sendSettings) return true;
  AfxMessageBox(kNotLoaded);
  return false;
}

int CScanTestApp::ExitInstance() {
  ApplicationState& state = application();
  state.currentImage.reset();
  state.canvas.close();
  if (isStatusAsked()) return 0;  // the scan core goes with the process
  if (state.module) {
    // The destroying functions lie in the library, so it can be unloaded only after them.
    destroy("DestroyScanCoreInstance", state.scanCore);
    destroy("DestroyImgInfoInstance", state.imageSettings);
    destroy("DestroyScanInfoInstance", state.scanSettings);
    destroy("DestroySCSendInfoInstance", state.sendSettings);
    FreeLibrary(std::exchange(state.module, nullptr));
  } else {
    AfxMessageBox(kNotLoaded);
  }
  return 0;
}

void CScanTestApp::ExitNow() {
  // ExitProcess does not return to MFC, which would otherwise call ExitInstance.
  ExitProcess(static_cast<UINT>(ExitInstance()));
}

}  // namespace kiv

int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR arguments, int) {
  kiv::theApp().arguments = arguments;
  return AfxWinMain();
}
