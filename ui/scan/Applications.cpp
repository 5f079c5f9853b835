#include "ui/scan/Applications.h"

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"

namespace kiv {
namespace {

constexpr char kWindows[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion";

/// Empty when there is none.
CString readText(const std::string& path, const char* name) {
  std::string text;
  guard([&] {
    if (registryKeyExists(path, HKEY_LOCAL_MACHINE)) RegistryKey(path).getValue(name, text);
  });
  return CString(text.c_str()).Left(MAX_PATH);
}

bool isThere(const CString& path) {
  WIN32_FIND_DATAA found;
  const HANDLE search = FindFirstFileA(path, &found);
  if (search != INVALID_HANDLE_VALUE) FindClose(search);
  return search != INVALID_HANDLE_VALUE;
}

/// The Windows folder is where its sounds are.
CString inWindows(LPCSTR name) {
  const CString sounds = readText(kWindows, "MediaPath");
  return sounds.Left(sounds.ReverseFind('\\') + 1) + name;
}

CString inPrograms(LPCSTR name) {
  return readText(kWindows, "ProgramFilesDir") + name;
}

CString firstOf(const CString& first, const CString& second) {
  return isThere(first) ? first : second;
}

CString findPhotoEditor() {
  char path[MAX_PATH] = "";
  GetModuleFileNameA(nullptr, path, sizeof path);
  const CString program = path;
  return program.Left(program.ReverseFind('\\') + 1) + "vimpel.exe";
}

CString findReader() {
  const std::string reader = "SOFTWARE\\Adobe\\Acrobat Reader\\";
  CString folder = readText(reader + "5.0\\InstallPath", "");
  if (folder.IsEmpty()) folder = readText(reader + "6.0\\InstallPath", "");
  return folder + "\\AcroRd32.exe";
}

}  // namespace

const std::vector<PictureApplication>& getApplications() {
  static const std::vector<LPCSTR> kPictures{"JPG", "TIF", "PCX", "PNG", "BMP", "CMP", "PSD"};
  static const std::vector<PictureApplication> applications{
      {"Internet Explorer",
       [] { return readText(std::string(kWindows) + "\\App Paths\\IEXPLORE.EXE", ""); },
       "Cannot find IEXPLORE.EXE file",
       {"JPG"},
       "JPG",
       {}},
      {"Quenlor Photo Editor", findPhotoEditor, "Cannot find Photo Editor file", kPictures, "JPG", {}},
      {"Microsoft Paint",
       [] { return firstOf(inPrograms("\\Accessories\\MSPAINT.EXE"), inWindows("System32\\MSPAINT.EXE")); },
       "Cannot find MSPAINT.exe file",
       {"BMP", "TIF", "JPG", "PCX"},
       "BMP",
       {}},
      {"Notepad",
       [] { return inWindows("NOTEPAD.EXE"); },
       "Cannot find NOTEPAD.exe file",
       {"TXT"},
       "TXT",
       12},
      {"Wordpad",
       [] {
         return firstOf(inPrograms("\\Accessories\\WORDPAD.EXE"),
                        inPrograms("\\Windows NT\\Accessories\\WORDPAD.EXE"));
       },
       "Cannot find WORDPAD.exe file",
       {"RTF", "TXT"},
       "RTF",
       13},
      {"Acrobat Reader", findReader, "Cannot find Acrobat Reader", {"PDF"}, "PDF", 11},
      {"Other",
       [] { return CString("Please enter application path here. . . "); },
       nullptr,
       kPictures,
       "JPG",
       {}},
  };
  return applications;
}

}  // namespace kiv
