#include "transports/common/TransportLifetime.h"

#include <utility>

#include "framework/base/Exception.h"
#include "framework/log/BasicLogger.h"
#include "framework/settings/Localize.h"

namespace kiv {

int TransportLifetime::start(HMODULE module) {
  CriticalSectionLock lock(lock_);
  if (isStarted_) return ERROR_SUCCESS;
  const int code = guard([&] {
    Localize::createInstance(module);
    BasicLogger::createInstance();
    build_();
  });
  isStarted_ = code == ERROR_SUCCESS;
  if (!isStarted_) tearDown();
  return code;
}

void TransportLifetime::end() {
  CriticalSectionLock lock(lock_);
  if (std::exchange(isStarted_, false)) tearDown();
}

void TransportLifetime::tearDown() const {
  for (Step step : tearDown_) guard(step);
  guard(BasicLogger::destroyInstance);
  guard(Localize::destroyInstance);
}

}  // namespace kiv
