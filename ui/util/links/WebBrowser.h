#pragma once
#include <afxwin.h>

namespace kiv {

/// Up to here ShellExecute answers a failure.
constexpr INT_PTR kLastShellFailure = 32;

/// The command that opens a page or a file in the program for web pages; empty when the computer has none.
CString getBrowserCommand(const CString& address);

/// Why the shell has not opened a link, for people.
CString describeLinkFailure(int code);

}  // namespace kiv
