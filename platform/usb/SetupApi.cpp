#include <setupapi.h>

#include <cstddef>
#include <cstring>

#include "platform/laws/Object.h"
#include "platform/registry/Registry.h"
#include "platform/usb/Plugged.h"

namespace platform {
namespace {

/// The interfaces of one class at one moment. SP_DEVICE_INTERFACE_DATA names them by their place in the list,
/// SP_DEVINFO_DATA names their device by its number.
struct DeviceSet : Object {
  struct Interface : BusEntry {
    DWORD device;
  };

  GUID interfaceClass;
  std::vector<Interface> interfaces;

  explicit DeviceSet(const GUID& wanted) : interfaceClass(wanted) {
    DWORD number = 0;
    for (auto& device : pluggedDevices()) {
      size_t before = interfaces.size();
      for (const BusEntry& entry : device->interfaces)
        if (entry.deviceClass == wanted) interfaces.push_back({entry, number});
      if (interfaces.size() > before) ++number;
    }
  }

  const Interface* ofDevice(DWORD number) const {
    for (auto& interface : interfaces)
      if (interface.device == number) return &interface;
    return nullptr;
  }
};

template <class Record>
bool isWhole(const Record* record) {
  return (record && record->cbSize == sizeof(Record)) || fail(ERROR_INVALID_USER_BUFFER);
}

// The set and one of its interfaces, for a call that names both; null with the last error set.
struct Named {
  std::shared_ptr<DeviceSet> set;
  const DeviceSet::Interface* interface = nullptr;

  Named(HDEVINFO handle, const SP_DEVICE_INTERFACE_DATA* data) : set(find<DeviceSet>(handle)) {
    if (!set || !isWhole(data)) return;
    if (data->Reserved < set->interfaces.size()) interface = &set->interfaces[data->Reserved];
    if (!interface) SetLastError(ERROR_INVALID_PARAMETER);
  }
  Named(HDEVINFO handle, const SP_DEVINFO_DATA* data) : set(find<DeviceSet>(handle)) {
    if (!set || !isWhole(data)) return;
    interface = set->ofDevice(data->DevInst);
    if (!interface) SetLastError(ERROR_INVALID_PARAMETER);
  }
};

void tell(const DeviceSet& set, DWORD number, SP_DEVINFO_DATA& device) {
  device = {sizeof device, set.interfaceClass, number, 0};
}

// A text and its NUL behind `before` bytes of a caller's buffer.
BOOL deliver(const char* text, size_t before, void* buffer, DWORD size, LPDWORD needed) {
  size_t length = strlen(text) + 1;
  if (needed) *needed = static_cast<DWORD>(before + length);
  if (!buffer || size < before + length) return fail(ERROR_INSUFFICIENT_BUFFER);
  std::memcpy(static_cast<char*>(buffer) + before, text, length);
  return TRUE;
}

}  // namespace
}  // namespace platform

using namespace platform;

HDEVINFO WINAPI SetupDiGetClassDevsA(const GUID* interfaceClass, LPCSTR enumerator, HWND, DWORD flags) {
  if (flags != (DIGCF_PRESENT | DIGCF_DEVICEINTERFACE))
    return fail(ERROR_INVALID_FLAGS, INVALID_HANDLE_VALUE);
  if (!interfaceClass || enumerator) return fail(ERROR_INVALID_PARAMETER, INVALID_HANDLE_VALUE);
  HANDLE set = publish(std::make_shared<DeviceSet>(*interfaceClass));
  return set ? set : INVALID_HANDLE_VALUE;
}

BOOL WINAPI SetupDiDestroyDeviceInfoList(HDEVINFO set) {
  return find<DeviceSet>(set) && CloseHandle(set);
}

BOOL WINAPI SetupDiEnumDeviceInfo(HDEVINFO handle, DWORD index, PSP_DEVINFO_DATA device) {
  auto set = find<DeviceSet>(handle);
  if (!set || !isWhole(device)) return FALSE;
  if (!set->ofDevice(index)) return fail(ERROR_NO_MORE_ITEMS);
  tell(*set, index, *device);
  return TRUE;
}

BOOL WINAPI SetupDiEnumDeviceInterfaces(HDEVINFO handle, PSP_DEVINFO_DATA device, const GUID* interfaceClass,
                                        DWORD index, PSP_DEVICE_INTERFACE_DATA interface) {
  auto set = find<DeviceSet>(handle);
  if (!set || !isWhole(interface) || (device && !isWhole(device))) return FALSE;
  if (!interfaceClass) return fail(ERROR_INVALID_PARAMETER);
  for (size_t i = 0; i < set->interfaces.size(); ++i) {
    auto& found = set->interfaces[i];
    if (found.deviceClass != *interfaceClass || (device && found.device != device->DevInst) || index-- > 0)
      continue;
    constexpr DWORD kActive = 1;
    *interface = {sizeof *interface, *interfaceClass, kActive, i};
    return TRUE;
  }
  return fail(ERROR_NO_MORE_ITEMS);
}

BOOL WINAPI SetupDiGetDeviceInterfaceDetailA(HDEVINFO set, PSP_DEVICE_INTERFACE_DATA data,
                                             PSP_DEVICE_INTERFACE_DETAIL_DATA_A detail, DWORD size,
                                             LPDWORD needed, PSP_DEVINFO_DATA device) {
  Named named(set, data);
  if (!named.interface || (detail && !isWhole(detail)) || (device && !isWhole(device))) return FALSE;
  if (device) tell(*named.set, named.interface->device, *device);
  return deliver(named.interface->path, offsetof(SP_DEVICE_INTERFACE_DETAIL_DATA_A, DevicePath), detail, size,
                 needed);
}

BOOL WINAPI SetupDiGetDeviceInstanceIdA(HDEVINFO set, PSP_DEVINFO_DATA device, LPSTR buffer, DWORD size,
                                        LPDWORD needed) {
  Named named(set, device);
  return named.interface ? deliver(named.interface->instanceId, 0, buffer, size, needed) : FALSE;
}

HKEY WINAPI SetupDiOpenDeviceInterfaceRegKey(HDEVINFO set, PSP_DEVICE_INTERFACE_DATA data, DWORD, REGSAM) {
  Named named(set, data);
  HKEY opened = nullptr;
  if (named.interface) {
    auto key = std::make_shared<Key>();
    if (DWORD port = named.interface->portNumber)
      key->values.push_back(
          {0, "Port Number", REG_DWORD, std::string(reinterpret_cast<const char*>(&port), sizeof port)});
    opened = publishKey(std::move(key));
  }
  return opened ? opened : static_cast<HKEY>(INVALID_HANDLE_VALUE);
}
