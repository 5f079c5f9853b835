#pragma once
// What DeviceIoControl asks a scanner.

#include "windef.h"

/// Input: which descriptor. Output: as much of it as there is room for.
constexpr DWORD IOCTL_GET_USB_DESCRIPTOR = 0x80002020;
/// Output: the pipes, which are opened by the device's path and "\0", "\1" ...
constexpr DWORD IOCTL_GET_PIPE_CONFIGURATION = 0x80002028;

struct USBSCAN_GET_DESCRIPTOR {
  UCHAR DescriptorType;  // 1 device, 2 configuration, 3 string
  UCHAR Index;
  USHORT LanguageId;
};
static_assert(sizeof(USBSCAN_GET_DESCRIPTOR) == 4);

enum RAW_PIPE_TYPE : DWORD {
  USBSCAN_PIPE_CONTROL,
  USBSCAN_PIPE_ISOCHRONOUS,
  USBSCAN_PIPE_BULK,
  USBSCAN_PIPE_INTERRUPT
};

struct USBSCAN_PIPE_INFORMATION {
  USHORT MaximumPacketSize;
  UCHAR EndpointAddress;  // bit 7: from the device to the host
  UCHAR Interval;
  RAW_PIPE_TYPE PipeType;
};

constexpr DWORD MAX_NUM_PIPES = 8;

struct USBSCAN_PIPE_CONFIGURATION {
  ULONG NumberOfPipes;
  USBSCAN_PIPE_INFORMATION PipeInfo[MAX_NUM_PIPES];
};
static_assert(sizeof(USBSCAN_PIPE_CONFIGURATION) == 68);
