#pragma once
#include <afxwin.h>

namespace kiv {

/// The command that opens a page or a file in the program for web pages; empty when the computer has none.
CString getBrowserCommand(const CString& address);

/// Why the shell has not opened a link, for people: the codes up to 32 of ShellExecute.
CString describeLinkFailure(int code);

}  // namespace kiv
