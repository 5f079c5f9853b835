#pragma once
// The spoolers of three families of Windows call a monitor in their own ways: with tables of their own, with wide or
// narrow texts, and the newest with the other monitor's handle. What differs stands here.

#include <winsplp.h>

#include "monitor/FamilyTexts.h"

namespace kiv {

/// The table of Windows 9x.
struct MONITOR9X {
  BOOL(WINAPI* pfnEnumPorts)
  (LPSTR server, DWORD level, LPBYTE ports, DWORD size, LPDWORD needed, LPDWORD returned);
  BOOL(WINAPI* pfnOpenPort)(LPSTR port, LPHANDLE handle);
  BOOL(WINAPI* pfnOpenPortEx)(LPSTR port, LPSTR printer, LPHANDLE handle, MONITOR9X* portMonitor);
  BOOL(WINAPI* pfnStartDocPort)(HANDLE port, LPSTR printer, DWORD job, DWORD level, LPBYTE document);
  TransferPortFunction pfnWritePort;
  TransferPortFunction pfnReadPort;
  PortFunction pfnEndDocPort;
  PortFunction pfnClosePort;
  BOOL(WINAPI* pfnAddPort)(LPSTR server, HWND window, LPSTR monitorName);
  BOOL(WINAPI* pfnConfigurePort)(LPSTR server, HWND window, LPSTR port);
  BOOL(WINAPI* pfnDeletePort)(LPSTR server, HWND window, LPSTR port);
  LPVOID pfnGetPrinterDataFromPort;
  SetPortTimeOutsFunction pfnSetPortTimeOuts;
};

/// What a family's texts become; null counts as empty.
inline std::string toText(LPCWSTR text) {
  return text ? toNarrowString(std::u16string(text)) : "";
}
inline std::string toText(LPCSTR text) {
  return text ? text : "";
}
inline std::u16string toWideText(LPCWSTR text) {
  return text ? text : u"";
}
inline std::u16string toWideText(LPCSTR text) {
  return text ? toWideString(std::string(text)) : u"";
}

struct XcvFamily {
  static constexpr char kName[] = "PrintMonitorXcv";
  static constexpr const FamilyTexts& kTexts = kXcvTexts;
  static constexpr bool kIs9x = false;
  static constexpr DWORD kFirstListSize = 8192;
  using Table = MONITOR2;
  using Character = WCHAR;

  /// Opens a port of the other monitor.
  static BOOL open(Table& table, HANDLE monitor, std::u16string name, LPHANDLE handle) {
    return table.pfnOpenPort(monitor, name.data(), handle);
  }
};

struct NtFamily {
  static constexpr char kName[] = "PrintMonitorNT";
  static constexpr const FamilyTexts& kTexts = kNtTexts;
  static constexpr bool kIs9x = false;
  static constexpr DWORD kFirstListSize = 8192;
  using Table = MONITOR;
  using Character = WCHAR;

  static BOOL open(Table& table, HANDLE, std::u16string name, LPHANDLE handle) {
    return table.pfnOpenPort(name.data(), handle);
  }
};

struct Win9xFamily {
  static constexpr char kName[] = "PrintMonitor9x";
  static constexpr const FamilyTexts& kTexts = kWin9xTexts;
  static constexpr bool kIs9x = true;
  static constexpr DWORD kFirstListSize = 4096;
  using Table = MONITOR9X;
  using Character = CHAR;

  static BOOL open(Table& table, HANDLE, const std::u16string& name, LPHANDLE handle) {
    return table.pfnOpenPort(toNarrowString(name).data(), handle);
  }
};

}  // namespace kiv
