/*
 * Works out where the product's programs should be and whether they are there. The paths start
 * from the Program Files folder, which is read from the registry anew at each call, and go on with
 * the product's options. When that folder is unknown, an empty path passes through to the
 * existence check, which answers no without asking the file system.
 */
#include "ui/status/wizard/ProgramPlaces.h"

#include "framework/base/Exception.h"
#include "framework/settings/RegistryKey.h"
#include "ui/status/centre/StatusLibrary.h"

namespace kiv {
namespace {

CString below(const char* folder, const char* program) {
  const CString programs = GetProgramFilesDir();
  // The parts are joined as they are, so the options have to bring the backslashes themselves.
  return programs.IsEmpty() ? programs : programs + getOption(folder) + getOption(program);
}

bool verify(const char* what, const CString& path) {
  shared().spy.OutputData(what);
  shared().spy.OutputData(path);
  return FileExists(path);
}

}  // namespace

CString GetProgramFilesDir() {
  std::string folder;
  guard([&] {
    RegistryKey windows("SOFTWARE\\Microsoft\\Windows\\CurrentVersion", false, HKEY_LOCAL_MACHINE);
    windows.getValue("ProgramFilesDir", folder);
  });
  if (folder.empty()) shared().spy.OutputData("Could not read ProgramFilesDir from registry");
  return folder.c_str();
}

CString GetAIOExePath() {
  return below("IDO_AIO_EXECUTABLENAME_PATH", "IDO_AIO_EXE");
}
CString GetLaunchpadExePath() {
  return below("IDO_LAUNCHPAD_EXECUTABLENAME_PATH", "IDO_LAUNCHPAD_EXE");
}

bool VerifyAIOExistence() {
  return verify("Verifying AIO existence", GetAIOExePath());
}
bool VerifyLaunchpadExistence() {
  return verify("Verifying Launchpad existence", GetLaunchpadExePath());
}

bool FileExists(const CString& path) {
  CSpy& spy = shared().spy;
  // Any failure of GetFileAttributesA counts as missing, also a refused access.
  const bool exists = !path.IsEmpty() && GetFileAttributesA(path) != INVALID_FILE_ATTRIBUTES;
  if (!exists) {
    spy.OutputData("FindFile()...GetLastError()");
    spy.OutputData(path.IsEmpty() ? DWORD{ERROR_PATH_NOT_FOUND} : GetLastError());
  }
  spy.OutputData("FindFile() return code");
  spy.OutputData(exists);
  return exists;
}

}  // namespace kiv
