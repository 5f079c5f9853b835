#pragma once
// Human interface devices, such as the button panel of an all-in-one: what their handles from CreateFileA
// tell about them. A read gives one report; each handle has a queue of its own.

#include "winbase.h"

using NTSTATUS = LONG;
using USAGE = USHORT;

constexpr NTSTATUS HIDP_STATUS_SUCCESS = 0x00110000;
constexpr NTSTATUS HIDP_STATUS_INVALID_PREPARSED_DATA = static_cast<NTSTATUS>(0xC0110001);

struct HIDD_ATTRIBUTES {
  ULONG Size;
  USHORT VendorID;
  USHORT ProductID;
  USHORT VersionNumber;
};
using PHIDD_ATTRIBUTES = HIDD_ATTRIBUTES*;

struct HIDP_CAPS {
  USAGE Usage;
  USAGE UsagePage;
  USHORT InputReportByteLength;
  USHORT OutputReportByteLength;
  USHORT FeatureReportByteLength;
  USHORT Reserved[17];
  USHORT NumberLinkCollectionNodes;
  USHORT NumberInputButtonCaps;
  USHORT NumberInputValueCaps;
  USHORT NumberInputDataIndices;
  USHORT NumberOutputButtonCaps;
  USHORT NumberOutputValueCaps;
  USHORT NumberOutputDataIndices;
  USHORT NumberFeatureButtonCaps;
  USHORT NumberFeatureValueCaps;
  USHORT NumberFeatureDataIndices;
};
using PHIDP_CAPS = HIDP_CAPS*;

struct HIDP_PREPARSED_DATA;
using PHIDP_PREPARSED_DATA = HIDP_PREPARSED_DATA*;

PLATFORM_API void WINAPI HidD_GetHidGuid(GUID* interfaceClass);
PLATFORM_API BOOLEAN WINAPI HidD_GetAttributes(HANDLE device, PHIDD_ATTRIBUTES attributes);
/// UTF-16, with a NUL; `size` counts bytes.
PLATFORM_API BOOLEAN WINAPI HidD_GetSerialNumberString(HANDLE device, PVOID buffer, ULONG size);
PLATFORM_API BOOLEAN WINAPI HidD_GetPreparsedData(HANDLE device, PHIDP_PREPARSED_DATA* data);
PLATFORM_API BOOLEAN WINAPI HidD_FreePreparsedData(PHIDP_PREPARSED_DATA data);
/// Only the length of the input reports is told.
PLATFORM_API NTSTATUS WINAPI HidP_GetCaps(PHIDP_PREPARSED_DATA data, PHIDP_CAPS capabilities);
