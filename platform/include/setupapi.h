#pragma once
// What installations need: the devices that are plugged in, and the files that say what to do for them.

#include "winreg.h"

// ---- devices --------------------------------------------------------------------------------------------
// A set is a snapshot: what is plugged in or out afterwards does not change it. Interfaces of these classes are
// found, and the human interface devices of hidsdi.h.

constexpr GUID GUID_DEVINTERFACE_USBPRINT = {
    0x28D78FAD, 0x5A12, 0x11D1, {0xAE, 0x5B, 0x00, 0x00, 0xF8, 0x03, 0xA8, 0xC2}};
/// Every USB device as a whole, printers too.
constexpr GUID GUID_DEVINTERFACE_USB_DEVICE = {
    0xA5DCBF10, 0x6530, 0x11D2, {0x90, 0x1F, 0x00, 0xC0, 0x4F, 0xB9, 0x51, 0xED}};
constexpr GUID GUID_DEVINTERFACE_IMAGE = {
    0x6BDD1FC6, 0x810F, 0x11D0, {0xBE, 0xC7, 0x08, 0x00, 0x2B, 0xE2, 0x09, 0x2F}};

constexpr DWORD DIGCF_PRESENT = 0x02;
constexpr DWORD DIGCF_ALLCLASSES = 0x04;
constexpr DWORD DIGCF_DEVICEINTERFACE = 0x10;

using HDEVINFO = PVOID;

struct SP_DEVINFO_DATA {
  DWORD cbSize;
  GUID ClassGuid;
  DWORD DevInst;
  ULONG_PTR Reserved;
};
using PSP_DEVINFO_DATA = SP_DEVINFO_DATA*;
static_assert(sizeof(SP_DEVINFO_DATA) == 32);

struct SP_DEVICE_INTERFACE_DATA {
  DWORD cbSize;
  GUID InterfaceClassGuid;
  DWORD Flags;
  ULONG_PTR Reserved;
};
using PSP_DEVICE_INTERFACE_DATA = SP_DEVICE_INTERFACE_DATA*;
static_assert(sizeof(SP_DEVICE_INTERFACE_DATA) == 32);

/// As long as its path. cbSize is that of the record here, 5.
#pragma pack(push, 1)
struct SP_DEVICE_INTERFACE_DETAIL_DATA_A {
  DWORD cbSize;
  CHAR DevicePath[1];
};
#pragma pack(pop)
using PSP_DEVICE_INTERFACE_DETAIL_DATA_A = SP_DEVICE_INTERFACE_DETAIL_DATA_A*;
static_assert(sizeof(SP_DEVICE_INTERFACE_DETAIL_DATA_A) == 5);

/// With DIGCF_PRESENT either the interfaces of one class (DIGCF_DEVICEINTERFACE) or all devices (DIGCF_ALLCLASSES),
/// also those that the registry's key SYSTEM\CurrentControlSet\Enum\Root lists without any hardware.
/// INVALID_HANDLE_VALUE when it fails.
PLATFORM_API HDEVINFO WINAPI SetupDiGetClassDevsA(const GUID* interfaceClass, LPCSTR enumerator, HWND parent,
                                                  DWORD flags);
PLATFORM_API BOOL WINAPI SetupDiDestroyDeviceInfoList(HDEVINFO set);
/// The devices that have such interfaces; 259 at the end.
PLATFORM_API BOOL WINAPI SetupDiEnumDeviceInfo(HDEVINFO set, DWORD index, PSP_DEVINFO_DATA device);
/// With a device given, the index counts its interfaces only.
PLATFORM_API BOOL WINAPI SetupDiEnumDeviceInterfaces(HDEVINFO set, PSP_DEVINFO_DATA device,
                                                     const GUID* interfaceClass, DWORD index,
                                                     PSP_DEVICE_INTERFACE_DATA found);
/// A missing or short buffer gets 122 and the size needed.
PLATFORM_API BOOL WINAPI SetupDiGetDeviceInterfaceDetailA(HDEVINFO set, PSP_DEVICE_INTERFACE_DATA found,
                                                          PSP_DEVICE_INTERFACE_DETAIL_DATA_A detail,
                                                          DWORD size, LPDWORD needed,
                                                          PSP_DEVINFO_DATA device);
/// "USB\VID_12AB&PID_3456\AB12". `needed` counts the NUL.
PLATFORM_API BOOL WINAPI SetupDiGetDeviceInstanceIdA(HDEVINFO set, PSP_DEVINFO_DATA device, LPSTR buffer,
                                                     DWORD size, LPDWORD needed);
constexpr DWORD SPDRP_HARDWAREID = 1;
constexpr DWORD SPDRP_PHYSICAL_DEVICE_OBJECT_NAME = 0xE;
constexpr DWORD SPDRP_ENUMERATOR_NAME = 0x16;

/// What a driver is made for, "USB\VID_12AB&PID_3456" and another NUL; or who has found the device, "USB"; or the
/// name of its object, "\Device\USBPDO-5", which no other one has had, not even itself when it was plugged in before.
/// `needed` counts every NUL.
PLATFORM_API BOOL WINAPI SetupDiGetDeviceRegistryPropertyA(HDEVINFO set, PSP_DEVINFO_DATA device,
                                                           DWORD property, LPDWORD type, LPBYTE buffer,
                                                           DWORD size, LPDWORD needed);
/// A key that only this handle names and that cannot be changed. A printer's has the DWORD "Port Number".
/// INVALID_HANDLE_VALUE when it fails.
PLATFORM_API HKEY WINAPI SetupDiOpenDeviceInterfaceRegKey(HDEVINFO set, PSP_DEVICE_INTERFACE_DATA found,
                                                          DWORD reserved, REGSAM access);

