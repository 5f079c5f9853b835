// A module whose DllMain is the test that loads it: the environment holds the address of the test's function.

#include <windows.h>

#include <cstdint>
#include <cstdlib>

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID reserved) {
  const char* address = std::getenv("PROBE_DLLMAIN");
  if (!address) return TRUE;
  auto test = reinterpret_cast<decltype(&DllMain)>(std::strtoull(address, nullptr, 16));
  return test(module, reason, reserved);
}

extern "C" __declspec(dllexport) int ProbeAnswer() {
  return 42;
}
