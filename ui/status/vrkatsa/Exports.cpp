// What the printer's status program calls, all on one thread.

#include "framework/base/Exception.h"
#include "ui/status/pages/MainWindow.h"

BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  return AfxDllMain(reason);
}

namespace kiv {
namespace {

/// It has no behaviour of its own.
class CTSAApp : public CWinApp {
} application;

/// Every export runs in this module's own state, logs what it is given and lets nothing out: then the answer is 0.
template <class Work, class... Value>
int run(Work work, const Value&... values) {
  int answer = 0;
  guard([&] {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    (shared().spy.OutputData(values), ...);
    answer = work();
  });
  return answer;
}

int init(const char* printer, int topic, const STATUSINFO* status, const PORTINFO* port,
         TSACallback* callback) {
  if (CTSATabDlg* earlier = CTSATabDlg::current()) {
    const CString line('!', 42);
    if (earlier->mainWindow())
      for (const CString& entry : {line, CString("TSAInit called when we are already running"), line})
        shared().spy.OutputData(entry.GetString());
    earlier->end();
  }
  return CTSATabDlg::begin().Init(printer, topic, status, port, callback);
}

/// Besides these windows nobody opens another one: the host begins a new centre then.
constexpr std::initializer_list<int> kReminders{kMainWindow, kCalibration, kRegistrationReminder,
                                                kParticipationReminder, kParticipationChoice};

int displayTopic(int topic, STATUSINFO* status) {
  CTSATabDlg* centre = CTSATabDlg::current();
  if (!centre) return 0;
  if (MainWindow* window = centre->mainWindow()) {
    window->bringToFront();
    centre->OnUpdate(topic, status);
    return 1;
  }
  if (!centre->isAnyOpenBut(kReminders)) return 0;
  if (topic) centre->InitAgain(topic, status);
  return 1;
}

}  // namespace

extern "C" {

__declspec(dllexport) int TSAInit(const char* printer, int topic, STATUSINFO* status, PORTINFO* port,
                                  TSACallback* callback) {
  return run([&] { return init(printer, topic, status, port, callback); }, "TSAInit", printer, topic, status,
             port);
}

__declspec(dllexport) int TSADisplayTopic(int topic, STATUSINFO* status) {
  return run([&] { return displayTopic(topic, status); }, "TSADisplayTopic", topic, status);
}

/// Whatever the topic, it is the wizard for a new cartridge.
__declspec(dllexport) int TSAChangeCart(const char* printer, int topic, STATUSINFO* status, PORTINFO* port,
                                        TSACallback* callback) {
  constexpr int kCartridgeChanged = 405;
  return run(
      [&] {
        CTSATabDlg* centre = CTSATabDlg::current();
        if (!centre) return init(printer, kCartridgeChanged, status, port, callback);
        if (!centre->mainWindow() && !centre->isAnyOpenBut({kParticipationChoice})) return 0;
        return displayTopic(kCartridgeChanged, status);
      },
      "TSAChangeCart", printer, topic, status, port);
}

__declspec(dllexport) int TSAUpdateStatus(STATUSINFO* status) {
  return run(
      [&] {
        CTSATabDlg* centre = CTSATabDlg::current();
        if (centre) centre->OnUpdate(CTSATabDlg::kOnlyStatus, status);
        return centre != nullptr;
      },
      "TSAUpdateStatus", status);
}

__declspec(dllexport) int TSAChoosePrinter(char* printers) {
  return run(
      [&] {
        if (CTSATabDlg::current()) {
          shared().spy.OutputData("TSA already opened");
          return 0;
        }
        shared().spy.OutputData("TSA NOT already opened");
        return CTSATabDlg::begin().ChoosePrinter(printers);
      },
      "TSAChoosePrinter", "...should only display the first printer name...", printers);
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
  return run(
      [] {
        if (CTSATabDlg* centre = CTSATabDlg::current()) centre->end();
        StatusLibrary::letPicturesGo();
        return 1;
      },
      "TSATerminateNow");
}

}  // extern "C"

}  // namespace kiv
