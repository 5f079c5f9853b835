#pragma once
#include <afxwin.h>

namespace kiv {

/// Up to here ShellExecute answers a failure.
constexpr INT_PTR kLastShellFailure = 32;
/// What people know as the colour of links into the web.
constexpr COLORREF kWebLink = 0xFF0000;

/// The command that opens a page or a file in the program for web pages; empty when the computer has none.
CString getBrowserCommand(const CString& address);

/// Starts it beside this program; the system's code when it does not start.
DWORD startBrowser(const CString& command);

/// Why the shell has not opened a link, for people.
CString describeLinkFailure(int code);

}  // namespace kiv
