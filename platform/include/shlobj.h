#pragma once
// What the shell keeps for programs: the folders that everybody shares, a dialog that asks for one, all that people see
// of the computer as folders, and links to files.

#include "objbase.h"

// ---- folders --------------------------------------------------------------------------------------------

// The user's own, and below those of all users. The registry names these six, too, in
// Software\Microsoft\Windows\CurrentVersion\Explorer\Shell Folders: "Desktop" in HKEY_CURRENT_USER is "Common Desktop"
// in HKEY_LOCAL_MACHINE. They are always there.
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

// Folders that lie on no drive.
constexpr int CSIDL_DESKTOP = 0;  // of all: what it holds are the drives
constexpr int CSIDL_PRINTERS = 4;
constexpr int CSIDL_BITBUCKET = 10;
constexpr int CSIDL_NETWORK = 18;

/// Of these and of those above. To be freed.
PLATFORM_API HRESULT WINAPI SHGetSpecialFolderLocation(HWND owner, int folder, LPITEMIDLIST* place);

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

// ---- folders as people see them -------------------------------------------------------------------------
// Of the documented interfaces these have the methods that are used here. An item is the list that leads to it from the
// folder that is asked.

constexpr IID IID_IShellFolder = {0x000214E6, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IContextMenu = {0x000214E4, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IExtractIconA = {0x000214EB, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

constexpr UINT STRRET_WSTR = 0;    // to be freed
constexpr UINT STRRET_OFFSET = 1;  // in the item
constexpr UINT STRRET_CSTR = 2;
struct STRRET {
  UINT uType;
  union {
    LPWSTR pOleStr;
    UINT uOffset;
    char cStr[MAX_PATH];
  };
};

constexpr DWORD SHGDN_NORMAL = 0;
constexpr DWORD SHGDN_INFOLDER = 1;
constexpr DWORD SHGDN_FORPARSING = 0x8000;  // all of the way
constexpr DWORD SHCONTF_FOLDERS = 0x20;
constexpr DWORD SHCONTF_NONFOLDERS = 0x40;

struct IEnumIDList : IUnknown {
  /// S_FALSE when fewer were left. They are to be freed.
  virtual HRESULT Next(ULONG count, LPITEMIDLIST* items, ULONG* fetched) = 0;
};

struct IShellFolder : IUnknown {
  virtual HRESULT ParseDisplayName(HWND owner, void* context, LPWSTR name, ULONG* eaten, LPITEMIDLIST* item,
                                   ULONG* attributes) = 0;
  virtual HRESULT EnumObjects(HWND owner, DWORD which, IEnumIDList** items) = 0;
  virtual HRESULT BindToObject(LPCITEMIDLIST item, void* context, REFIID iid, void** folder) = 0;
  /// Of one item: its menu or its icons.
  virtual HRESULT GetUIObjectOf(HWND owner, UINT count, LPCITEMIDLIST* items, REFIID iid, UINT* reserved,
                                void** object) = 0;
  virtual HRESULT GetDisplayNameOf(LPCITEMIDLIST item, DWORD how, STRRET* name) = 0;
};
PLATFORM_API HRESULT WINAPI SHGetDesktopFolder(IShellFolder** folder);

struct IExtractIconA : IUnknown {
  virtual HRESULT GetIconLocation(UINT how, LPSTR file, UINT size, int* index, UINT* flags) = 0;
  /// The sizes are those of both, the small one's in the higher half. They are to be destroyed.
  virtual HRESULT Extract(LPCSTR file, UINT index, HICON* large, HICON* small, UINT sizes) = 0;
};

constexpr UINT CMF_DEFAULTONLY = 1;
constexpr UINT CMF_EXPLORE = 4;
struct CMINVOKECOMMANDINFO {
  DWORD cbSize;
  DWORD fMask;
  HWND hwnd;
  LPCSTR lpVerb;  // or a command's number behind the first one
  LPCSTR lpParameters;
  LPCSTR lpDirectory;
  int nShow;
  DWORD dwHotKey;
  HANDLE hIcon;
};
struct IContextMenu : IUnknown {
  /// Adds the commands, which lie between `first` and `last`.
  virtual HRESULT QueryContextMenu(HMENU menu, UINT index, UINT first, UINT last, UINT how) = 0;
  virtual HRESULT InvokeCommand(CMINVOKECOMMANDINFO* command) = 0;
};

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
