/*
 * Looks up a device's handle and turns a Win32Exception on the way into a log line and false, so
 * callers need only check the result.
 */
#include "transports/zez1/Zez1DeviceHandles.h"

#include "framework/log/Logger.h"

namespace kiv {

bool Zez1DeviceHandles::get(const std::string& device, DWORD& handle) {
  try {
    return handles_.get(device, handle);
  } catch (const Win32Exception& exception) {
    log(category::kZez1Transport, kLogError, [&] {
      return StringBuilder("Exception in Zez1DeviceHandles::get() context=") << exception.getDescription();
    });
    return false;
  }
}

}  // namespace kiv
