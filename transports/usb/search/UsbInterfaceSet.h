#pragma once
#include <setupapi.h>

#include <functional>
#include <string>

namespace kiv {

/// The interfaces of one class that are plugged in at this moment. What fails leaves its code in the last
/// error.
class UsbInterfaceSet {
public:
  explicit UsbInterfaceSet(const GUID& interfaceClass)
      : class_(interfaceClass),
        set_(SetupDiGetClassDevsA(&class_, nullptr, nullptr, DIGCF_PRESENT | DIGCF_DEVICEINTERFACE)) {}
  ~UsbInterfaceSet() {
    if (*this) SetupDiDestroyDeviceInfoList(set_);
  }
  UsbInterfaceSet(const UsbInterfaceSet&) = delete;

  explicit operator bool() const { return set_ != INVALID_HANDLE_VALUE; }

  // Move to one of the interfaces, of all or of the device that was chosen. What follows is about that one.

  bool selectDevice(DWORD index);
  bool selectInterface(DWORD index) { return select(nullptr, index); }
  bool selectFirstInterfaceOfDevice() { return select(&device_, 0); }

  /// Of the chosen device, "USB\VID_12AB&PID_3456\AB12".
  bool getInstanceId(std::string& id);
  /// Of the chosen device, "\Device\USBPDO-5": the next one that is plugged in has another. Empty when it fails.
  std::string getObjectName();
  /// INVALID_HANDLE_VALUE when it fails.
  HKEY openKey() { return SetupDiOpenDeviceInterfaceRegKey(set_, &interface_, 0, KEY_QUERY_VALUE); }
  /// Answers 0, or which of its two calls has failed.
  int getPath(std::string& path);

private:
  bool select(SP_DEVINFO_DATA* device, DWORD index);

  const GUID class_;
  const HDEVINFO set_;
  SP_DEVINFO_DATA device_{};
  SP_DEVICE_INTERFACE_DATA interface_{};
  std::string buffer_;  // grows to what the longest path needs
};

/// Visits the first interface of each device that has one of that class, at most 128 of them, with the instance
/// id of the device. Log lines begin with the caller's text.
void forEachUsbDevice(
    const GUID& interfaceClass, const char* caller,
    const std::function<void(UsbInterfaceSet& found, const std::string& instanceId)>& visit);

}  // namespace kiv
