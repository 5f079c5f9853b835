#pragma once
// What the shell keeps for programs: the folders that everybody shares, a dialog that asks for one, and links to files.

#include "objbase.h"

// ---- folders --------------------------------------------------------------------------------------------

// The user's own, and below those of all users. The registry names these six, too, in
// Software\Microsoft\Windows\CurrentVersion\Explorer\Shell Folders: "Desktop" in HKEY_CURRENT_USER is "Common Desktop" in
// HKEY_LOCAL_MACHINE. They are always there.
constexpr int CSIDL_PROGRAMS = 2;  // the Start menu's
constexpr int CSIDL_STARTMENU = 11;
constexpr int CSIDL_DESKTOPDIRECTORY = 16;
constexpr int CSIDL_COMMON_STARTMENU = 22;
constexpr int CSIDL_COMMON_PROGRAMS = 23;
constexpr int CSIDL_COMMON_DESKTOPDIRECTORY = 25;
constexpr int CSIDL_WINDOWS = 36;
constexpr int CSIDL_SYSTEM = 37;
constexpr int CSIDL_PROGRAM_FILES = 38;

/// Where the folder lies on the Windows version that this is; FALSE for others than these. `path` has room for
/// MAX_PATH characters. The folder itself need not be there, unless it shall be created.
PLATFORM_API BOOL WINAPI SHGetSpecialFolderPathA(HWND owner, LPSTR path, int folder, BOOL create);

// ---- places that people choose --------------------------------------------------------------------------

/// One step on the way to a place: `cb` counts all of its bytes. A list of them ends with a step of 0.
struct SHITEMID {
  USHORT cb;
  BYTE abID[1];
};
struct ITEMIDLIST {
  SHITEMID mkid;
};
using LPITEMIDLIST = ITEMIDLIST*;
using LPCITEMIDLIST = const ITEMIDLIST*;

/// Of the documented methods these are used here.
struct IMalloc : IUnknown {
  virtual void* Alloc(SIZE_T size) = 0;
  virtual void Free(void* memory) = 0;
};
/// For what the shell hands over.
PLATFORM_API HRESULT WINAPI SHGetMalloc(IMalloc** allocator);
/// `path` has room for MAX_PATH characters. FALSE for what lies on no drive.
PLATFORM_API BOOL WINAPI SHGetPathFromIDListA(LPCITEMIDLIST place, LPSTR path);

constexpr UINT BIF_RETURNONLYFSDIRS = 1;  // OK works only for folders of drives
constexpr UINT BIF_STATUSTEXT = 4;        // one more line, for BFFM_SETSTATUSTEXTA

// What the callback gets: the first once, the second with the place as its parameter.
constexpr UINT BFFM_INITIALIZED = 1;
constexpr UINT BFFM_SELCHANGED = 2;
// What it may send the window. A place is a path when wParam is TRUE.
constexpr UINT BFFM_SETSTATUSTEXTA = 1124;
constexpr UINT BFFM_ENABLEOK = 1125;  // by wParam
constexpr UINT BFFM_SETSELECTIONA = 1126;

using BFFCALLBACK = int(CALLBACK*)(HWND window, UINT message, LPARAM parameter, LPARAM data);
struct BROWSEINFOA {
  HWND hwndOwner;
  LPCITEMIDLIST pidlRoot;  // not looked at: all drives are shown
  LPSTR pszDisplayName;    // gets the chosen folder's name; room for MAX_PATH characters
  LPCSTR lpszTitle;
  UINT ulFlags;
  BFFCALLBACK lpfn;
  LPARAM lParam;
  int iImage;
};
/// Asks for a folder. Null when the person has turned back; else to be freed.
PLATFORM_API LPITEMIDLIST WINAPI SHBrowseForFolderA(BROWSEINFOA* question);

// ---- links ----------------------------------------------------------------------------------------------
// Of the documented interfaces these have the methods that are used here.

constexpr CLSID CLSID_ShellLink = {0x00021401, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IShellLinkA = {0x000214EE, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IPersistFile = {0x0000010B, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

/// Texts are cut where a buffer ends; a description or the arguments have at most 1023 characters, a path 259.
struct IShellLinkA : IUnknown {
  /// S_FALSE without a path. There is no file information.
  virtual HRESULT GetPath(LPSTR path, int size, void* information, DWORD flags) = 0;
  virtual HRESULT GetDescription(LPSTR text, int size) = 0;
  virtual HRESULT SetDescription(LPCSTR text) = 0;
  /// The folder in which the program starts.
  virtual HRESULT GetWorkingDirectory(LPSTR path, int size) = 0;
  virtual HRESULT SetWorkingDirectory(LPCSTR path) = 0;
  virtual HRESULT GetArguments(LPSTR text, int size) = 0;
  virtual HRESULT SetArguments(LPCSTR text) = 0;
  /// Without one the target's own icon stands for it.
  virtual HRESULT GetIconLocation(LPSTR path, int size, int* index) = 0;
  virtual HRESULT SetIconLocation(LPCSTR path, int index) = 0;
  virtual HRESULT SetPath(LPCSTR path) = 0;
};

struct IPersistFile : IUnknown {
  virtual HRESULT Load(LPCWSTR path, DWORD mode) = 0;
  /// In place of an older file. Without a path, again to the one that was remembered.
  virtual HRESULT Save(LPCWSTR path, BOOL remember) = 0;
};
