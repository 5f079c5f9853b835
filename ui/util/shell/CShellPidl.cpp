#include "ui/util/shell/CShellPidl.h"

#include <shellapi.h>

#include <algorithm>
#include <cstring>

#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"
#include "ui/util/registry/CRegistry.h"

namespace kiv {
namespace {

constexpr UINT kEnd = sizeof(USHORT);

ComPointer<IMalloc> shellsAllocator() {
  IMalloc* allocator = nullptr;
  return SUCCEEDED(SHGetMalloc(&allocator)) ? ComPointer(allocator) : ComPointer<IMalloc>();
}

ComPointer<IShellFolder> desktop() {
  IShellFolder* folder = nullptr;
  return SUCCEEDED(SHGetDesktopFolder(&folder)) ? ComPointer(folder) : ComPointer<IShellFolder>();
}

void copyName(const char* text, char* name) {
  name[std::string_view(text).copy(name, MAX_PATH - 1)] = '\0';
}

class PopupMenu {
public:
  PopupMenu() : menu_(CreatePopupMenu()) {}
  ~PopupMenu() { DestroyMenu(menu_); }
  PopupMenu(const PopupMenu&) = delete;
  operator HMENU() const { return menu_; }

private:
  const HMENU menu_;
};

ComPointer<IContextMenu> menuOf(HWND window, IShellFolder& folder, LPCITEMIDLIST item) {
  void* object = nullptr;
  const HRESULT code = folder.GetUIObjectOf(window, 1, &item, IID_IContextMenu, nullptr, &object);
  return SUCCEEDED(code) ? ComPointer(static_cast<IContextMenu*>(object)) : ComPointer<IContextMenu>();
}

}  // namespace

LPITEMIDLIST CShellPidl::Next(LPCITEMIDLIST list) {
  auto* bytes = const_cast<BYTE*>(reinterpret_cast<const BYTE*>(list));
  return reinterpret_cast<LPITEMIDLIST>(bytes + list->mkid.cb);
}

UINT CShellPidl::GetSize(LPCITEMIDLIST list) {
  if (!list) return 0;
  UINT size = kEnd;
  for (; list->mkid.cb; list = Next(list)) size += list->mkid.cb;
  return size;
}

LPITEMIDLIST CShellPidl::CreatePidl(UINT size) {
  auto allocator = shellsAllocator();
  void* memory = allocator ? allocator->Alloc(size) : nullptr;
  return static_cast<LPITEMIDLIST>(memory ? std::memset(memory, 0, size) : nullptr);
}

void CShellPidl::Free(LPITEMIDLIST list) {
  if (auto allocator = shellsAllocator(); list && allocator) allocator->Free(list);
}

LPITEMIDLIST CShellPidl::ConcatPidls(LPCITEMIDLIST first, LPCITEMIDLIST second) {
  const UINT size = first ? GetSize(first) - kEnd : 0, more = GetSize(second);
  LPITEMIDLIST whole = CreatePidl(size + std::max(more, kEnd));
  if (!whole) return nullptr;
  auto* bytes = reinterpret_cast<BYTE*>(whole);
  if (size) std::memcpy(bytes, first, size);
  if (more) std::memcpy(bytes + size, second, more);
  return whole;
}

LPITEMIDLIST CShellPidl::CopyITEMID(IMalloc* allocator, LPCITEMIDLIST list) {
  const UINT size = list->mkid.cb;
  auto* copy = static_cast<BYTE*>(allocator->Alloc(size + kEnd));
  if (!copy) return nullptr;
  std::memcpy(copy, list, size);
  std::memset(copy + size, 0, kEnd);  // whatever follows
  return reinterpret_cast<LPITEMIDLIST>(copy);
}

BOOL CShellPidl::GetName(IShellFolder* folder, LPCITEMIDLIST item, DWORD how, char* name) {
  STRRET found{};
  if (FAILED(folder->GetDisplayNameOf(item, how, &found))) return FALSE;
  switch (found.uType) {
    case STRRET_WSTR:
      copyName(toNarrowString(found.pOleStr, MAX_PATH).c_str(), name);
      if (auto allocator = shellsAllocator()) allocator->Free(found.pOleStr);
      return TRUE;
    case STRRET_OFFSET:
      copyName(reinterpret_cast<const char*>(item) + found.uOffset, name);
      return TRUE;
    case STRRET_CSTR:
      copyName(found.cStr, name);
      return TRUE;
    default:
      return FALSE;
  }
}

LPITEMIDLIST CShellPidl::GetFullyQualPidl(IShellFolder* folder, LPCITEMIDLIST item) {
  char name[MAX_PATH];
  auto top = desktop();
  if (!top || !GetName(folder, item, SHGDN_FORPARSING, name)) return nullptr;
  LPITEMIDLIST whole = nullptr;
  auto wide = toWideString(name);
  return SUCCEEDED(top->ParseDisplayName(nullptr, nullptr, wide.data(), nullptr, &whole, nullptr)) ? whole
                                                                                                   : nullptr;
}

int CShellPidl::GetItemIcon(LPCITEMIDLIST item, UINT flags) {
  SHFILEINFOA information{};
  SHGetFileInfoA(reinterpret_cast<LPCSTR>(item), 0, &information, sizeof information, flags);
  return information.iIcon;
}

BOOL CShellPidl::DoTheMenuThing(HWND window, IShellFolder* folder, LPCITEMIDLIST item, const POINT* place) {
  constexpr UINT kFirst = 1, kLast = 0x7FFF, kOffered = 27;
  auto parent = folder ? ComPointer<IShellFolder>::share(folder) : desktop();
  auto commands = parent ? menuOf(window, *parent, item) : ComPointer<IContextMenu>();
  if (!commands) return FALSE;
  PopupMenu menu;
  const UINT how = CRegistry::GetOSVer() == CRegistry::kWin2000 ? CMF_DEFAULTONLY : CMF_EXPLORE;
  if (!menu || FAILED(commands->QueryContextMenu(menu, 0, kFirst, kLast, how))) return FALSE;
  // Separators are number 0.
  for (UINT id = 0; id <= kLast; ++id)
    while (id != kOffered && DeleteMenu(menu, id, MF_BYCOMMAND)) {
    }
  const int chosen =
      TrackPopupMenu(menu, TPM_RETURNCMD | TPM_RIGHTBUTTON, place->x, place->y, 0, window, nullptr);
  if (!chosen) return TRUE;
  CMINVOKECOMMANDINFO command{};
  command.cbSize = sizeof command;
  command.hwnd = window;
  command.lpVerb = MAKEINTRESOURCEA(chosen - kFirst);
  command.nShow = SW_SHOWNORMAL;
  return SUCCEEDED(commands->InvokeCommand(&command));
}

}  // namespace kiv
