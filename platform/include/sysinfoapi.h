#pragma once
// More about time and the computer.

#include "winbase.h"

/// The time in Greenwich.
PLATFORM_API void WINAPI GetSystemTime(LPSYSTEMTIME time);

constexpr WORD PROCESSOR_ARCHITECTURE_AMD64 = 9;

struct SYSTEM_INFO {
  WORD wProcessorArchitecture;
  WORD wReserved;
  DWORD dwPageSize;
  LPVOID lpMinimumApplicationAddress;
  LPVOID lpMaximumApplicationAddress;
  ULONG_PTR dwActiveProcessorMask;
  DWORD dwNumberOfProcessors;
  DWORD dwProcessorType;
  DWORD dwAllocationGranularity;
  WORD wProcessorLevel;
  WORD wProcessorRevision;
};
/// Architecture, size of a page and number of processors; the rest is 0.
PLATFORM_API void WINAPI GetNativeSystemInfo(SYSTEM_INFO* information);
