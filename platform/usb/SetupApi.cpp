#include <cfgmgr32.h>
#include <setupapi.h>

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <functional>

#include "platform/base/Object.h"
#include "platform/registry/MachineKey.h"
#include "platform/registry/Registry.h"
#include "platform/text/CodePage.h"
#include "platform/usb/DriverSelection.h"
#include "platform/usb/Plugged.h"

namespace platform {
namespace {

constexpr char kRootDevices[] = "SYSTEM\\CurrentControlSet\\Enum\\Root";

/// The same for a device in every set and process.
DEVINST nodeOf(const std::string& instanceId) {
  return static_cast<DEVINST>(std::hash<std::string>()(foldCase(instanceId)));
}

/// The devices of one moment. SP_DEVICE_INTERFACE_DATA and SP_DEVINFO_DATA name theirs by its place in the lists.
struct DeviceSet : Object {
  struct Device {
    std::string instanceId;
    std::string inf = {};         // of the driver that it is being installed with
    std::string objectName = {};  // of those that are plugged in
  };
  struct Interface : BusEntry {
    size_t device;
  };

  GUID interfaceClass{};
  std::vector<Device> devices;
  std::vector<Interface> interfaces;

  DeviceSet() = default;
  explicit DeviceSet(const GUID& wanted) : interfaceClass(wanted) {
    for (auto& device : pluggedDevices()) {
      size_t before = interfaces.size();
      for (const BusEntry& entry : device->interfaces)
        if (entry.deviceClass == wanted) interfaces.push_back({entry, devices.size()});
      if (interfaces.size() > before) devices.push_back(deviceOf(*device));
    }
  }

  static Device deviceOf(const PluggedDevice& plugged) {
    return {plugged.interfaces[0].instanceId, "", "\\Device\\USBPDO-" + plugged.name};
  }

  static std::shared_ptr<DeviceSet> ofAll() {
    auto all = std::make_shared<DeviceSet>();
    for (auto& device : pluggedDevices())
      if (!device->interfaces.empty()) all->devices.push_back(deviceOf(*device));
    for (auto& name : MachineKey(kRootDevices).keys())
      for (auto& number : MachineKey(kRootDevices + ('\\' + name)).keys())
        all->devices.push_back({"ROOT\\" + name + '\\' + number});
    return all;
  }

  void tell(size_t number, SP_DEVINFO_DATA& device) const {
    device = {sizeof device, interfaceClass, nodeOf(devices[number].instanceId), number};
  }
};

template <class Record>
bool isWhole(const Record* record) {
  return (record && record->cbSize == sizeof(Record)) || fail(ERROR_INVALID_USER_BUFFER);
}

/// One of the set's interfaces or devices, as a call names it; null with the last error set.
template <class Item, class Record>
struct Named {
  const std::shared_ptr<DeviceSet> set;
  const Item* item = nullptr;

  Named(HDEVINFO handle, const Record* record, std::vector<Item> DeviceSet::*items)
      : set(find<DeviceSet>(handle)) {
    if (!set || !isWhole(record)) return;
    auto& all = (*set).*items;
    if (record->Reserved < all.size()) item = &all[record->Reserved];
    if (!item) SetLastError(ERROR_INVALID_PARAMETER);
  }
  explicit operator bool() const { return item; }
  const Item* operator->() const { return item; }
};
struct NamedInterface : Named<DeviceSet::Interface, SP_DEVICE_INTERFACE_DATA> {
  NamedInterface(HDEVINFO set, const SP_DEVICE_INTERFACE_DATA* data)
      : Named(set, data, &DeviceSet::interfaces) {}
};
struct NamedDevice : Named<DeviceSet::Device, SP_DEVINFO_DATA> {
  NamedDevice(HDEVINFO set, const SP_DEVINFO_DATA* data) : Named(set, data, &DeviceSet::devices) {}

