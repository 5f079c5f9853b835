// What the spooler and the print monitor call. Inkjet products have no dialogs for ports: their configuration utility
// runs in place of them.

#include <sysinfoapi.h>
#include <winsplp.h>

#include "framework/base/OsVersion.h"
#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Application.h"
#include "ui/ports/AddPortDlg.h"
#include "ui/ports/ConfigurePortDlg.h"
#include "ui/ports/ManifestUI.h"
#include "ui/ports/Messages.h"
#include "ui/ports/PortMonitor.h"
#include "ui/ports/PortsApp.h"
#include "ui/ports/SharedClient.h"
#include "ui/ports/XcvHandle.h"

// MFC gets the notification first, and its answer is what Windows sees. On unload the logger goes
// before Localize, the reverse of the order in which initialize() makes them.
BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  BOOL answer = AfxDllMain(reason);
  if (reason == DLL_PROCESS_DETACH) {
    kiv::BasicLogger::destroyInstance();
    kiv::Localize::destroyInstance();
  }
  return answer;
}

namespace kiv {
namespace {

/// TRUE when the work answers 0; else its code becomes the last error, behind everything that might set another one.
template <class Work>
BOOL answer(Work work) {
  // An exception in the work comes back from guard() as a code. The module state is switched
  // inside the lambda: MFC then looks for resources in this library, and the caller's state is
  // back before the last error is set.
  int code = guard([&] {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    return work();
  });
  if (code == ERROR_SUCCESS) return TRUE;
  SetLastError(static_cast<DWORD>(code));
  return FALSE;
}

// The spooler may pass null, for instance for no server name, and a string cannot be built from a
// null pointer.
std::u16string textOf(LPCWSTR text) {
  return text ? text : u"";
}

int initialize() {
  int code = guard([] {
    Localize::createInstance(portsApp().getModule());
    BasicLogger::createInstance();
  });
  if (code != ERROR_SUCCESS) {
    // If Localize threw, the logger was not reached, so it is tried alone to let the failure be
    // logged. A second failure is dropped; the caller gets the first code.
    guard([] { BasicLogger::createInstance(); });
    log(category::kComClient, kLogDetail,
        [&] { return StringBuilder("InitializePrintMonitorUI(): exception dErrorCode_=") << code; });
  }
  return code;
}

bool isNativeX64() {
  SYSTEM_INFO system{};
  // A failure leaves the zeroed structure, and 0 stands for x86, so the answer is then false.
  // GetSystemInfo would not do: under WOW64 it describes the emulated processor.
  guard([&] {
    BasicDll<> kernel32("kernel32.dll");  // before Windows XP it lacks the function
    kernel32.getFunction<decltype(GetNativeSystemInfo)>("GetNativeSystemInfo")(&system);
  });
  return system.wProcessorArchitecture == PROCESSOR_ARCHITECTURE_AMD64;
}

/// False for a brand that has dialogs.
bool runConfigurationUtility() {
  const Localize& product = Localize::getInstance();
  if (product.isNonInkjetProduct()) return false;
  char directory[MAX_PATH] = "";
  GetSystemDirectoryA(directory, sizeof directory);
  // From C:\WINDOWS\system32 and a local id of vr__ this makes C:\WINDOWS\system32\vr__cfg. The
  // exit code is not looked at, but a utility that is not there ends the export with
  // ERROR_FILE_NOT_FOUND.
  Application(directory + ("\\" + product.getLocalId()) + "cfg").startAndWait();
  return true;
}

/// Which of a dialog's two templates: the older systems lack some of its settings.
template <class Dialog>
UINT chooseTemplate() {
  return OsVersion::getInstance().isWin9x() ? Dialog::kTemplateOf9x : Dialog::kTemplate;
}

int askForPort(HWND window) {
  ManifestUI manifest;
  auto client = SharedClient::acquire();
  AddPortDlg dialog(chooseTemplate<AddPortDlg>(), CWnd::GetSafeOwner(CWnd::FromHandle(window)));
  INT_PTR result = dialog.DoModal();
  if (result == -1) {
    // Read before the log call can change it. A zero must not go out, since answer() would take it
    // for success.
    int error = static_cast<int>(GetLastError());
    log(category::kPortMonitorUI, kLogDetail,
        [&] { return StringBuilder("addPortUi: could not start dialog, return=-1, error=") << error; });
    return error ? error : ERROR_INTERNAL_ERROR;
  }
  if (result == IDCANCEL) log(category::kPortMonitorUI, kLogDetail, "addPortUi: user cancelled");
  if (result == IDCANCEL || dialog.getErrorCode() != ERROR_SUCCESS) return ERROR_SUCCESS;

  // Reached only when the dialog was neither cancelled nor left with an error. The object outlives
  // its window, so the name can still be read from it.
  int code = PortMonitor::doAddPort(dialog.GetPortname());
  if (code == ERROR_SUCCESS) dialog.SetTEOJ();
  // A taken port is explained to the person here and then counts as success; other codes become
  // the caller's last error.
  if (code != ERROR_ALREADY_EXISTS) return code;
  showMessage(window, IDS_HAS_PORT, IDS_HAS_PORT_CAPTION, MB_OK);
  return ERROR_SUCCESS;
}

int showPort(HWND window, const std::string& portName) {
  ManifestUI manifest;
  auto client = SharedClient::acquire();
  ConfigurePortDlg(chooseTemplate<ConfigurePortDlg>(), portName, CWnd::GetSafeOwner(CWnd::FromHandle(window)))
      .DoModal();
  return ERROR_SUCCESS;
}

}  // namespace

extern "C" {

__declspec(dllexport) BOOL WINAPI addPortUi(LPCWSTR server, HWND window, LPCWSTR monitor, LPWSTR*) {
  return answer([&]() -> int {
    if (int code = initialize()) return code;
    TraceScope trace(category::kPortMonitorUI, "addPortUi");
    if (isNativeX64()) PortMonitor::fixAfxPointers();
    // Comes before the window check because the utility needs no window: an inkjet product
    // succeeds even with a null one.
    if (runConfigurationUtility()) return ERROR_SUCCESS;
    if (!window) return ERROR_INVALID_PARAMETER;
    // PortMonitor's commands find this handle through XcvHandle::getCurrent(), so it has to live
    // until askForPort() has sent AddPort.
    XcvHandle way(textOf(server), u"XcvMonitor", textOf(monitor));
    return askForPort(window);
  });
}

__declspec(dllexport) BOOL WINAPI configurePortUi(LPCWSTR server, HWND window, LPCWSTR port) {
  return answer([&]() -> int {
    initialize();
    std::string name = toNarrowString(textOf(port));
    TraceScope trace(category::kPortMonitorUI,
                     [&] { return StringBuilder("configurePortUi portname=") << name; });
    if (isNativeX64()) PortMonitor::fixAfxPointers();
    if (runConfigurationUtility()) return ERROR_SUCCESS;
    if (!window) return ERROR_INVALID_PARAMETER;
    XcvHandle way(textOf(server), u"XcvPort", textOf(port));
    return showPort(window, name);
  });
}

/// Asks nobody, whatever the brand. The spooler keeps a port that a printer uses.
__declspec(dllexport) BOOL WINAPI deletePortUi(LPCWSTR server, HWND window, LPCWSTR port) {
  return answer([&]() -> int {
    initialize();
    std::string name = toNarrowString(textOf(port));
    TraceScope trace(category::kPortMonitorUI,
                     [&] { return StringBuilder("deletePortUi, portName=") << name; });
    if (!window) return ERROR_INVALID_PARAMETER;
    XcvHandle way(textOf(server), u"XcvPort", textOf(port));
    return PortMonitor::doDeletePort(name);
  });
}

/// Null with the last error when the library cannot start.
__declspec(dllexport) MONITORUI* WINAPI InitializePrintMonitorUI() {
  // Static because the caller uses the pointer after the return; it holds until the library is
  // unloaded.
  static MONITORUI table{sizeof table, addPortUi, configurePortUi, deletePortUi};
  return answer(initialize) ? &table : nullptr;
}

}  // extern "C"

}  // namespace kiv
