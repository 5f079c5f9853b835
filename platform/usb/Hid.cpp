#include <hidsdi.h>
#include <usbscan.h>

#include <algorithm>
#include <cstring>

#include "platform/base/LastError.h"

// A real panel answers the requests of its own class. Here it has the descriptors and pipes that every device
// of the emulated bus has, and they tell the same.

namespace {

template <class Output>
bool ask(HANDLE device, DWORD code, USBSCAN_GET_DESCRIPTOR which, Output& output) {
  DWORD size = 0;
  return DeviceIoControl(device, code, &which, sizeof which, &output, sizeof output, &size, nullptr);
}

struct DeviceDescriptor {
  BYTE head[8];
  WORD vendor;
  WORD product;
  WORD version;
  BYTE manufacturerText, productText, serialNumberText;
  BYTE configurations;
};
static_assert(sizeof(DeviceDescriptor) == 18);

struct StringDescriptor {
  BYTE length;
  BYTE type;
  WCHAR text[127];
};

bool read(HANDLE device, DeviceDescriptor& descriptor) {
  return ask(device, IOCTL_GET_USB_DESCRIPTOR, {1, 0, 0}, descriptor);
}

}  // namespace

struct HIDP_PREPARSED_DATA {
  USHORT inputReportLength;
};

void WINAPI HidD_GetHidGuid(GUID* interfaceClass) {
  *interfaceClass = {0x4D1E55B2, 0xF16F, 0x11CF, {0x88, 0xCB, 0x00, 0x11, 0x11, 0x00, 0x00, 0x30}};
}

BOOLEAN WINAPI HidD_GetAttributes(HANDLE device, PHIDD_ATTRIBUTES attributes) {
  DeviceDescriptor descriptor;
  if (!read(device, descriptor)) return FALSE;
  *attributes = {sizeof *attributes, descriptor.vendor, descriptor.product, descriptor.version};
  return TRUE;
}

BOOLEAN WINAPI HidD_GetSerialNumberString(HANDLE device, PVOID buffer, ULONG size) {
  DeviceDescriptor descriptor;
  StringDescriptor found{};
  if (!read(device, descriptor) || !descriptor.serialNumberText ||
      !ask(device, IOCTL_GET_USB_DESCRIPTOR, {3, descriptor.serialNumberText, 0x0409}, found))
    return FALSE;
  size_t length = std::max<size_t>(found.length, 2) - 2;
  if (size < length + sizeof(WCHAR)) return platform::fail(ERROR_INVALID_USER_BUFFER);
  std::memcpy(buffer, found.text, length);
  std::memset(static_cast<char*>(buffer) + length, 0, sizeof(WCHAR));
  return TRUE;
}

BOOLEAN WINAPI HidD_GetPreparsedData(HANDLE device, PHIDP_PREPARSED_DATA* data) {
  USBSCAN_PIPE_CONFIGURATION pipes{};
  if (!ask(device, IOCTL_GET_PIPE_CONFIGURATION, {}, pipes)) return FALSE;
  *data = new HIDP_PREPARSED_DATA{pipes.PipeInfo[0].MaximumPacketSize};
  return TRUE;
}

BOOLEAN WINAPI HidD_FreePreparsedData(PHIDP_PREPARSED_DATA data) {
  delete data;
  return TRUE;
}

NTSTATUS WINAPI HidP_GetCaps(PHIDP_PREPARSED_DATA data, PHIDP_CAPS capabilities) {
  if (!data) return HIDP_STATUS_INVALID_PREPARSED_DATA;
  *capabilities = {};
  capabilities->InputReportByteLength = data->inputReportLength;
  return HIDP_STATUS_SUCCESS;
}