  /// "USB\VID_12AB&PID_3456" with both its NULs.
  std::string hardwareIds() const {
    return item->instanceId.substr(0, item->instanceId.rfind('\\')) + std::string(2, '\0');
  }
  std::string enumerator() const { return item->instanceId.substr(0, item->instanceId.find('\\')) + '\0'; }
};

// Bytes behind `before` others of a caller's buffer.
BOOL deliver(std::string_view bytes, size_t before, void* buffer, DWORD size, LPDWORD needed) {
  if (needed) *needed = static_cast<DWORD>(before + bytes.size());
  if (!buffer || size < before + bytes.size()) return fail(ERROR_INSUFFICIENT_BUFFER);
  std::memcpy(static_cast<char*>(buffer) + before, bytes.data(), bytes.size());
  return TRUE;
}

// With its NUL.
std::string_view whole(const char* text) {
  return {text, strlen(text) + 1};
}

void copy(const std::string& text, LPSTR field, size_t size) {
  field[text.copy(field, size - 1)] = '\0';
}

}  // namespace

HDEVINFO selectDriver(const std::string& instanceId, const std::string& infPath, SP_DEVINFO_DATA& device) {
  auto set = std::make_shared<DeviceSet>();
  set->devices.push_back({instanceId, infPath});
  set->tell(0, device);
  return publish(std::move(set));
}

}  // namespace platform

using namespace platform;

HDEVINFO WINAPI SetupDiGetClassDevsA(const GUID* interfaceClass, LPCSTR enumerator, HWND, DWORD flags) {
  bool wantsAll = flags == (DIGCF_PRESENT | DIGCF_ALLCLASSES);
  if (!wantsAll && flags != (DIGCF_PRESENT | DIGCF_DEVICEINTERFACE))
    return fail(ERROR_INVALID_FLAGS, INVALID_HANDLE_VALUE);
  if (wantsAll == (interfaceClass != nullptr) || enumerator)
    return fail(ERROR_INVALID_PARAMETER, INVALID_HANDLE_VALUE);
  HANDLE set = publish(wantsAll ? DeviceSet::ofAll() : std::make_shared<DeviceSet>(*interfaceClass));
  return set ? set : INVALID_HANDLE_VALUE;
}

BOOL WINAPI SetupDiDestroyDeviceInfoList(HDEVINFO set) {
  return find<DeviceSet>(set) && CloseHandle(set);
}

BOOL WINAPI SetupDiEnumDeviceInfo(HDEVINFO handle, DWORD index, PSP_DEVINFO_DATA device) {
  auto set = find<DeviceSet>(handle);
  if (!set || !isWhole(device)) return FALSE;
  if (index >= set->devices.size()) return fail(ERROR_NO_MORE_ITEMS);
  set->tell(index, *device);
  return TRUE;
}

