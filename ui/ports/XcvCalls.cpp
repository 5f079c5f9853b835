/*
 * Sends a command with a text to the print monitor and keeps the answer in output_. The same test
 * of the Windows version chooses the library in the constructor and the function in doXcvCall, so
 * the two fit together. Both ways go through exchange, which works out the sizes and repeats the
 * call if needed. Each command clears the answer of the one before, so getOutput has to be read
 * first.
 */
#include "ui/ports/XcvCalls.h"

#include <winspool.h>

#include "framework/base/OsVersion.h"
#include "framework/log/Logger.h"
#include "framework/settings/Localize.h"

namespace kiv {

bool XcvCalls::isSpoolersRoad() {
  // Windows 2000 is version 5.0; NT 4.0 still takes the older road.
  return OsVersion::getInstance().getMajorVersion() > 4;
}

XcvCalls::XcvCalls()
    : library_(isSpoolersRoad() ? "winspool.drv" : Localize::getInstance().getLocalId() + "zivo.dll") {}

int XcvCalls::doXcvCall(HANDLE handle, const std::string& input, const char16_t* command) {
  return isSpoolersRoad() ? doXcvDataCall(handle, input, command) : doXcvDataPortCall(handle, input, command);
}

/// The first call may only learn how much there will be to read.
template <class Send>
int XcvCalls::exchange(const std::string& input, Send send) {
  std::u16string text = toWideString(input);
  DWORD needed = 0;
  auto call = [&](DWORD size) {
    // The size is in bytes and includes the closing zero: "Lpt1" gives 10.
    return send(reinterpret_cast<LPBYTE>(text.data()), static_cast<DWORD>((text.size() + 1) * sizeof(WCHAR)),
                output_.data(), size, &needed);
  };
  output_.fill(0);
  int code = call(0);
  // If 12 bytes are needed, the command is sent again with room for 12. If 60 are needed, output_
  // is too small, and the caller gets ERROR_INSUFFICIENT_BUFFER.
  bool fits = needed > 0 && needed <= output_.size();
  return code == ERROR_INSUFFICIENT_BUFFER && fits ? call(needed) : code;
}

int XcvCalls::doXcvDataCall(HANDLE handle, const std::string& input, const char16_t* command) {
  log(category::kPortMonitorUI, kLogDetail,
      [&] { return StringBuilder("Calling XcvCalls::doXcvDataCall portName=") << input; });
  auto data = library_.getFunction<decltype(XcvDataW)>("XcvDataW");
  return exchange(input, [&](auto... arguments) {
    DWORD status = 0;
    // False means that the command did not get through; the monitor's own code comes in status and
    // is returned.
    if (!data(handle, command, arguments..., &status)) throwLastError("XcvDataW() failed");
    return static_cast<int>(status);
  });
}

int XcvCalls::doXcvDataPortCall(HANDLE handle, const std::string& input, const char16_t* command) {
  log(category::kPortMonitorUI, kLogDetail,
      [&] { return StringBuilder("Calling XcvCalls::doXcvDataPortCall portName=") << input; });
  using Data = DWORD(HANDLE, LPCWSTR, LPBYTE, DWORD, LPBYTE, DWORD, LPDWORD);
  auto data = library_.getFunction<Data>("xcvDataPortExport");
  // There is no separate status here: what the function returns is the code.
  return exchange(input,
                  [&](auto... arguments) { return static_cast<int>(data(handle, command, arguments...)); });
}

HANDLE XcvCalls::doXcvOpenPortCall(const std::u16string& object, DWORD access) {
  log(category::kPortMonitorUI, kLogDetail, "Calling XcvCalls::doXcvOpenPortCall");
  auto open = library_.getFunction<BOOL(HANDLE, LPCWSTR, DWORD, LPHANDLE)>("xcvOpenPortExport");
  HANDLE handle = nullptr;
  if (!open(nullptr, object.c_str(), access, &handle)) throwLastError("xcvOpenPortExport() failed");
  return handle;
}

void XcvCalls::doXcvClosePortCall(HANDLE handle) {
  log(category::kPortMonitorUI, kLogDetail, "Calling XcvCalls::doXcvClosePortCall");
  library_.getFunction<BOOL(HANDLE)>("xcvClosePortExport")(handle);
}

}  // namespace kiv
