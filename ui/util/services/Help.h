#pragma once
#include <windows.h>

#include <string>

namespace kiv {

// Topics of help files.

/// As a program of its own: the help stays open when the window that asked for it closes. False where that program is
/// missing.
bool startHelpProgram(const std::string& file, DWORD_PTR topic);

/// Shows a topic in the help program's own window "main2". Only where that program is missing the system shows it, in
/// the window that the suffix names (">status").
void QnlWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR topic, const char* windowSuffix);
/// The same for the help on taking part in the counting of use, which is counted, too.
void QnlZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR topic, const char* windowSuffix,
                    const char* serialNumber);
/// The system shows it at once; counted, too. For the commands that come from a control, `data` is a table of controls
/// and topics.
void ZunoWinHelp(HWND owner, const char* file, UINT command, DWORD_PTR data, const char* serialNumber);

}  // namespace kiv
