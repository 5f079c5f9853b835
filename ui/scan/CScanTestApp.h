#pragma once
#include <afxwin.h>

namespace kiv {

/// What the main window does first, by the command line.
enum class StartCode {
  kNothing = 0,
  kMinimized = 3,
  kMinimizedToo = 4,  // for the second of two buttons
  kAskPanel = 5,
  kSendToFile = 38,
  kSendToEmail = 39,
};
StartCode ParseStartCode(const CString& arguments);

/// Whatever way the program ends, it calls ExitInstance once before.
class CScanTestApp : public CWinApp {
public:
  CScanTestApp() : CWinApp("Tultest") {}

  /// FALSE once the main window is closed, or when there is nothing to work with.
  BOOL InitInstance() override;
  /// Gives all back that the scan core made.
  int ExitInstance() override;
  /// Ends the program at once.
  [[noreturn]] void ExitNow();

  CString arguments;

private:
  bool bindScanCore();
};

CScanTestApp& theApp();

}  // namespace kiv
