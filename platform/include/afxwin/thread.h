#pragma once
// Threads with windows, and the application object that each program and module with windows has once:
//
//   class PortsApp : public CWinApp { BOOL InitInstance() override; } theApp;
//
//   BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) { return AfxDllMain(reason); }            in a module
//   int WINAPI WinMain(HINSTANCE, HINSTANCE, LPSTR, int) { return AfxWinMain(); }                    in a program

#include "window.h"

class AFX_CLASS CWinThread : public CCmdTarget {
  DECLARE_DYNAMIC(CWinThread)
public:
  explicit CWinThread(AFX_MODULE_STATE* state = AfxGetModuleState()) : CCmdTarget(state) {}

  /// FALSE ends it.
  virtual BOOL InitInstance() { return FALSE; }
  /// Handles messages until WM_QUIT, or until the main window is gone.
  virtual int Run();
  virtual int ExitInstance() { return 0; }
  /// Loops of others offer each message here before they dispatch it.
  virtual BOOL PreTranslateMessage(MSG* message);

  CWnd* m_pMainWnd = nullptr;
};

class AFX_CLASS CWinApp : public CWinThread {
  DECLARE_DYNAMIC(CWinApp)
public:
  /// Enters itself into the state of the module that it lies in.
  explicit CWinApp(LPCSTR name = nullptr, AFX_MODULE_STATE* state = AfxGetStaticModuleState());
  ~CWinApp() override;

  BOOL InitInstance() override { return TRUE; }
  HICON LoadIcon(UINT id) const;
  HCURSOR LoadCursor(UINT id) const;
  HCURSOR LoadStandardCursor(LPCSTR name) const { return ::LoadCursorA(nullptr, name); }
  /// Shows a topic of the help file, before the main window.
  virtual void WinHelp(DWORD_PTR data, UINT command = HELP_CONTEXT);

  const LPCSTR m_pszAppName;
  LPCSTR m_pszHelpFilePath = nullptr;  // null: beside the module, with the same name and .HLP
};

inline CWinApp* AfxGetApp() {
  return AfxGetModuleState()->m_pCurrentWinApp;
}
/// The application object of the current state; without one an object that does the same for messages.
AFX_CLASS CWinThread* AfxGetThread();
inline CWnd* AfxGetMainWnd() {
  return AfxGetThread()->m_pMainWnd;
}

/// Runs the module's InitInstance, whose FALSE refuses the load, and its ExitInstance.
AFX_CLASS BOOL AfxDllMain(DWORD reason, AFX_MODULE_STATE* state = AfxGetStaticModuleState());
/// Runs the program's application object; answers the exit code.
AFX_CLASS int AfxWinMain(AFX_MODULE_STATE* state = AfxGetStaticModuleState());

/// Its owner is this thread's active window.
AFX_CLASS int AfxMessageBox(LPCSTR text, UINT type = MB_OK, UINT helpId = 0);
AFX_CLASS int AfxMessageBox(UINT textId, UINT type = MB_OK, UINT helpId = 0);

/// The pointer is an hourglass until the scope ends.
class AFX_CLASS CWaitCursor {
public:
  CWaitCursor();
  ~CWaitCursor();
  CWaitCursor(const CWaitCursor&) = delete;
  /// After a message box or another window has changed it.
  void Restore();

private:
  const HCURSOR before_;
};