BOOL WINAPI SetupDiEnumDeviceInterfaces(HDEVINFO handle, PSP_DEVINFO_DATA device, const GUID* interfaceClass,
                                        DWORD index, PSP_DEVICE_INTERFACE_DATA interface) {
  auto set = find<DeviceSet>(handle);
  if (!set || !isWhole(interface) || (device && !isWhole(device))) return FALSE;
  if (!interfaceClass) return fail(ERROR_INVALID_PARAMETER);
  for (size_t i = 0; i < set->interfaces.size(); ++i) {
    auto& found = set->interfaces[i];
    if (found.deviceClass != *interfaceClass || (device && found.device != device->Reserved) || index-- > 0)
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
  NamedInterface interface(set, data);
  if (!interface || (detail && !isWhole(detail)) || (device && !isWhole(device))) return FALSE;
  if (device) interface.set->tell(interface->device, *device);
  return deliver(whole(interface->path), offsetof(SP_DEVICE_INTERFACE_DETAIL_DATA_A, DevicePath), detail,
                 size, needed);
}

BOOL WINAPI SetupDiGetDeviceInstanceIdA(HDEVINFO set, PSP_DEVINFO_DATA data, LPSTR buffer, DWORD size,
                                        LPDWORD needed) {
  NamedDevice device(set, data);
  return device ? deliver(whole(device->instanceId.c_str()), 0, buffer, size, needed) : FALSE;
}

BOOL WINAPI SetupDiGetDeviceRegistryPropertyA(HDEVINFO set, PSP_DEVINFO_DATA data, DWORD property,
                                              LPDWORD type, LPBYTE buffer, DWORD size, LPDWORD needed) {
  NamedDevice device(set, data);
  if (!device) return FALSE;
  if (type) *type = property == SPDRP_HARDWAREID ? REG_MULTI_SZ : REG_SZ;
  switch (property) {
    case SPDRP_HARDWAREID:
      return deliver(device.hardwareIds(), 0, buffer, size, needed);
    case SPDRP_ENUMERATOR_NAME:
      return deliver(device.enumerator(), 0, buffer, size, needed);
    case SPDRP_PHYSICAL_DEVICE_OBJECT_NAME:
      if (!device->objectName.empty())
        return deliver(whole(device->objectName.c_str()), 0, buffer, size, needed);
  }
  return fail(ERROR_INVALID_PARAMETER);
}

BOOL WINAPI SetupDiGetSelectedDriverA(HDEVINFO set, PSP_DEVINFO_DATA data, PSP_DRVINFO_DATA_A driver) {
  NamedDevice device(set, data);
  if (!device || !isWhole(driver)) return FALSE;
  if (device->inf.empty()) return fail(ERROR_NO_DRIVER_SELECTED);
  *driver = {};
  driver->cbSize = sizeof *driver;
  copy(device.hardwareIds().c_str(), driver->Description, sizeof driver->Description);
  return TRUE;
}

BOOL WINAPI SetupDiGetDriverInfoDetailA(HDEVINFO set, PSP_DEVINFO_DATA data, PSP_DRVINFO_DATA_A driver,
                                        PSP_DRVINFO_DETAIL_DATA_A detail, DWORD size, LPDWORD needed) {
  NamedDevice device(set, data);
  if (!device || !isWhole(driver) || (detail && !isWhole(detail))) return FALSE;
  if (device->inf.empty()) return fail(ERROR_NO_DRIVER_SELECTED);
  if (detail && size >= sizeof *detail) {
    *detail = {};
    detail->cbSize = sizeof *detail;
    copy(device->inf, detail->InfFileName, sizeof detail->InfFileName);
    copy(driver->Description, detail->DrvDescription, sizeof detail->DrvDescription);
  }
  return deliver(device.hardwareIds(), offsetof(SP_DRVINFO_DETAIL_DATA_A, HardwareID), detail, size, needed);
}

CONFIGRET WINAPI CM_Get_DevNode_Status(ULONG* status, ULONG* problem, DEVINST node, ULONG) {
  if (!status || !problem) return CR_INVALID_POINTER;
  *status = *problem = 0;
  auto isIt = [node](auto& device) { return nodeOf(device.instanceId) == node; };
  return std::ranges::any_of(DeviceSet::ofAll()->devices, isIt) ? CR_SUCCESS : CR_NO_SUCH_DEVNODE;
}

HKEY WINAPI SetupDiOpenDeviceInterfaceRegKey(HDEVINFO set, PSP_DEVICE_INTERFACE_DATA data, DWORD, REGSAM) {
  NamedInterface interface(set, data);
  HKEY opened = nullptr;
  if (interface) {
    auto key = std::make_shared<Key>();
    if (DWORD port = interface->portNumber)
      key->values.push_back(
          {0, "Port Number", REG_DWORD, std::string(reinterpret_cast<const char*>(&port), sizeof port)});
    opened = publishKey(std::move(key));
  }
  return opened ? opened : static_cast<HKEY>(INVALID_HANDLE_VALUE);
}
