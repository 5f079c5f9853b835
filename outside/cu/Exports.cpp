#include "framework/base/Exception.h"
#include "outside/cu/ScriptedGui.h"

using namespace kiv;

namespace {

ScriptedGui scripted;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" {

__declspec(dllexport) LONG CUInit(GuiPrinterRecord* records, LONG recordCount, GuiSubnet* subnets,
                                  LONG subnetCount, BOOL isInstalling, GuiMessageHandler* handler) {
  return guard([=] {
    scripted.init(std::span(records, recordCount), std::span(subnets, subnetCount), isInstalling, handler);
  });
}

__declspec(dllexport) LONG CUFilterDllMsg(MSG* message) {
  bool isConsumed = true;
  guard([&] { isConsumed = scripted.filter(*message); });
  return isConsumed;
}

__declspec(dllexport) LONG CUUpdateStatus(BOOL isBusy) {
  return guard([=] { scripted.updateStatus(isBusy); });
}

__declspec(dllexport) LONG
    CURefresh(GuiPrinterRecord* records, LONG recordCount, GuiSubnet* subnets, LONG subnetCount) {
  return guard([=] { scripted.refresh(std::span(records, recordCount), std::span(subnets, subnetCount)); });
}

__declspec(dllexport) void CUTerminate() {
  guard([] { scripted.terminate(); });
}

}  // extern "C"
