#include <cfgmgr32.h>
#include <setupapi.h>

#include <cstring>

#include "platform/devices/usb/TestDevice.h"
#include "platform/registry/MachineKey.h"
#include "platform/usb/DriverSelection.h"

using namespace platform;

namespace {

/// The devices of a class, with all calls that a discovery makes.
struct Found {
  std::string instanceId, path;
  DWORD port = 0;

  bool operator==(const Found&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Found& found) {
  return out << found.instanceId << " " << found.path << " " << found.port;
}

DWORD portOf(HDEVINFO set, SP_DEVICE_INTERFACE_DATA& interface) {
  HKEY key = SetupDiOpenDeviceInterfaceRegKey(set, &interface, 0, KEY_QUERY_VALUE);
  EXPECT_NE(key, static_cast<HKEY>(INVALID_HANDLE_VALUE));
  DWORD port = 0, size = sizeof port, type = 0;
  LONG code = RegQueryValueExA(key, "port number", nullptr, &type, reinterpret_cast<BYTE*>(&port), &size);
  EXPECT_EQ(code, port ? ERROR_SUCCESS : ERROR_FILE_NOT_FOUND);
  RegCloseKey(key);
  return port;
}

std::vector<Found> find(const GUID& kind) {
  std::vector<Found> all;
  HDEVINFO set = SetupDiGetClassDevsA(&kind, nullptr, nullptr, DIGCF_PRESENT | DIGCF_DEVICEINTERFACE);
  SP_DEVINFO_DATA device{sizeof device, {}, 0, 0};
  SP_DEVICE_INTERFACE_DATA interface { sizeof interface, {}, 0, 0 };
  for (DWORD i = 0; SetupDiEnumDeviceInfo(set, i, &device); ++i) {
    char id[512];
    DWORD size = 0;
    EXPECT_TRUE(SetupDiGetDeviceInstanceIdA(set, &device, id, sizeof id, &size));
    EXPECT_EQ(size, strlen(id) + 1);
    EXPECT_TRUE(SetupDiEnumDeviceInterfaces(set, &device, &kind, 0, &interface));
    EXPECT_FALSE(SetupDiGetDeviceInterfaceDetailA(set, &interface, nullptr, 0, &size, nullptr));
    EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
    std::string buffer(size, '\0');
    auto detail = reinterpret_cast<PSP_DEVICE_INTERFACE_DETAIL_DATA_A>(buffer.data());
    detail->cbSize = 5;
    EXPECT_TRUE(SetupDiGetDeviceInterfaceDetailA(set, &interface, detail, size, nullptr, nullptr));
    all.push_back({id, buffer.c_str() + 4, portOf(set, interface)});
    EXPECT_FALSE(SetupDiEnumDeviceInterfaces(set, &device, &kind, 1, &interface));
  }
  EXPECT_EQ(GetLastError(), ERROR_NO_MORE_ITEMS);
  EXPECT_TRUE(SetupDiDestroyDeviceInfoList(set));
  EXPECT_FALSE(SetupDiDestroyDeviceInfoList(set));
  return all;
}

}  // namespace

TEST(SetupApi, FindsWhatIsPluggedInByItsClass) {
  EXPECT_EQ(find(GUID_DEVINTERFACE_USBPRINT), std::vector<Found>());
  UsbDevice first, second;
  first.plug(kAllInOne);
  second.plug({.vendor = 0xFFFF,
               .product = 7,
               .serialNumber = "X",
               .port = 200,
               .interfaces = {{UsbClass::kPrinter, "\\\\?\\prn2"}}});
  std::string one = "USB\\VID_12AB&PID_0042\\AB12", two = "USB\\VID_FFFF&PID_0007\\X";
  EXPECT_EQ(find(GUID_DEVINTERFACE_USBPRINT),
            (std::vector<Found>{{one, "\\\\?\\prn1", 1}, {two, "\\\\?\\prn2", 200}}));
  EXPECT_EQ(find(GUID_DEVINTERFACE_IMAGE), (std::vector<Found>{{one, "\\\\?\\scan1"}}));

  auto whole = find(GUID_DEVINTERFACE_USB_DEVICE);
  ASSERT_EQ(whole.size(), 2u) << "every device, but without its port";
  EXPECT_EQ(whole[0].instanceId, one);
  EXPECT_EQ(whole[0].port, 0u);
  HANDLE device = open(whole[0].path.c_str());
  EXPECT_NE(device, INVALID_HANDLE_VALUE);
  CloseHandle(device);

  first.unplug();
  EXPECT_EQ(find(GUID_DEVINTERFACE_USBPRINT), (std::vector<Found>{{two, "\\\\?\\prn2", 200}}));
}

TEST(SetupApi, SetIsASnapshot) {
  UsbDevice device;
  device.plug(kAllInOne);
  HDEVINFO set = SetupDiGetClassDevsA(&GUID_DEVINTERFACE_USBPRINT, nullptr, nullptr, 0x12);
  device.unplug();
  SP_DEVICE_INTERFACE_DATA interface { sizeof interface, {}, 0, 0 };
  EXPECT_TRUE(SetupDiEnumDeviceInterfaces(set, nullptr, &GUID_DEVINTERFACE_USBPRINT, 0, &interface));
  EXPECT_EQ(portOf(set, interface), 1u);
  SetupDiDestroyDeviceInfoList(set);
}

TEST(SetupApi, RefusesRecordsOfAnotherSize) {
  UsbDevice device;
  device.plug(kAllInOne);
  HDEVINFO set = SetupDiGetClassDevsA(&GUID_DEVINTERFACE_USBPRINT, nullptr, nullptr, 0x12);
  SP_DEVINFO_DATA info{28, {}, 0, 0};
  SP_DEVICE_INTERFACE_DATA interface { 28, {}, 0, 0 };
  SP_DEVICE_INTERFACE_DETAIL_DATA_A detail{8, ""};
  auto refuses = [](BOOL answer) { return !answer && GetLastError() == ERROR_INVALID_USER_BUFFER; };
  EXPECT_TRUE(refuses(SetupDiEnumDeviceInfo(set, 0, &info)));
  EXPECT_TRUE(refuses(SetupDiEnumDeviceInterfaces(set, nullptr, &GUID_DEVINTERFACE_USBPRINT, 0, &interface)));
  EXPECT_TRUE(refuses(SetupDiGetDeviceInterfaceDetailA(set, &interface, nullptr, 0, nullptr, nullptr)));
  interface.cbSize = sizeof interface;
  EXPECT_TRUE(refuses(SetupDiGetDeviceInterfaceDetailA(set, &interface, &detail, 8, nullptr, nullptr)));
  SetupDiDestroyDeviceInfoList(set);
  EXPECT_EQ(SetupDiGetClassDevsA(nullptr, nullptr, nullptr, 0x12), INVALID_HANDLE_VALUE);
}

TEST(SetupApi, InterfaceKeyWorksWithAllRegistryFunctions) {
  UsbDevice device;
  device.plug(kAllInOne);
  HDEVINFO set = SetupDiGetClassDevsA(&GUID_DEVINTERFACE_USBPRINT, nullptr, nullptr, 0x12);
  SP_DEVICE_INTERFACE_DATA interface { sizeof interface, {}, 0, 0 };
  ASSERT_TRUE(SetupDiEnumDeviceInterfaces(set, nullptr, &GUID_DEVINTERFACE_USBPRINT, 0, &interface));
  HKEY key = SetupDiOpenDeviceInterfaceRegKey(set, &interface, 0, KEY_QUERY_VALUE);
  SetupDiDestroyDeviceInfoList(set);

  char name[32];
  DWORD size = sizeof name, type = 0;
  EXPECT_EQ(RegEnumValueA(key, 0, name, &size, nullptr, &type, nullptr, nullptr), ERROR_SUCCESS);
  EXPECT_STREQ(name, "Port Number");
  EXPECT_EQ(type, REG_DWORD);
  EXPECT_EQ(RegEnumValueA(key, 1, name, &size, nullptr, nullptr, nullptr, nullptr), ERROR_NO_MORE_ITEMS);
  EXPECT_EQ(RegEnumKeyA(key, 0, name, sizeof name), ERROR_NO_MORE_ITEMS);

  HKEY same, below;
  EXPECT_EQ(RegOpenKeyExA(key, "", 0, KEY_READ, &same), ERROR_SUCCESS);
  EXPECT_EQ(RegOpenKeyExA(key, "Device Parameters", 0, KEY_READ, &below), ERROR_FILE_NOT_FOUND);
  EXPECT_EQ(RegCreateKeyA(key, "New", &below), ERROR_ACCESS_DENIED);
  EXPECT_EQ(RegSetValueExA(key, "Port Number", 0, REG_DWORD, nullptr, 0), ERROR_ACCESS_DENIED);
  EXPECT_EQ(RegDeleteValueA(key, "Port Number"), ERROR_ACCESS_DENIED);
  EXPECT_EQ(RegFlushKey(key), ERROR_SUCCESS);
  EXPECT_EQ(RegCloseKey(key), ERROR_SUCCESS);
  EXPECT_EQ(RegCloseKey(key), ERROR_INVALID_HANDLE);
  EXPECT_EQ(RegQueryValueExA(same, "Port Number", nullptr, nullptr, nullptr, &size), ERROR_SUCCESS);
  EXPECT_EQ(RegCloseKey(same), ERROR_SUCCESS);
}

namespace {

std::string property(HDEVINFO set, SP_DEVINFO_DATA& device, DWORD which) {
  DWORD size = 0;
  EXPECT_FALSE(SetupDiGetDeviceRegistryPropertyA(set, &device, which, nullptr, nullptr, 0, &size));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  std::string bytes(size, '?');
  EXPECT_TRUE(SetupDiGetDeviceRegistryPropertyA(set, &device, which, nullptr,
                                                reinterpret_cast<BYTE*>(bytes.data()), size, nullptr));
  return bytes;
}

}  // namespace

TEST(SetupApi, ListsAllDevicesWithTheirHardwareIdsAndStatus) {
  using namespace std::string_literals;
  const std::string root = "SYSTEM\\CurrentControlSet\\Enum\\Root";
  MachineKey::create(root + "\\SOFT\\0000");
  UsbDevice plugged;
  plugged.plug(kAllInOne);
  HDEVINFO set = SetupDiGetClassDevsA(nullptr, nullptr, nullptr, DIGCF_PRESENT | DIGCF_ALLCLASSES);
  SP_DEVINFO_DATA device{sizeof device, {}, 0, 0}, soft = device;
  ASSERT_TRUE(SetupDiEnumDeviceInfo(set, 0, &device));
  ASSERT_TRUE(SetupDiEnumDeviceInfo(set, 1, &soft));
  EXPECT_FALSE(SetupDiEnumDeviceInfo(set, 2, &soft));
  EXPECT_EQ(property(set, device, SPDRP_HARDWAREID), "USB\\VID_12AB&PID_0042\0\0"s);
  EXPECT_EQ(property(set, device, SPDRP_ENUMERATOR_NAME), "USB\0"s);
  const std::string name = property(set, device, SPDRP_PHYSICAL_DEVICE_OBJECT_NAME);
  EXPECT_TRUE(name.starts_with("\\Device\\USBPDO-")) << name;
  EXPECT_EQ(property(set, soft, SPDRP_HARDWAREID), "ROOT\\SOFT\0\0"s);
  SP_DRVINFO_DATA_A driver{};
  driver.cbSize = sizeof driver;
  EXPECT_FALSE(SetupDiGetSelectedDriverA(set, &device, &driver));
  EXPECT_EQ(GetLastError(), ERROR_NO_DRIVER_SELECTED);
  SetupDiDestroyDeviceInfoList(set);

  ULONG status, problem;
  EXPECT_EQ(CM_Get_DevNode_Status(&status, &problem, device.DevInst, 0), CR_SUCCESS);
  plugged.unplug();
  EXPECT_EQ(CM_Get_DevNode_Status(&status, &problem, device.DevInst, 0), CR_NO_SUCH_DEVNODE);
  EXPECT_EQ(CM_Get_DevNode_Status(&status, &problem, soft.DevInst, 0), CR_SUCCESS);
  deleteMachineKey(root);
}

TEST(SetupApi, TellsTheDriverThatADeviceIsInstalledWith) {
  SP_DEVINFO_DATA device{};
  HDEVINFO set = selectDriver("USB\\VID_12AB&PID_0042\\AB12", "C:\\WINDOWS\\inf\\a.inf", device);
  SP_DRVINFO_DATA_A driver{};
  driver.cbSize = sizeof driver;
  EXPECT_TRUE(SetupDiGetSelectedDriverA(set, &device, &driver));
  SP_DRVINFO_DETAIL_DATA_A detail{};
  detail.cbSize = sizeof detail;
  EXPECT_FALSE(SetupDiGetDriverInfoDetailA(set, &device, &driver, &detail, sizeof detail, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  EXPECT_STREQ(detail.InfFileName, "C:\\WINDOWS\\inf\\a.inf");
  SetupDiDestroyDeviceInfoList(set);
}

TEST(SetupApi, APortHasRoomForOnePrinter) {
  UsbDevice first, second;
  first.plug(kAllInOne);
  EXPECT_THROW(second.plug(kAllInOne), std::runtime_error);
  first.unplug();
  second.plug(kAllInOne);
}
