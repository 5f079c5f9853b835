// A module for tests. Its DllMain is a function of the test that loads it, whose address stands in the
// environment.

#include <windows.h>

#include <cstdint>
#include <cstdlib>

static HINSTANCE self;

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID reserved) {
  self = module;
  const char* address = std::getenv("PROBE_DLLMAIN");
  if (!address) return TRUE;
  auto test = reinterpret_cast<decltype(&DllMain)>(std::strtoull(address, nullptr, 16));
  return test(module, reason, reserved);
}

// Gives a module back when this one leaves. No product module should, but one that does must not end the
// process.
static struct Held {
  HMODULE module = nullptr;
  ~Held() {
    if (module) FreeLibrary(module);
  }
} held;
extern "C" __declspec(dllexport) void ProbeHold(HMODULE module) {
  held.module = module;
}

/// A thread's body: waits for the event, then gives back the reference that it was started with.
extern "C" __declspec(dllexport) DWORD WINAPI ProbeThread(LPVOID event) {
  WaitForSingleObject(event, INFINITE);
  FreeLibraryAndExitThread(self, 1063);
  return 0;
}
