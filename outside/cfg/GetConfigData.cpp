// vr__cfg.dll, the computer's own configuration: what its printer is called and can do.

#include "driver/settings/ProductFacts.h"
#include "setup/Product.h"
#include "ui/util/options/PlayedConfig.h"

using namespace kiv;

namespace {

constexpr ConfigItem kItems[] = {
    {ProductFacts::kModel, 0, 0, PRODUCT_MODEL},
    {ProductFacts::kMaker, 0, 0, PRODUCT_COMPANY},
    {ProductFacts::kRegistryBase, 0, 0, PRODUCT_REGISTRY},
    {ProductFacts::kUsageFile, 0, 0, PRODUCT_USAGE_FILE},
    {ProductFacts::kPrinterHasOptions, 0, 0},
    {ProductFacts::kModeCount, 0, 4},
    {ProductFacts::kRenderResolution, 1, 300},
    {ProductFacts::kRenderResolution, 2, 600},
    {ProductFacts::kRenderResolution, 3, 1200},
    {ProductFacts::kRenderResolution, 4, 1200},
    {ProductFacts::kReportedResolution, 1, 300},
    {ProductFacts::kReportedResolution, 2, 600},
    {ProductFacts::kReportedResolution, 3, 1200},
    {ProductFacts::kReportedResolution, 4, 2400},
};

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE, DWORD, LPVOID) {
  return TRUE;
}

extern "C" __declspec(dllexport) int GetConfigData(DWORD, DWORD item, DWORD index, void* buffer,
                                                   DWORD* size) {
  return answerConfigData(kItems, item, index, buffer, size);
}
