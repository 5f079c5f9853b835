#pragma once
// What the configuration utility and the library of its windows have agreed on.

#include <windows.h>
#include <winuser.h>

#include <cstring>
#include <string>

namespace kiv {

/// Texts end with a NUL, and zeros fill the rest of their field.
struct GuiPrinterRecord {
  char portName[32];  // the end of a longer one
  char ipAddress[16];
  char modelName[32];
  char macAddress[32];
  DWORD handle;
  BOOL isKnownModel;
  BOOL isConfigured;  // it has a port, or at least an address of its network
};
static_assert(sizeof(GuiPrinterRecord) == 124);

/// A dotted address.
struct GuiSubnet {
  char address[16];
};

/// Reads no further than the field, also when the other side has not ended the text.
template <size_t kSize>
std::string getField(const char (&field)[kSize]) {
  return std::string(field, strnlen(field, kSize));
}

/// Takes as much of the text as fits.
template <size_t kSize>
void setField(char (&field)[kSize], std::string_view text) {
  memset(field, 0, kSize);
  text.copy(field, kSize - 1);
}

/// What the GUI asks for, and what it brings along. All but the first are answered with 1.
enum GuiMessage : LONG {
  kGuiSetAddress = 1,  // a record with the new address in it
  kGuiRefresh = 2,
  kGuiClose = 3,
  kGuiSetSubnets = 4,     // an array of them, and their number
  kGuiInstallToPort = 5,  // the port's name
};

enum GuiAddressAnswer : LONG { kAddressFailed = 0, kAddressSet = 1, kAddressRefused = 2, kAddressBusy = 4 };

using GuiMessageHandler = LONG CALLBACK(LONG iParam1, void* lpParam, LONG iParam2);

/// The library's exports. The arrays stay the program's, and are null when they are empty.
namespace gui {

using CUInit = LONG WINAPI(GuiPrinterRecord* records, LONG recordCount, GuiSubnet* subnets, LONG subnetCount,
                           BOOL isInstalling, GuiMessageHandler* handler);
/// Only the low byte of the answer counts: whether the GUI has consumed the message.
using CUFilterDllMsg = LONG WINAPI(MSG* message);
using CUUpdateStatus = LONG WINAPI(BOOL isBusy);
using CURefresh = LONG WINAPI(GuiPrinterRecord* records, LONG recordCount, GuiSubnet* subnets,
                              LONG subnetCount);
using CUTerminate = void WINAPI();

}  // namespace gui

}  // namespace kiv
