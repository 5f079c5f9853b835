// A GUI with a window, "Awkward", that calls back at the worst moments. C:\cu.log tells what happened to it.
//
//   WM_USER       is for the window          WM_USER + 1   is consumed by the filter          WM_CLOSE   closes

#include <utility>

#include "outside/script/TextFile.h"
#include "ui/network/GuiInterface.h"

using namespace kiv;

namespace {

const TextFile kLog("C:\\cu.log");
GuiMessageHandler* handler;
bool hasRefreshed = false;

LRESULT CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message >= WM_USER) kLog.append("window " + std::to_string(wParam));
  if (message != WM_CLOSE) return DefWindowProcA(window, message, wParam, lParam);
  handler(kGuiClose, nullptr, 0);
  return 0;
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" {

__declspec(dllexport) LONG CUInit(GuiPrinterRecord*, LONG, GuiSubnet*, LONG, BOOL, GuiMessageHandler* given) {
  handler = given;
  WNDCLASSA kind{};
  kind.lpfnWndProc = procedure;
  kind.lpszClassName = "Awkward";
  RegisterClassA(&kind);
  CreateWindowExA(0, "Awkward", "", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
  kLog.append("unexpected " + std::to_string(handler(9, reinterpret_cast<void*>(0x1234), 7)));
  return 0;
}

__declspec(dllexport) LONG CUFilterDllMsg(MSG* message) {
  return message->message == WM_USER + 1 ? 1 : 0x100;
}

__declspec(dllexport) LONG CUUpdateStatus(BOOL) {
  return 0;
}

__declspec(dllexport) LONG CURefresh(GuiPrinterRecord* records, LONG count, GuiSubnet*, LONG) {
  if (std::exchange(hasRefreshed, true)) return 0;
  const std::string before = showBytes(records, count * sizeof *records);
  handler(kGuiRefresh, nullptr, 0);
  kLog.append(showBytes(records, count * sizeof *records) == before ? "records kept" : "records lost");
  return 0;
}

__declspec(dllexport) void CUTerminate() {
  kLog.append("CUTerminate");
  handler(kGuiClose, nullptr, 0);
}

}  // extern "C"
