#pragma once
#include <afxwin.h>
#include <shlobj.h>

namespace kiv {

/// What programs do with the shell's lists of items. Lists that are answered are freed by the shell's allocator; null,
/// or FALSE, when there is none.
class CShellPidl {
public:
  static LPITEMIDLIST Next(LPCITEMIDLIST list);
  /// In bytes, with the end; 0 for null.
  static UINT GetSize(LPCITEMIDLIST list);
  /// Zeros.
  static LPITEMIDLIST CreatePidl(UINT size);
  static void Free(LPITEMIDLIST list);
  /// The second one below the first, which may be null.
  static LPITEMIDLIST ConcatPidls(LPCITEMIDLIST first, LPCITEMIDLIST second);
  /// The first item alone.
  static LPITEMIDLIST CopyITEMID(IMalloc* allocator, LPCITEMIDLIST list);

  /// `name` has room for MAX_PATH characters.
  static BOOL GetName(IShellFolder* folder, LPCITEMIDLIST item, DWORD how, char* name);
  /// The way to the item from the desktop.
  static LPITEMIDLIST GetFullyQualPidl(IShellFolder* folder, LPCITEMIDLIST item);
  /// In the system's list of small pictures. The flags have SHGFI_PIDL.
  static int GetItemIcon(LPCITEMIDLIST item, UINT flags);

  /// Offers to open the item, in a menu at that place of the screen. Null as folder is the desktop. TRUE also when the
  /// person chooses nothing.
  static BOOL DoTheMenuThing(HWND window, IShellFolder* folder, LPCITEMIDLIST item, const POINT* place);
};

}  // namespace kiv
