#pragma once
// The terminal that a program was started at, as far as a question and its answer need it.

#include "winbase.h"

constexpr DWORD STD_INPUT_HANDLE = static_cast<DWORD>(-10);
constexpr DWORD ENABLE_LINE_INPUT = 2;

constexpr DWORD ATTACH_PARENT_PROCESS = static_cast<DWORD>(-1);

/// A program that was started without a console takes its starter's for input and output, and gets no more input once
/// that one has ended. 5 for a program that was started otherwise, 6 when the starter has none; 50 for other processes.
PLATFORM_API BOOL WINAPI AttachConsole(DWORD process);
/// The standard input only. The handle is the process's: nobody closes it.
PLATFORM_API HANDLE WINAPI GetStdHandle(DWORD which);
/// Fails with 6 for what is no terminal.
PLATFORM_API BOOL WINAPI GetConsoleMode(HANDLE console, LPDWORD mode);
/// Waits for a line, and gives it with its end as far as the buffer goes. No bytes: nothing will come any more.
PLATFORM_API BOOL WINAPI ReadConsoleA(HANDLE console, LPVOID buffer, DWORD size, LPDWORD done,
                                      LPVOID control);
