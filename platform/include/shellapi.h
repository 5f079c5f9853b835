#pragma once
// Starting programs as the shell does, by names that people use.

#include "winbase.h"

constexpr int SE_ERR_NOASSOC = 31;
/// The verb is "open" or null. Programs are found by their bare names, too, when they are registered below
/// HKLM\Software\Microsoft\Windows\CurrentVersion\App Paths. Addresses, with their scheme or from "www." on, and documents are
/// opened by the program that HKEY_CLASSES_ROOT names for them. Above 32 when it has started, else the code.
PLATFORM_API HINSTANCE WINAPI ShellExecuteA(HWND owner, LPCSTR verb, LPCSTR file, LPCSTR arguments,
                                            LPCSTR directory, int show);
