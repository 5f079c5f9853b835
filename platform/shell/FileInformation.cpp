// What the shell shows of a file: its picture, its name and what kind it is.

#include "platform/base/Immortal.h"
#include "platform/gui/gdi/Icon.h"
#include "platform/include/commctrl.h"
#include "platform/include/shellapi.h"
#include "platform/shell/FileClasses.h"
#include "platform/shell/Places.h"
#include "platform/shell/Rooms.h"

namespace platform {
namespace {

using look::FileSign;

/// One for the process, which nobody ends.
struct Signs {
  // Pictures are added in the order of FileSign, so a sign's number is also its index in the list.
  // SHGetFileInfoA relies on this when it returns iIcon.
  HIMAGELIST list = ImageList_Create(kSignSize, kSignSize, ILC_COLOR32 | ILC_MASK, kCount, 1);

  Signs() {
    for (int i = 0; i < kCount; ++i) {
      HICON icon = makeSign(static_cast<FileSign>(i), kSignSize);
      ImageList_AddIcon(list, icon);
      // The list keeps a copy of the picture, so the icon is no longer needed.
      DestroyIcon(icon);
    }
  }
  static constexpr int kCount = static_cast<int>(FileSign::kCount);
};

bool isDrive(const std::string& path) {
  // "C:" and "C:\" are drives; "C:\a" is too long.
  return path.size() <= 3 && path.size() >= 2 && path[1] == ':';
}

FileSign signOf(const std::string& path, bool isFolder, bool isOpen) {
  // Rooms come first because their paths are not on the disk, and all that lies in one has its
  // sign.
  if (const Room* room = findRoom(path)) return room->sign;
  if (isDrive(path)) return FileSign::kDrive;
  if (!isFolder) return FileSign::kDocument;
  return isOpen ? FileSign::kOpenFolder : FileSign::kFolder;
}

std::string nameOf(const std::string& path) {
  const Room* room = findRoom(path);
  // The room itself goes by its title, and what lies in it by all that follows the first
  // backslash, since a printer's name may have more of them. Elsewhere the last part counts:
  // "C:\a\b.txt" gives "b.txt".
  if (room && path == room->name) return room->title;
  if (room) return path.substr(path.find('\\') + 1);
  return isDrive(path) ? path : path.substr(path.find_last_of('\\') + 1);
}

/// As it is registered; else "TXT File".
std::string kindOf(const std::string& path, bool isFolder) {
  if (isInShellOnly(path)) return "System Folder";
  if (isDrive(path)) return "Local Disk";
  if (isFolder) return "File Folder";
  // Two steps: the extension leads to the class, and the unnamed value of the class is the text to
  // show.
  const std::string kind = classOf(path), known = kind.empty() ? "" : readDefault(HKEY_CLASSES_ROOT, kind);
  if (!known.empty()) return known;
  const std::string name = nameOf(path);
  const size_t dot = name.find_last_of('.');
  // "README" and "a." have no extension to show.
  if (dot == std::string::npos || dot + 1 == name.size()) return "File";
  std::string extension = name.substr(dot + 1);
  for (char& letter : extension) letter = static_cast<char>(toupper(static_cast<unsigned char>(letter)));
  return extension + " File";
}

template <size_t size>
void put(const std::string& text, char (&buffer)[size]) {
  // Cuts the text to leave room for the terminator.
  buffer[text.copy(buffer, size - 1)] = '\0';
}

}  // namespace

HICON makeSign(FileSign sign, int size) {
  // The drawing is made for kSignSize only. Other sizes call this function once more for that size
  // and stretch the result.
  if (size == kSignSize)
    return gdi::paintIcon({size, size}, [&](HDC dc) { look::fileSign(dc, {0, 0}, sign); });
  HICON small = makeSign(sign, kSignSize);
  HICON icon = gdi::paintIcon(
      {size, size}, [&](HDC dc) { DrawIconEx(dc, 0, 0, small, size, size, 0, nullptr, DI_NORMAL); });
  DestroyIcon(small);
  return icon;
}

}  // namespace platform

using namespace platform;

DWORD_PTR WINAPI SHGetFileInfoA(LPCSTR path, DWORD, SHFILEINFOA* information, UINT, UINT flags) {
  if (!path || !information) return 0;
  // With SHGFI_PIDL the pointer leads to an item list and not to text.
  std::string file = flags & SHGFI_PIDL ? pathOf(reinterpret_cast<LPCITEMIDLIST>(path)) : path;
  // The disk knows nothing of rooms, so they count as folders without a look at it.
  const DWORD attributes = findRoom(file) ? FILE_ATTRIBUTE_DIRECTORY : GetFileAttributesA(file.c_str());
  if (attributes == INVALID_FILE_ATTRIBUTES) return 0;
  // nameOf would find nothing behind a last backslash. "C:\a\" becomes "C:\a", while "C:\" stays.
  if (file.ends_with('\\') && !isDrive(file)) file.pop_back();
  const bool isFolder = attributes & FILE_ATTRIBUTE_DIRECTORY;
  information->hIcon = nullptr;
  if (flags & SHGFI_DISPLAYNAME) put(nameOf(file), information->szDisplayName);
  if (flags & SHGFI_TYPENAME) put(kindOf(file, isFolder), information->szTypeName);
  // The result is the image list when an index is asked for, otherwise just TRUE.
  if (!(flags & SHGFI_SYSICONINDEX)) return TRUE;
  information->iIcon = static_cast<int>(signOf(file, isFolder, flags & SHGFI_OPENICON));
  return reinterpret_cast<DWORD_PTR>(immortal<Signs>().list);
}
