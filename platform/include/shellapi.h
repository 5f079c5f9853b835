#pragma once
// Starting programs as the shell does, by names that people use.

#include "winbase.h"

/// Programs are found by their bare names, too, when they are registered below
/// HKLM\Software\Microsoft\Windows\CurrentVersion\App Paths. The verb is "open" or null, and the file a program: there are no
/// associations of documents. Above 32 when it has started, else the code.
PLATFORM_API HINSTANCE WINAPI ShellExecuteA(HWND owner, LPCSTR verb, LPCSTR file, LPCSTR arguments,
                                            LPCSTR directory, int show);
