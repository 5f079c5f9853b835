#pragma once
#include <afxwin.h>

namespace kiv {

// What the installation starts: programs of the disc, those that a maker of computers has put on them, and its own.

/// Answers 1 when the program was waited for and has ended, whatever it did; -1 when nobody waits, or when it did not
/// start.
///
/// All waits of the installation are this one. Meanwhile the centre's windows go on working, but the wizard takes
/// neither clicks nor keys: a second one would install beside the first. The wizard may be missing. A WM_QUIT that
/// comes is posted again at the end.
int LaunchProgram(const CString& commandLine, bool waits, CWnd* wizard = nullptr);

/// The line with its program in quotation marks, so that no file that somebody has put beside the path is taken for it:
///
///   C:\Program Files\Vorn\status.exe /T=1  -->  "C:\Program Files\Vorn\status.exe" /T=1     and never C:\Program.exe
///
/// The program is the longest beginning that names a file. Empty when a path leads to none.
CString QuoteProgram(const CString& commandLine);

}  // namespace kiv
