#pragma once
// Starting programs as the shell does, by names that people use; what it shows of files, and files dropped on windows.

#include "winbase.h"

constexpr int SE_ERR_NOASSOC = 31;
/// The verb is "open" or null. Programs are found by their bare names, too, when they are registered below
/// HKLM\Software\Microsoft\Windows\CurrentVersion\App Paths. Addresses, with their scheme or from "www." on, and
/// documents are opened by the program that HKEY_CLASSES_ROOT names for them. Above 32 when it has started, else the
/// code.
PLATFORM_API HINSTANCE WINAPI ShellExecuteA(HWND owner, LPCSTR verb, LPCSTR file, LPCSTR arguments,
                                            LPCSTR directory, int show);

// ---- what people see of a file --------------------------------------------------------------------------

struct SHFILEINFOA {
  HICON hIcon;  // always null: the list of pictures has them all
  int iIcon;
  DWORD dwAttributes;
  CHAR szDisplayName[MAX_PATH];
  CHAR szTypeName[80];
};

constexpr UINT SHGFI_SMALLICON = 1;  // without meaning: all are 16 pixels wide
constexpr UINT SHGFI_OPENICON = 2;
constexpr UINT SHGFI_PIDL = 8;  // `path` is a list of shlobj.h
constexpr UINT SHGFI_DISPLAYNAME = 0x200;
constexpr UINT SHGFI_TYPENAME = 0x400;
constexpr UINT SHGFI_SYSICONINDEX = 0x4000;

/// Fills what the flags ask for, of a file that is there; else answers 0. With SHGFI_SYSICONINDEX it answers the list
/// of pictures, an HIMAGELIST, which stays the system's.
PLATFORM_API DWORD_PTR WINAPI SHGetFileInfoA(LPCSTR path, DWORD attributes, SHFILEINFOA* information,
                                             UINT size, UINT flags);

// ---- files that people drop -----------------------------------------------------------------------------

struct HDROP__;
/// What WM_DROPFILES brings as wParam, to be finished by who gets it.
using HDROP = HDROP__*;

PLATFORM_API void WINAPI DragAcceptFiles(HWND window, BOOL accepts);
/// The path's length; with the number 0xFFFFFFFF how many there are.
PLATFORM_API UINT WINAPI DragQueryFileA(HDROP drop, UINT number, LPSTR path, UINT size);
/// In the window's client area; FALSE when it was outside.
PLATFORM_API BOOL WINAPI DragQueryPoint(HDROP drop, POINT* point);
PLATFORM_API void WINAPI DragFinish(HDROP drop);
