/*
 * Runs a thread's message loop and ties the application object to its module's state. The CWinApp
 * constructor enters the object in the state it is given, and the functions below reach it again
 * through AfxGetApp. A program comes in by AfxWinMain and a DLL by AfxDllMain; both make their
 * module's state current before they look for the application, since the lookup depends on it.
 */
#include "platform/include/afxwin/thread.h"

#include <algorithm>
#include <string>

#include "platform/base/Immortal.h"
#include "platform/gui/classes/ModuleState.h"

IMPLEMENT_DYNAMIC(CWinThread, CCmdTarget)
IMPLEMENT_DYNAMIC(CWinApp, CWinThread)

int CWinThread::Run() {
  // Taken before the loop: a thread that starts with a main window stops once m_pMainWnd becomes
  // null, which CWnd::OnNcDestroy sees to. One that starts without runs on until WM_QUIT or an
  // error of GetMessageA.
  bool hadWindow = m_pMainWnd != nullptr;
  MSG message{};
  while ((m_pMainWnd || !hadWindow) && GetMessageA(&message, nullptr, 0, 0) > 0) {
    if (PreTranslateMessage(&message)) continue;
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  // When the loop ends because the main window went, this still holds the last message dispatched,
  // and the result is 0.
  return message.message == WM_QUIT ? static_cast<int>(message.wParam) : 0;
}

BOOL CWinThread::PreTranslateMessage(MSG* message) {
  return CWnd::WalkPreTranslateTree(nullptr, message);
}

CWinApp::CWinApp(LPCSTR name, AFX_MODULE_STATE* state) : CWinThread(state), m_pszAppName(name) {
  state->m_pCurrentWinApp = this;
}
CWinApp::~CWinApp() {
  m_pModuleState->m_pCurrentWinApp = nullptr;
}

HICON CWinApp::LoadIcon(UINT id) const {
  LPCSTR name = MAKEINTRESOURCEA(id);
  return ::LoadIconA(AfxFindResourceHandle(name, RT_GROUP_ICON), name);
}
HCURSOR CWinApp::LoadCursor(UINT id) const {
  LPCSTR name = MAKEINTRESOURCEA(id);
  return ::LoadCursorA(AfxFindResourceHandle(name, RT_GROUP_CURSOR), name);
}

void CWinApp::WinHelp(DWORD_PTR data, UINT command) {
  char module[MAX_PATH] = "";
  GetModuleFileNameA(AfxGetInstanceHandle(), module, sizeof module);
  std::string file = module;
  // rfind gives npos for a name without a dot, and min turns that into the end, so ".HLP" is
  // appended. "C:\app\tool.exe" becomes "C:\app\tool.HLP".
  file.replace(std::min(file.rfind('.'), file.size()), file.npos, ".HLP");
  ::WinHelpA(m_pMainWnd ? m_pMainWnd->m_hWnd : nullptr, m_pszHelpFilePath ? m_pszHelpFilePath : file.c_str(),
             command, data);
}

CWinThread* AfxGetThread() {
  CWinApp* app = AfxGetApp();
  // A module without an application gets one shared plain thread, so callers such as OnNcDestroy
  // can use the result without a null test.
  return app ? app : &platform::immortal<CWinThread>();
}

BOOL AfxDllMain(DWORD reason, AFX_MODULE_STATE* state) {
  AFX_MANAGE_STATE(state);
  CWinApp* app = AfxGetApp();
  // The answer becomes DllMain's own: FALSE from InitInstance makes the loading of the DLL fail.
  if (app && reason == DLL_PROCESS_ATTACH) return app->InitInstance();
  if (app && reason == DLL_PROCESS_DETACH) app->ExitInstance();
  return TRUE;
}

int AfxWinMain(AFX_MODULE_STATE* state) {
  setProgramState(state);
  AFX_MANAGE_STATE(state);
  CWinThread* app = AfxGetThread();
  // A FALSE from InitInstance skips the loop, but ExitInstance still runs and gives the exit code.
  if (app->InitInstance()) app->Run();
  return app->ExitInstance();
}

int AfxMessageBox(LPCSTR text, UINT type, UINT) {
  CWinApp* app = AfxGetApp();
  CWnd* owner = CWnd::GetSafeOwner();
  return MessageBoxA(owner ? owner->m_hWnd : nullptr, text, app ? app->m_pszAppName : nullptr, type);
}
int AfxMessageBox(UINT textId, UINT type, UINT helpId) {
  CString text;
  text.LoadString(textId);
  return AfxMessageBox(text, type, helpId);
}

CWaitCursor::CWaitCursor() : before_(SetCursor(LoadCursorA(nullptr, IDC_WAIT))) {}
CWaitCursor::~CWaitCursor() {
  SetCursor(before_);
}
void CWaitCursor::Restore() {
  SetCursor(LoadCursorA(nullptr, IDC_WAIT));
}
