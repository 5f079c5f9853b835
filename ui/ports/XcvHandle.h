#pragma once
#include "ui/ports/XcvCalls.h"

namespace kiv {

/// The way to the print monitor, open for an administrator as long as the object lives. There is one at a time, on
/// which all commands of the library go: the monitor relates a search, a port's type and its name to each other.
class XcvHandle {
public:
  /// The keyword is "XcvMonitor" with a monitor's name, or "XcvPort" with a port's. An empty server is this computer.
  /// Raises a Win32Exception with the code of what failed; 170 while another window has the way.
  XcvHandle(const std::u16string& server, const std::u16string& keyword, const std::u16string& object);
  ~XcvHandle();
  XcvHandle(const XcvHandle&) = delete;

  /// Null when there is none.
  static HANDLE getCurrent();

private:
  /// Keeps others out until it goes.
  struct Turn {
    Turn();
    ~Turn();
  };

  void openXcvHandle(const std::u16string& server, const std::u16string& name);
  void closeXcvHandle();

  const Turn turn_;
  XcvCalls calls_;  // keeps the monitor loaded where it is called directly
  HANDLE spooler_ = nullptr;
};

}  // namespace kiv
