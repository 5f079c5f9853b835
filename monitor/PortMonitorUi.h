#pragma once
#include <windows.h>

#include <string>

namespace kiv {

/// The dialogs for ports, in a library of their own that is loaded for one call at a time. Older spoolers ask this
/// monitor for them. The answers are the dialogs' own; FALSE with the last error when there is none.
class PortMonitorUi {
public:
  static BOOL addPort(const std::u16string& server, HWND window, const std::u16string& monitorName);
  static BOOL configurePort(const std::string& server, HWND window, const std::string& port);
  static BOOL deletePort(const std::string& server, HWND window, const std::string& port);
};

}  // namespace kiv
