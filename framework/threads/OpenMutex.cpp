#include "framework/threads/OpenMutex.h"

#include "framework/base/Exception.h"

namespace kiv {

constexpr DWORD kLook = 1;

OpenMutex::OpenMutex(const std::string& name, DWORD patience, DWORD pause)
    : mutex_(false, name, true), patience_(patience), pause_(pause) {}

bool OpenMutex::acquire(bool& gaveUp) {
  bool isLocked = mutex_.acquire(kLook);
  bool isPause = gaveUpAt_ && GetTickCount() - *gaveUpAt_ < pause_;
  if (!isLocked && !isPause) {
    isLocked = waitForOthers();
    gaveUp = !isLocked && gaveUpAt_;
  }
  if (isLocked && hopeless_) hopeless_->reset();
  if (isLocked) gaveUpAt_.reset();
  return isLocked;
}

// Windows waits for a mutex or an event of several processes, but here not for both at once: so in steps.
bool OpenMutex::waitForOthers() {
  constexpr DWORD kStep = 50;
  if (!hopeless_)
    guard([this] {
      own_.assertHeld();
      hopeless_ = std::make_unique<Event>(true, false,
                                          mutex_.getName() + ' ' + std::to_string(GetCurrentProcessId()));
    });
  if (gaveUpAt_ && hopeless_) hopeless_->reset();  // the pause is over
  for (DWORD start = GetTickCount(); GetTickCount() - start < patience_;) {
    if (hopeless_ && hopeless_->wait(0)) {
      gaveUpAt_.reset();  // whoever set it tries again for all
      return false;
    }
    if (mutex_.acquire(kStep)) return true;
  }
  gaveUpAt_ = GetTickCount();
  if (hopeless_) hopeless_->set();
  return false;
}

OpenLock::OpenLock(OpenMutex& mutex)
    : mutex_(mutex), turn_(mutex.own_), isLocked_(mutex.acquire(hasGivenUp_)) {}

OpenLock::~OpenLock() {
  if (isLocked_) guard([this] { mutex_.mutex_.release(); });
}

}  // namespace kiv
