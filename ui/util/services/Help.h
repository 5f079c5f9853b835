#pragma once
#include <windows.h>

namespace kiv {

// Topics of help files. `data` is the topic's number; for the commands that the system sends for controls it is the table
// of controls and topics.

/// In the help program's own window "main2". Only where that program is missing the system shows the help, in the window
/// that the suffix names (">main2").
void QnlWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR data, const char* windowSuffix);
/// The same for the help on taking part in the counting of use, which is counted, too.
void QnlZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR data, const char* windowSuffix,
                    const char* serialNumber);
/// The system shows it at once; counted, too.
void ZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR data, const char* serialNumber);

}  // namespace kiv
