// What the shell shows of a file: its picture, its name and what kind it is.

#include "platform/base/Immortal.h"
#include "platform/gui/look/FileSigns.h"
#include "platform/include/commctrl.h"
#include "platform/include/shellapi.h"
#include "platform/shell/FileClasses.h"
#include "platform/shell/Places.h"

namespace platform {
namespace {

using look::FileSign;

/// One for the process, which nobody ends.
struct Signs {
  HIMAGELIST list;

  Signs() {
    constexpr int kSize = 16, kCount = static_cast<int>(FileSign::kCount);
    constexpr COLORREF kSeenThrough = RGB(255, 0, 255);
    list = ImageList_Create(kSize, kSize, ILC_COLOR32 | ILC_MASK, kCount, 1);
    HDC dc = CreateCompatibleDC(nullptr);
    HBITMAP pictures = CreateBitmap(kSize * kCount, kSize, 1, 32, nullptr);
    HGDIOBJ old = SelectObject(dc, pictures);
    const RECT all{0, 0, kSize * kCount, kSize};
    HBRUSH ground = CreateSolidBrush(kSeenThrough);
    FillRect(dc, &all, ground);
    DeleteObject(ground);
    for (int i = 0; i < kCount; ++i) look::fileSign(dc, {i * kSize, 0}, static_cast<FileSign>(i));
    SelectObject(dc, old);
    DeleteDC(dc);
    ImageList_AddMasked(list, pictures, kSeenThrough);
    DeleteObject(pictures);
  }
};

bool isDrive(const std::string& path) {
  return path.size() <= 3 && path.size() >= 2 && path[1] == ':';
}

FileSign signOf(const std::string& path, bool isFolder, bool isOpen) {
  if (isDrive(path)) return FileSign::kDrive;
  if (!isFolder) return FileSign::kDocument;
  return isOpen ? FileSign::kOpenFolder : FileSign::kFolder;
}

std::string nameOf(const std::string& path) {
  return isDrive(path) ? path : path.substr(path.find_last_of('\\') + 1);
}

/// As it is registered; else "TXT File".
std::string kindOf(const std::string& path, bool isFolder) {
  if (isDrive(path)) return "Local Disk";
  if (isFolder) return "File Folder";
  const std::string kind = classOf(path), known = kind.empty() ? "" : readDefault(HKEY_CLASSES_ROOT, kind);
  if (!known.empty()) return known;
  const std::string name = nameOf(path);
  const size_t dot = name.find_last_of('.');
  if (dot == std::string::npos || dot + 1 == name.size()) return "File";
  std::string extension = name.substr(dot + 1);
  for (char& letter : extension) letter = static_cast<char>(toupper(static_cast<unsigned char>(letter)));
  return extension + " File";
}

template <size_t size>
void put(const std::string& text, char (&buffer)[size]) {
  buffer[text.copy(buffer, size - 1)] = '\0';
}

}  // namespace
}  // namespace platform

using namespace platform;

DWORD_PTR WINAPI SHGetFileInfoA(LPCSTR path, DWORD, SHFILEINFOA* information, UINT, UINT flags) {
  if (!path || !information) return 0;
  std::string file = flags & SHGFI_PIDL ? pathOf(reinterpret_cast<LPCITEMIDLIST>(path)) : path;
  const DWORD attributes = GetFileAttributesA(file.c_str());
  if (attributes == INVALID_FILE_ATTRIBUTES) return 0;
  if (file.ends_with('\\') && !isDrive(file)) file.pop_back();
  const bool isFolder = attributes & FILE_ATTRIBUTE_DIRECTORY;
  information->hIcon = nullptr;
  if (flags & SHGFI_DISPLAYNAME) put(nameOf(file), information->szDisplayName);
  if (flags & SHGFI_TYPENAME) put(kindOf(file, isFolder), information->szTypeName);
  if (!(flags & SHGFI_SYSICONINDEX)) return TRUE;
  information->iIcon = static_cast<int>(signOf(file, isFolder, flags & SHGFI_OPENICON));
  return reinterpret_cast<DWORD_PTR>(immortal<Signs>().list);
}
