#pragma once
// The dialogs that ask for a file, one to open and one to save, and for a colour.

#include "winuser.h"

constexpr DWORD OFN_OVERWRITEPROMPT = 0x2;  // asks before an existing file is taken
constexpr DWORD OFN_HIDEREADONLY = 0x4;
constexpr DWORD OFN_NOCHANGEDIR = 0x8;  // the current folder is never changed, with or without it
constexpr DWORD OFN_PATHMUSTEXIST = 0x800;
constexpr DWORD OFN_FILEMUSTEXIST = 0x1000;
constexpr DWORD OFN_EXPLORER = 0x80000;

/// `lpstrFilter` has pairs of texts, "Lists\0*.lst\0All files\0*.*\0\0"; nFilterIndex counts them from 1. `lpstrFile`
/// begins as the name that is offered and ends as the whole path. `lpstrDefExt`, with its dot or without, is put behind
/// a name that has none.
struct OPENFILENAMEA {
  DWORD lStructSize;
  HWND hwndOwner;
  HINSTANCE hInstance;
  LPCSTR lpstrFilter;
  LPSTR lpstrCustomFilter;
  DWORD nMaxCustFilter;
  DWORD nFilterIndex;
  LPSTR lpstrFile;
  DWORD nMaxFile;
  LPSTR lpstrFileTitle;  // gets the name without its folder
  DWORD nMaxFileTitle;
  LPCSTR lpstrInitialDir;
  LPCSTR lpstrTitle;
  DWORD Flags;
  WORD nFileOffset;  // where the name begins in lpstrFile
  WORD nFileExtension;
  LPCSTR lpstrDefExt;
  LPARAM lCustData;
  FARPROC lpfnHook;  // not called
  LPCSTR lpTemplateName;
};
using OPENFILENAME = OPENFILENAMEA;
using LPOPENFILENAMEA = OPENFILENAMEA*;
/// The oldest form is still the only one.
constexpr DWORD OPENFILENAME_SIZE_VERSION_400 = sizeof(OPENFILENAMEA);

constexpr DWORD CDERR_STRUCTSIZE = 0x1;
constexpr DWORD FNERR_BUFFERTOOSMALL = 0x3003;

/// FALSE when people cancel, or when CommDlgExtendedError says more.
PLATFORM_API BOOL WINAPI GetOpenFileNameA(LPOPENFILENAMEA question);
PLATFORM_API BOOL WINAPI GetSaveFileNameA(LPOPENFILENAMEA question);
/// Why the last of these calls of this thread failed; 0 after Cancel.
PLATFORM_API DWORD WINAPI CommDlgExtendedError();

constexpr DWORD CC_RGBINIT = 0x1;  // begins with rgbResult
constexpr DWORD CC_FULLOPEN = 0x2;
constexpr DWORD CC_ANYCOLOR = 0x100;

struct CHOOSECOLORA {
  DWORD lStructSize;
  HWND hwndOwner;
  HWND hInstance;
  COLORREF rgbResult;
  COLORREF* lpCustColors;  // 16 of the program's own; not shown
  DWORD Flags;
  LPARAM lCustData;
  FARPROC lpfnHook;  // not called
  LPCSTR lpTemplateName;
};
/// FALSE when the person has turned back.
PLATFORM_API BOOL WINAPI ChooseColorA(CHOOSECOLORA* question);
