#include "framework/threads/ThreadRun.h"

namespace kiv {
namespace {

// A counted reference on the module that holds the address; null when there is none.
HMODULE holdModule(const void* address) {
  HMODULE module = nullptr;
  if (address)
    GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, static_cast<LPCSTR>(address), &module);
  return module;
}

}  // namespace

bool ThreadRun::sleep(DWORD milliseconds) {
  return !stop_.wait(milliseconds);
}

bool ThreadRun::enterModule(const void* address) {
  return whileOwned([&] {
    lock_.assertHeld();
    entered_ = address;
  });
}

void ThreadRun::requestStop() {
  stopping_ = true;
  stop_.set();
}

bool ThreadRun::giveUp() {
  static const char inThisModule = 0;
  CriticalSectionLock lock(lock_);
  if (givenUp_) return true;
  if (finished_) return false;
  HMODULE own = holdModule(&inThisModule);
  if (!own) return false;
  kept_ = {own, holdModule(entered_)};
  givenUp_ = true;
  return true;
}

ThreadRun::Kept ThreadRun::finish() {
  CriticalSectionLock lock(lock_);
  finished_ = true;
  return kept_;
}

}  // namespace kiv
