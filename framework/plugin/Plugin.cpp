// A transport plug-in for the framework's tests. It writes down when it is started (i) and ended (u).

#include "framework/log/BasicLogger.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Thread.h"

using namespace kiv;

namespace {

HINSTANCE self;

void writeDown(char call) {
  Handle file(CreateFileA("C:\\calls.txt", GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS, 0, nullptr));
  SetFilePointer(file.get(), 0, nullptr, FILE_END);
  DWORD written;
  WriteFile(file.get(), &call, 1, &written, nullptr);
}

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD, LPVOID) {
  self = module;
  return TRUE;
}

/// Fails at the first call after each load.
extern "C" __declspec(dllexport) int TransportInitialize() {
  static int calls = 0;
  writeDown('i');
  if (++calls == 1) {
    SetLastError(0);
    return 21;
  }
  Localize::createInstance(self);
  BasicLogger::createInstance();
  return 0;
}

extern "C" __declspec(dllexport) int TransportUninitialize() {
  writeDown('u');
  BasicLogger::disable();
  BasicLogger::destroyInstance();
  Localize::destroyInstance();
  return 0;
}

extern "C" __declspec(dllexport) void PluginLog(const char* text) {
  log(category::kTransport, kLogError, text);
}

extern "C" __declspec(dllexport) DWORD PluginWait(HANDLE event) {
  return WaitForSingleObject(event, INFINITE);
}

/// Leaves a thread behind that is in that function of another module.
extern "C" __declspec(dllexport) int PluginLeaveThread(DWORD (*wait)(HANDLE), HANDLE reached, HANDLE event) {
  Thread thread([=](ThreadRun& run) -> DWORD {
    run.enterModule(reinterpret_cast<const void*>(wait));
    SetEvent(reached);
    return wait(event);
  });
  thread.start();
  WaitForSingleObject(reached, INFINITE);
  return thread.stop(0);
}
