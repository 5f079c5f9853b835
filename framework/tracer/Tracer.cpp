// A module of the product, as small as can be. Tests deliver it under many names.

#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"

using namespace kiv;

namespace {

HINSTANCE self;

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  self = module;
  return TRUE;
}

/// Starts, writes what one call of a client looks like, and ends.
extern "C" __declspec(dllexport) INT_PTR TracerOpenPrinter() {
  return guard([] {
    Localize::createInstance(self);
    BasicLogger::createInstance();
    {
      TraceScope trace(category::kServer, "KivOpenPrinter(12345) clientId=7");
      trace.log(" state=1");
      trace.setResult(6);
    }
    BasicLogger::destroyInstance();
    Localize::destroyInstance();
  });
}
