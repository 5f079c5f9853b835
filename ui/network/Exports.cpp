// What the configuration utility calls, all on one thread.

#include <memory>

#include "framework/base/Exception.h"
#include "ui/network/PrintersDlg.h"

namespace kiv {
namespace {

CWinApp application;
std::unique_ptr<PrintersDlg> window;

/// Every export runs in this module's own state, and lets nothing out.
template <class Work>
LONG run(Work work) {
  return guard([&] {
    AFX_MANAGE_STATE(AfxGetStaticModuleState());
    work();
  });
}

template <class Work>
LONG tell(Work work) {
  return run([&] {
    if (window) work(*window);
  });
}

}  // namespace
}  // namespace kiv

/// A program whose first search fails frees the library without any further call.
BOOL APIENTRY DllMain(HINSTANCE, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_DETACH) kiv::run([] { kiv::window.reset(); });
  return AfxDllMain(reason);
}

namespace kiv {

extern "C" {

/// The first records come with CURefresh.
__declspec(dllexport) LONG
    CUInit(GuiPrinterRecord*, LONG, GuiSubnet*, LONG, BOOL isInstalling, GuiMessageHandler* handler) {
  return run([=] {
    window = std::make_unique<PrintersDlg>(isInstalling, handler);
    window->open();
  });
}

__declspec(dllexport) LONG CUFilterDllMsg(MSG* message) {
  BOOL isConsumed = FALSE;
  tell([&](PrintersDlg& dialog) { isConsumed = dialog.m_hWnd && IsDialogMessageA(dialog, message); });
  return isConsumed;
}

__declspec(dllexport) LONG CUUpdateStatus(BOOL isBusy) {
  return tell([=](PrintersDlg& dialog) { dialog.showBusy(isBusy); });
}

__declspec(dllexport) LONG
    CURefresh(GuiPrinterRecord* printers, LONG printerCount, GuiSubnet* subnets, LONG subnetCount) {
  return tell([=](PrintersDlg& dialog) {
    dialog.show(std::span(printers, printerCount), std::span(subnets, subnetCount));
  });
}

/// One of the window's own buttons may have asked for this, and returns into the object.
__declspec(dllexport) void CUTerminate() {
  tell([](PrintersDlg& dialog) { dialog.DestroyWindow(); });
}

}  // extern "C"

}  // namespace kiv
