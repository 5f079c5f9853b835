// A driver that draws nothing: it writes down what the other half tells it, a line for each escape in C:\escapes.txt.
// Of its pages it says what stands in C:\pages.txt.

#include <winddi.h>
#include <windows.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>

#include "driver/settings/Escapes.h"
#include "outside/script/TextFile.h"

using namespace kiv;

namespace {

struct Device {
  HPALETTE palette;
  HDEV handle;
  HSURF surface;
};
Device* deviceOf(DHPDEV handle) {
  return reinterpret_cast<Device*>(handle);
}

DHPDEV WINAPI enablePdev(DEVMODEW*, LPWSTR, ULONG, HSURF*, ULONG, ULONG* gdiInfo, ULONG, DEVINFO* devInfo,
                         HDEV, LPWSTR, HANDLE) {
  auto device = std::make_unique<Device>();
  GDIINFO info{};
  info.ulTechnology = DT_RASPRINTER;
  info.ulHorzRes = info.ulVertRes = 100;
  info.ulLogPixelsX = info.ulLogPixelsY = 600;
  info.szlPhysSize = {100, 100};
  *reinterpret_cast<GDIINFO*>(gdiInfo) = info;
  devInfo->iDitherFormat = BMF_24BPP;
  devInfo->hpalDefault = device->palette = EngCreatePalette(PAL_RGB, 0, nullptr, 0, 0, 0);
  return reinterpret_cast<DHPDEV>(device.release());
}
VOID WINAPI completePdev(DHPDEV device, HDEV handle) {
  deviceOf(device)->handle = handle;
}
VOID WINAPI disablePdev(DHPDEV device) {
  const std::unique_ptr<Device> ended(deviceOf(device));
  EngDeletePalette(ended->palette);
}
HSURF WINAPI enableSurface(DHPDEV handle) {
  Device& device = *deviceOf(handle);
  device.surface = EngCreateBitmap({100, 100}, 0, BMF_24BPP, BMF_TOPDOWN, nullptr);
  EngAssociateSurface(device.surface, device.handle, 0);
  return device.surface;
}
VOID WINAPI disableSurface(DHPDEV device) {
  EngDeleteSurface(deviceOf(device)->surface);
}

ULONG WINAPI escape(SURFOBJ*, ULONG code, ULONG size, PVOID input, ULONG, PVOID) {
  if (code == QUERYESCSUPPORT || code == ISQEMFESC) return 0;
  char number[16];
  std::snprintf(number, sizeof number, "%08X", code);
  std::string line = number;
  if (size == 1) line += " " + std::to_string(*static_cast<const BYTE*>(input));
  for (ULONG at = 0; at + sizeof(DWORD) <= size; at += sizeof(DWORD)) {
    DWORD value;
    std::memcpy(&value, static_cast<const char*>(input) + at, sizeof value);
    line += " " + std::to_string(value);
  }
  TextFile("C:\\escapes.txt").append(line);
  if (code != kCountPages) return 1;
  char pages[8] = "0";
  GetPrivateProfileStringA("document", "pages", "0", pages, sizeof pages, "C:\\pages.txt");
  return static_cast<ULONG>(std::atoi(pages));
}

template <class Function>
DRVFN entry(ULONG index, Function* function) {
  return {index, reinterpret_cast<PFN>(function)};
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) BOOL WINAPI DrvEnableDriver(ULONG, ULONG, DRVENABLEDATA* data) {
  static DRVFN functions[] = {
      entry(INDEX_DrvEnablePDEV, enablePdev),         entry(INDEX_DrvCompletePDEV, completePdev),
      entry(INDEX_DrvDisablePDEV, disablePdev),       entry(INDEX_DrvEnableSurface, enableSurface),
      entry(INDEX_DrvDisableSurface, disableSurface), entry(INDEX_DrvEscape, escape)};
  *data = {DDI_DRIVER_VERSION_NT5, std::size(functions), functions};
  return TRUE;
}

extern "C" __declspec(dllexport) VOID WINAPI DrvDisableDriver() {}
