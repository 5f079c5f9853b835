// vr__cfg.dll, the computer's own configuration: what its printer is called and can do.

#include "setup/Product.h"
#include "ui/util/options/PlayedConfig.h"

using namespace kiv;

namespace {

constexpr ConfigItem kItems[] = {
    {10000, 0, 0, PRODUCT_MODEL},
    {10001, 0, 0, PRODUCT_COMPANY},
    {10002, 0, 0, PRODUCT_REGISTRY},
    {10006, 0, 0, PRODUCT_USAGE_FILE},
    {10201, 0, 0},
    // The print modes, and for each the resolution in which it draws and the one that it is said to have.
    {10401, 0, 4},
    {10402, 1, 300},
    {10402, 2, 600},
    {10402, 3, 1200},
    {10402, 4, 1200},
    {10403, 1, 300},
    {10403, 2, 600},
    {10403, 3, 1200},
    {10403, 4, 2400},
};

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetConfigData(DWORD, DWORD item, DWORD index, void* buffer,
                                                   DWORD* size) {
  return answerConfigData(kItems, item, index, buffer, size);
}