// ---- installing a device --------------------------------------------------------------------------------
// Whoever installs a device calls its co-installers at each step; platform/programs/pnp does.

using DI_FUNCTION = UINT;
constexpr DI_FUNCTION DIF_SELECTDEVICE = 1;
constexpr DI_FUNCTION DIF_INSTALLDEVICE = 2;
constexpr DI_FUNCTION DIF_REMOVE = 5;

struct COINSTALLER_CONTEXT_DATA {
  BOOL PostProcessing;  // the step is done, and was called for again with 0xE0000226
  DWORD InstallResult;  // how it went
  PVOID PrivateData;    // the co-installer's own, from one call to the other
};
using PCOINSTALLER_CONTEXT_DATA = COINSTALLER_CONTEXT_DATA*;

struct SP_DRVINFO_DATA_A {
  DWORD cbSize;
  DWORD DriverType;
  ULONG_PTR Reserved;
  CHAR Description[256];
  CHAR MfgName[256];
  CHAR ProviderName[256];
  FILETIME DriverDate;
  ULONGLONG DriverVersion;
};
using PSP_DRVINFO_DATA_A = SP_DRVINFO_DATA_A*;

/// As long as its hardware ids.
struct SP_DRVINFO_DETAIL_DATA_A {
  DWORD cbSize;
  FILETIME InfDate;
  DWORD CompatIDsOffset;
  DWORD CompatIDsLength;
  ULONG_PTR Reserved;
  CHAR SectionName[256];
  CHAR InfFileName[MAX_PATH];
  CHAR DrvDescription[256];
  CHAR HardwareID[1];
};
using PSP_DRVINFO_DETAIL_DATA_A = SP_DRVINFO_DETAIL_DATA_A*;

/// 0xE0000203 for a device that is not being installed.
PLATFORM_API BOOL WINAPI SetupDiGetSelectedDriverA(HDEVINFO set, PSP_DEVINFO_DATA device,
                                                   PSP_DRVINFO_DATA_A driver);
/// A short buffer gets 122; yet all but the hardware ids is there when it has room for the record.
PLATFORM_API BOOL WINAPI SetupDiGetDriverInfoDetailA(HDEVINFO set, PSP_DEVINFO_DATA device,
                                                     PSP_DRVINFO_DATA_A driver,
                                                     PSP_DRVINFO_DETAIL_DATA_A detail, DWORD size,
                                                     LPDWORD needed);

// ---- INF files ------------------------------------------------------------------------------------------
// platform/inf/InfFile.h has their grammar. Texts are delivered with their NUL: without a buffer only the size
// needed, which counts it, and TRUE; a short buffer gets 122.

using HINF = PVOID;

constexpr DWORD INF_STYLE_WIN4 = 2;

/// A line of a file, as long as that is open.
struct INFCONTEXT {
  PVOID Inf;
  PVOID CurrentInf;
  UINT Section;
  UINT Line;
};
using PINFCONTEXT = INFCONTEXT*;

/// INVALID_HANDLE_VALUE when it fails; `errorLine` is 0 then, unless a line of the file is to blame.
PLATFORM_API HINF WINAPI SetupOpenInfFileA(LPCSTR path, LPCSTR infClass, DWORD style, UINT* errorLine);
PLATFORM_API void WINAPI SetupCloseInfFile(HINF inf);
/// Without a key: the section's first line.
PLATFORM_API BOOL WINAPI SetupFindFirstLineA(HINF inf, LPCSTR section, LPCSTR key, PINFCONTEXT context);
/// The line of the context or, without one, the first with that key. The key itself is not delivered.
PLATFORM_API BOOL WINAPI SetupGetLineTextA(PINFCONTEXT context, HINF inf, LPCSTR section, LPCSTR key,
                                           LPSTR buffer, DWORD size, LPDWORD needed);
/// 0 is the key, 1 the first field.
PLATFORM_API BOOL WINAPI SetupGetStringFieldA(PINFCONTEXT context, DWORD index, LPSTR buffer, DWORD size,
                                              LPDWORD needed);
/// Without the key.
PLATFORM_API DWORD WINAPI SetupGetFieldCount(PINFCONTEXT context);

// ---- discs ----------------------------------------------------------------------------------------------

constexpr DWORD IDF_NOBROWSE = 1;
constexpr DWORD IDF_NOSKIP = 2;
constexpr DWORD IDF_NODETAILS = 4;
constexpr DWORD IDF_CHECKFIRST = 0x100;  // nobody is asked when the file is there

constexpr UINT DPROMPT_SUCCESS = 0;
constexpr UINT DPROMPT_CANCEL = 1;
constexpr UINT DPROMPT_SKIPFILE = 2;
constexpr UINT DPROMPT_BUFFERTOOSMALL = 3;
constexpr UINT DPROMPT_OUTOFMEMORY = 4;

/// Asks for the disc that has a file, until it is there or the person gives up. `found` gets the folder in which the
/// file lies, at first `source`; `needed` counts the NUL. Of the styles only IDF_CHECKFIRST makes a difference: nobody
/// can skip a file here or look at details, and where the disc is can always be typed.
PLATFORM_API UINT WINAPI SetupPromptForDiskA(HWND parent, LPCSTR title, LPCSTR disc, LPCSTR source,
                                             LPCSTR file, LPCSTR tagFile, DWORD style, LPSTR found,
                                             DWORD size, LPDWORD needed);
