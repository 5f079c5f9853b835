// The installer of every program that comes with the printer: it installs nothing, but notes how it was called.
//
//   D:\app0\setup.exe|/L:1033      a line of C:\installed.txt: its own place and the arguments
//
// /T:FOLDER unpacks it there, as "setup.bat". As long as there is a C:\hold.txt it works, and others wait for it.

#include <fileapi.h>
#include <windows.h>

#include <string_view>

#include "outside/script/TextFile.h"

static void unpack(const char* own, const std::string& folder) {
  CreateDirectoryA(folder.c_str(), nullptr);
  CopyFileA(own, (folder + "\\setup.bat").c_str(), FALSE);
}

int main(int count, char** words) {
  char own[MAX_PATH];
  GetModuleFileNameA(nullptr, own, sizeof own);
  std::string line = own;
  for (int i = 1; i < count; ++i) {
    constexpr std::string_view kUnpack = "/T:";
    const std::string argument = words[i];
    line += '|' + argument;
    if (argument.starts_with(kUnpack)) unpack(own, argument.substr(kUnpack.size()));
  }
  kiv::TextFile("C:\\installed.txt").append(line);
  while (GetFileAttributesA("C:\\hold.txt") != INVALID_FILE_ATTRIBUTES) Sleep(10);
  return 0;
}
