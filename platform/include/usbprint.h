#pragma once
// What DeviceIoControl asks a printer.

#include "windef.h"

/// The IEEE 1284 device id, behind its length in two bytes, the high one first.
constexpr DWORD IOCTL_USBPRINT_GET_1284_ID = 0x220034;
