#pragma once
#include <afxwin.h>
#include <shlobj.h>

#include <memory>
#include <vector>

#include "framework/libraries/ComInitialize.h"

namespace kiv {

/// The icons are the list's.
struct tagMYFOLDERITEM {
  CString name;
  HICON smallIcon, largeIcon;
};

/// For an item of a tree: the list to it, alone and from the desktop on, which is the same here.
struct tagTREEITEMINFO {
  LPITEMIDLIST item, whole;
  void* folder;
  LPARAM data;
};

/// Reads the folders that only the shell has. All go into one list, the last one found first, which grows with each
/// call and lives as long as the object.
class CQNShell32Ext {
public:
  using Items = CList<tagMYFOLDERITEM>;

  CQNShell32Ext() = default;
  CQNShell32Ext(const CQNShell32Ext&) = delete;
  virtual ~CQNShell32Ext();

  /// S_OK from the first look on.
  HRESULT IsInitialized() const { return desktop_ ? S_OK : E_FAIL; }

  // Null when the folder cannot be read.

  const Items* GetCompsOnNetwork() { return read(CSIDL_NETWORK); }
  const Items* GetPrintersOnNetwork() { return read(CSIDL_PRINTERS); }
  const Items* GetRecycleBinItems() { return read(CSIDL_BITBUCKET); }

  /// Its lists stay this object's. Null when there is none.
  std::unique_ptr<tagTREEITEMINFO> GetDesktopInfo();

private:
  bool InitializeEnvironment();
  ComPointer<IShellFolder> GetNode(int folder);
  const Items* read(int folder);
  void add(IShellFolder& folder, LPCITEMIDLIST item, const char* name);

  ComPointer<IShellFolder> desktop_;
  LPITEMIDLIST desktopPlace_ = nullptr;
  Items items_;
  std::vector<HICON> icons_;
};

}  // namespace kiv
