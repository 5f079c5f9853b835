#include "transports/zez1/search/Zez1DeviceHandles.h"

#include "framework/log/Logger.h"
#include "transports/zez1/connections/Zez1ConnectionManager.h"

namespace kiv {

bool Zez1DeviceHandles::isOpen(DWORD handle) {
  return Zez1ConnectionManager::getInstance().hasConnection(handle);
}

void Zez1DeviceHandles::logFailure(const Win32Exception& failure) {
  log(category::kZez1Transport, kLogError, [&] {
    return StringBuilder("Exception in Zez1DeviceHandles::get() context=") << failure.getDescription();
  });
}

}  // namespace kiv
