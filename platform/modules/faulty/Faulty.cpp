// Breaks every law that a module can break: cmake/checks_test proves that the checks see it, and the loader's
// test that the loader does.

#include <pthread.h>
#include <windows.h>

#include <chrono>
#include <memory>
#include <string>

extern "C" __declspec(dllexport) int FaultyUse() {
  thread_local std::string needsItsDestructor(100, ' ');
  static auto needsAUniqueSymbol = std::make_shared<int>(1);
  pthread_setname_np(pthread_self(), "faulty");
  bool isLate = std::chrono::steady_clock::now().time_since_epoch().count() > 0;
  return static_cast<int>(needsItsDestructor.size()) + *needsAUniqueSymbol + isLate;
}
