#include "transports/usb/search/UsbInterfaceSet.h"

#include <cstddef>

#include "framework/log/Logger.h"

namespace kiv {

bool UsbInterfaceSet::selectDevice(DWORD index) {
  device_ = {};
  device_.cbSize = sizeof device_;
  return SetupDiEnumDeviceInfo(set_, index, &device_);
}

bool UsbInterfaceSet::select(SP_DEVINFO_DATA* device, DWORD index) {
  interface_ = {};
  interface_.cbSize = sizeof interface_;
  return SetupDiEnumDeviceInterfaces(set_, device, &class_, index, &interface_);
}

bool UsbInterfaceSet::getInstanceId(std::string& id) {
  char buffer[512];
  if (!SetupDiGetDeviceInstanceIdA(set_, &device_, buffer, sizeof buffer, nullptr)) return false;
  id = buffer;
  return true;
}

std::string UsbInterfaceSet::getObjectName() {
  char name[MAX_PATH] = "";
  SetupDiGetDeviceRegistryPropertyA(set_, &device_, SPDRP_PHYSICAL_DEVICE_OBJECT_NAME, nullptr,
                                    reinterpret_cast<LPBYTE>(name), sizeof name, nullptr);
  return name;
}

int UsbInterfaceSet::getPath(std::string& path) {
  DWORD size = 0;
  if (!SetupDiGetDeviceInterfaceDetailA(set_, &interface_, nullptr, 0, &size, nullptr) &&
      GetLastError() != ERROR_INSUFFICIENT_BUFFER)
    return 1;
  if (buffer_.size() < size) buffer_.resize(size);
  auto detail = reinterpret_cast<PSP_DEVICE_INTERFACE_DETAIL_DATA_A>(buffer_.data());
  detail->cbSize = sizeof *detail;
  if (!SetupDiGetDeviceInterfaceDetailA(set_, &interface_, detail, size, nullptr, nullptr)) return 2;
  path = buffer_.c_str() + offsetof(SP_DEVICE_INTERFACE_DETAIL_DATA_A, DevicePath);
  return 0;
}

void forEachUsbDevice(const GUID& interfaceClass, const char* caller,
                      const std::function<void(UsbInterfaceSet&, const std::string&)>& visit) {
  auto logFailure = [&](const char* call) {
    log(category::kUsb1TransportDiscovery, kLogDetail,
        [&] { return StringBuilder(caller) << call << " lastError=" << GetLastError() << "."; });
  };
  UsbInterfaceSet found(interfaceClass);
  if (!found) return logFailure("SetupDiGetClassDevs rc=INVALID_HANDLE_VALUE");
  std::string instanceId;
  for (DWORD index = 0; index < 128; ++index) {
    if (!found.selectDevice(index)) {
      if (GetLastError() != ERROR_NO_MORE_ITEMS) return logFailure("SetupDiEnumDeviceInfo rc=FALSE");
      return log(category::kUsb1TransportDiscovery, kLogDetail,
                 [&] { return StringBuilder(caller) << "Found " << index << " items."; });
    }
    if (!found.selectFirstInterfaceOfDevice())
      logFailure("SetupDiEnumDeviceInterfaces rc=FALSE");
    else if (!found.getInstanceId(instanceId))
      logFailure("SetupDiGetDeviceInstanceId rc=FALSE");
    else
      visit(found, instanceId);
  }
}

}  // namespace kiv
