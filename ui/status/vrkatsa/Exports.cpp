// What the printer's status program calls, all on one thread.

#include "framework/base/Exception.h"
#include "ui/status/centre/CTSATabDlg.h"

BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  return AfxDllMain(reason);
}

namespace kiv {
namespace {

/// It has no behaviour of its own.
class CTSAApp : public CWinApp {
} application;

/// Every export runs in this module's own state, and lets nothing out: then the answer is 0.
template <class Work>
int run(const char* name, Work work) {
  int answer = 0;
  guard([&] {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    shared().spy.OutputData(name);
    answer = work();
  });
  return answer;
}

}  // namespace

extern "C" {

__declspec(dllexport) int TSAInit(const char* printer, int topic, STATUSINFO* status, PORTINFO* port,
                                  TSACallback* callback) {
  return run("TSAInit", [&] {
    if (CTSATabDlg* earlier = CTSATabDlg::current()) earlier->end();
    return (new CTSATabDlg)->Init(printer, topic, status, port, callback);  // it goes when it ends
  });
}

__declspec(dllexport) int TSADisplayTopic(int, STATUSINFO*) {
  return run("TSADisplayTopic", [] { return 0; });
}

__declspec(dllexport) int TSAChangeCart(const char*, int, STATUSINFO*, PORTINFO*, TSACallback*) {
  return run("TSAChangeCart", [] { return 0; });
}

__declspec(dllexport) int TSAUpdateStatus(STATUSINFO*) {
  return run("TSAUpdateStatus", [] { return CTSATabDlg::current() != nullptr; });
}

__declspec(dllexport) int TSAChoosePrinter(char*) {
  return run("TSAChoosePrinter", [] { return 0; });
}

/// For the keys of the centre's windows. It comes with every message, so it is not logged.
__declspec(dllexport) BOOL TSAFilterDllMsg(MSG* message) {
  BOOL isHandled = FALSE;
  guard([&] {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    isHandled = AfxGetThread()->PreTranslateMessage(message);
  });
  return isHandled;
}

__declspec(dllexport) int TSATerminateNow() {
  return run("TSATerminateNow", [] {
    if (CTSATabDlg* centre = CTSATabDlg::current()) centre->end();
    StatusLibrary::letPicturesGo();
    return 1;
  });
}

}  // extern "C"

}  // namespace kiv
