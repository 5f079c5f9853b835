/*
 * Feeds arbitrary bytes to the resource loader: the input becomes a library in the Windows system
 * directory, is loaded by its bare name, and its entries are read as bitmaps, icons, cursors,
 * strings and version blocks. The ElfFile check has to come before LoadLibraryA.
 */
#include <fstream>

#include "platform/files/Paths.h"
#include "platform/include/winuser.h"
#include "platform/include/winver.h"
#include "platform/modules/ElfFile.h"

static void look(std::string_view bytes) {
  // Going through volatile makes the compiler keep each read, so a range that reaches too far is
  // really touched.
  for (volatile const char& byte : bytes) (void)byte;
}

static void readVersion() {
  std::vector<char> version(GetFileVersionInfoSizeA("fuzzed", nullptr));
  if (version.empty() ||
      !GetFileVersionInfoA("fuzzed", 0, static_cast<DWORD>(version.size()), version.data()))
    return;
  for (const char* block : {"\\", "\\VarFileInfo\\Translation", "\\StringFileInfo\\040904E4\\CompanyName"}) {
    LPVOID value;
    UINT size;
    if (VerQueryValueA(version.data(), block, &value, &size)) look({static_cast<char*>(value), size});
  }
}

// A module without code, whatever stands in it: its resources are read by all calls that do so.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static const std::string kFile = platform::linuxPath("C:\\WINDOWS\\system32\\fuzzed.dll");
  // The stream is a temporary, closed at the end of this statement, so ElfFile and LoadLibraryA
  // find the bytes on disk.
  std::ofstream(kFile, std::ios::binary)
      .write(reinterpret_cast<const char*>(bytes), static_cast<std::streamsize>(size));
  const platform::ElfFile file(kFile);
  if (!file.isOnlyResources()) return 0;  // its code would run
  HMODULE module = LoadLibraryA("fuzzed");
  for (auto& entry : file.resources().entries()) {
    look(entry.data());
    LPCSTR name = MAKEINTRESOURCEA(entry.name);
    for (UINT how : {LR_DEFAULTCOLOR, LR_CREATEDIBSECTION | LR_LOADMAP3DCOLORS})
      for (int width : {0, 7}) DeleteObject(LoadImageA(module, name, IMAGE_BITMAP, width, 0, how));
    for (UINT type : {IMAGE_ICON, IMAGE_CURSOR})
      DestroyIcon(static_cast<HICON>(LoadImageA(module, name, type, 16, 0, LR_DEFAULTCOLOR)));
    char text[100];
    // Strings lie in blocks of 16, counted from 1: block 2 holds the ids 16 to 31.
    for (UINT id = 0; id < 16; ++id) LoadStringA(module, entry.name * 16 - 16 + id, text, sizeof text);
  }
  readVersion();
  FreeLibrary(module);
  return 0;
}
