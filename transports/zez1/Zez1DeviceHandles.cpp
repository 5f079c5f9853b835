#include "transports/zez1/Zez1DeviceHandles.h"

#include "framework/base/Singleton.h"
#include "framework/log/Logger.h"

namespace kiv {
namespace {

Singleton<Zez1DeviceHandles> instance;

}  // namespace

Zez1DeviceHandles& Zez1DeviceHandles::getInstance() {
  return instance.get([] { return new Zez1DeviceHandles; });
}

void Zez1DeviceHandles::destroyInstance() {
  instance.destroy();
}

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
