#pragma once
#include <array>
#include <string>

#include "framework/libraries/BasicDll.h"

namespace kiv {

/// How commands reach the print monitor. Where the spooler has a road for them, since Windows 2000, they take it;
/// before, the monitor is loaded into this process and called directly. What keeps a command from the monitor is raised
/// as a Win32Exception: 126 when the library is missing, 127 for its function, 1726 when the spooler has ended.
class XcvCalls {
public:
  XcvCalls();

  /// A command with a text; answers the monitor's code, 0 for success.
  int doXcvCall(HANDLE handle, const std::string& input, const char16_t* command);
  /// What the last command has brought, and zeros.
  const BYTE* getOutput() const { return output_.data(); }

  // Only the older road has handles of its own.

  HANDLE doXcvOpenPortCall(const std::u16string& object, DWORD access);
  void doXcvClosePortCall(HANDLE handle);

  static bool isSpoolersRoad();

private:
  int doXcvDataCall(HANDLE handle, const std::string& input, const char16_t* command);
  int doXcvDataPortCall(HANDLE handle, const std::string& input, const char16_t* command);
  template <class Send>
  int exchange(const std::string& input, Send send);

  BasicDll<> library_;
  std::array<BYTE, 50> output_{};
};

}  // namespace kiv
