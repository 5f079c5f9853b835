// All that people see of the computer, as folders: its drives, and the rooms that only the shell has.

#include <algorithm>
#include <cstdlib>
#include <deque>

#include "platform/base/LastError.h"
#include "platform/com/Component.h"
#include "platform/gui/dialogs/Folder.h"
#include "platform/include/shellapi.h"
#include "platform/include/winuser.h"
#include "platform/shell/Places.h"
#include "platform/shell/Rooms.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

// Hands out the names of a folder's contents, each as a list of one step that counts from that
// folder.
class Items : public Component<IEnumIDList> {
public:
  explicit Items(std::vector<std::string> names) : left_(names.begin(), names.end()) {}

  HRESULT Next(ULONG count, LPITEMIDLIST* items, ULONG* fetched) override {
    // Only a caller who wants a single item can do without the count, since the result tells him
    // enough.
    if (!items || (count != 1 && !fetched)) return E_POINTER;
    ULONG done = 0;
    // What is handed out leaves the queue, so the next call goes on from there. Of three names,
    // two calls for 2 give two with S_OK, then one with S_FALSE.
    for (; done < count && !left_.empty(); left_.pop_front()) items[done++] = makeWay({left_.front()});
    if (fetched) *fetched = done;
    return done == count ? S_OK : S_FALSE;
  }

private:
  std::deque<std::string> left_;
};

// Gives the icon of a path in two steps: GetIconLocation names a file and an index, and Extract
// draws the sign with that index. The file is only a name for the caller; Extract does not look at
// it.
class Icons : public Component<IExtractIconA> {
public:
  explicit Icons(std::string path) : Component(IID_IExtractIconA), path_(std::move(path)) {}

  HRESULT GetIconLocation(UINT, LPSTR file, UINT size, int* index, UINT* flags) override {
    constexpr std::string_view kFile = "C:\\WINDOWS\\system32\\shell32.dll";
    SHFILEINFOA information{};
    // The size must be greater than the length, which leaves a place for the terminator written
    // below.
    if (!file || size <= kFile.size() || !index || !flags) return E_INVALIDARG;
    if (!SHGetFileInfoA(path_.c_str(), 0, &information, sizeof information, SHGFI_SYSICONINDEX))
      return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
    file[kFile.copy(file, size)] = '\0';
    *index = information.iIcon;
    *flags = 0;
    return S_OK;
  }

  HRESULT Extract(LPCSTR, UINT index, HICON* large, HICON* small, UINT sizes) override {
    // Checked before the casts, since an index from outside may be no FileSign.
    if (index >= static_cast<UINT>(look::FileSign::kCount)) return E_INVALIDARG;
    // One number holds both sizes: 0x00100020 asks for a large icon of 32 and a small one of 16.
    if (large) *large = makeSign(static_cast<look::FileSign>(index), LOWORD(sizes));
    if (small) *small = makeSign(static_cast<look::FileSign>(index), HIWORD(sizes));
    return S_OK;
  }

private:
  const std::string path_;
};

/// "Open", by the number under which programs look for it.
class Menu : public Component<IContextMenu> {
public:
  explicit Menu(std::string path) : Component(IID_IContextMenu), path_(std::move(path)) {}

  HRESULT QueryContextMenu(HMENU menu, UINT, UINT first, UINT last, UINT) override {
    // The entry's number is the caller's first plus kOpen. With first 1 it is 27, so last has to
    // be at least 27.
    if (first + kOpen > last || !AppendMenuA(menu, MF_STRING, first + kOpen, "&Open")) return E_FAIL;
    // By the rule of this interface, success tells the highest offset used plus one, here 27, and
    // not S_OK.
    return kOpen + 1;
  }

  HRESULT InvokeCommand(CMINVOKECOMMANDINFO* command) override {
    // The verb is compared as a number, the offset from first. A verb given as text is an address
    // and is refused.
    if (!command || reinterpret_cast<ULONG_PTR>(command->lpVerb) != kOpen) return E_INVALIDARG;
    const auto code = reinterpret_cast<ULONG_PTR>(ShellExecuteA(
        command->hwnd, nullptr, path_.c_str(), command->lpParameters, command->lpDirectory, command->nShow));
    // ShellExecuteA reports success by a value above 32.
    return code > 32 ? S_OK : HRESULT_FROM_WIN32(static_cast<DWORD>(code));
  }

private:
  static constexpr UINT kOpen = 26;
  const std::string path_;
};

// A folder is nothing but its path. Items come as lists that count from it, and the methods turn
// them into whole paths with pathOf and below. What they make for a subfolder, a menu or an icon
// keeps a path of its own and does not need this object any more.
class ShellFolder : public Component<IShellFolder> {
public:
  explicit ShellFolder(std::string path) : Component(IID_IShellFolder), path_(std::move(path)) {}

  HRESULT ParseDisplayName(HWND, void*, LPWSTR name, ULONG* eaten, LPITEMIDLIST* item, ULONG*) override {
    if (!name || !item) return E_POINTER;
    *item = nullptr;
    // On the desktop path_ is empty, so the text is a whole path by itself.
    const std::string text = fromUtf16(name), path = below(text);
    SHFILEINFOA information;
    // Without flags this only finds out whether the path exists. Then a whole path, typed at the
    // desktop, is split into its steps, while a name in another folder stays one step.
    if (!SHGetFileInfoA(path.c_str(), 0, &information, sizeof information, 0))
      return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
    *item = path_.empty() ? makePlace(path) : makeWay({text});
    // The name is taken as a whole or refused, so no part is left over.
    if (eaten) *eaten = static_cast<ULONG>(text.size());
    return S_OK;
  }

  HRESULT EnumObjects(HWND, DWORD which, IEnumIDList** items) override {
    if (!items) return E_POINTER;
    *items = new Items(names(which));
    return S_OK;
  }

  HRESULT BindToObject(LPCITEMIDLIST item, void*, REFIID iid, void** folder) override {
    if (!item || !folder) return E_POINTER;
    // The item may have several steps; pathOf joins them, so deeper folders are reached at once.
    return give(new ShellFolder(below(pathOf(item))), iid, folder);
  }

  HRESULT GetUIObjectOf(HWND, UINT count, LPCITEMIDLIST* items, REFIID iid, UINT*, void** object) override {
    if (!items || !object) return E_POINTER;
    // Menus and icons are made for one item at a time.
    if (count != 1) return E_INVALIDARG;
    const std::string path = below(pathOf(*items));
    // Whatever is not a menu is asked of Icons, whose QueryInterface has the last word on iid.
    return iid == IID_IContextMenu ? give(new Menu(path), iid, object) : give(new Icons(path), iid, object);
  }

  HRESULT GetDisplayNameOf(LPCITEMIDLIST item, DWORD how, STRRET* name) override {
    if (!item || !name) return E_POINTER;
    const std::string path = below(pathOf(item));
    // The text stands in the structure itself, so the caller has nothing to free.
    name->uType = STRRET_CSTR;
    SHFILEINFOA information{};
    // For parsing, the whole path is the answer and the disk is not asked. Otherwise the name to
    // show is needed, and it fails for what does not exist.
    if (!(how & SHGDN_FORPARSING) &&
        !SHGetFileInfoA(path.c_str(), 0, &information, sizeof information, SHGFI_DISPLAYNAME))
      return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
    const std::string text = how & SHGDN_FORPARSING ? path : information.szDisplayName;
    name->cStr[text.copy(name->cStr, sizeof name->cStr - 1)] = '\0';
    return S_OK;
  }

private:
  /// With the maker's reference given up.
  static HRESULT give(IUnknown* made, REFIID iid, void** object) {
    // On success the caller holds a reference of his own. On failure Release gives up the only
    // one, and the object goes.
    const HRESULT code = made->QueryInterface(iid, object);
    made->Release();
    return code;
  }

  std::string below(const std::string& item) const {
    // Puts a backslash only where one is missing: "C:\" and "a" give "C:\a", "C:\a" and "b" give
    // "C:\a\b". With either side empty the other stays as it is.
    return path_.empty() || item.empty() || path_.ends_with('\\') ? path_ + item : path_ + "\\" + item;
  }

  std::vector<std::string> names(DWORD which) const {
    const Room* room = findRoom(path_);
    // Rooms come before the disk, which has no such path. What is in them counts as files, so a
    // caller who wants only folders gets nothing.
    if (room) return which & SHCONTF_NONFOLDERS ? room->items() : std::vector<std::string>();
    // The desktop shows the drives, which count as folders.
    if (path_.empty()) return which & SHCONTF_FOLDERS ? drives() : std::vector<std::string>();
    const Folder folder = Folder::read(path_, "*.*");
    std::vector<std::string> all;
    // Folders stand before files.
    if (which & SHCONTF_FOLDERS) all = folder.folders;
    if (which & SHCONTF_NONFOLDERS) all.insert(all.end(), folder.files.begin(), folder.files.end());
    return all;
  }

  const std::string path_;  // empty for the desktop
};

}  // namespace
}  // namespace platform

using namespace platform;

HRESULT WINAPI SHGetDesktopFolder(IShellFolder** folder) {
  if (!folder) return E_POINTER;
  *folder = new ShellFolder("");
  return S_OK;
}

HRESULT WINAPI SHGetSpecialFolderLocation(HWND, int folder, LPITEMIDLIST* place) {
  if (!place) return E_POINTER;
  *place = nullptr;
  char path[MAX_PATH] = "";
  // Rooms have no path on a drive, so they are looked up before SHGetSpecialFolderPathA is asked.
  // The desktop leaves path empty, which gives a list without steps, not a null pointer, and so
  // S_OK.
  if (const Room* room = findRoom(folder))
    *place = makePlace(room->name);
  else if (folder == CSIDL_DESKTOP || SHGetSpecialFolderPathA(nullptr, path, folder, FALSE))
    *place = makePlace(path);
  return *place ? S_OK : E_INVALIDARG;
}
