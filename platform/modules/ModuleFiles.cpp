/*
 * Turns the names that callers give into module names and finds the files behind them. What
 * moduleName returns goes into findModuleFile, which takes a full path as it is and tries a plain
 * name in one folder after the other. The program's folder comes from programPath.
 */
#include "platform/modules/ModuleFiles.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>

#include "platform/files/Paths.h"
#include "platform/include/winbase.h"
#include "platform/text/CodePage.h"

namespace platform {
namespace {

bool isFullPath(const std::string& name) {
  return name.size() > 2 && name[1] == ':' && name[2] == '\\';
}

std::string programFile() {
  std::error_code error;
  return std::filesystem::read_symlink("/proc/self/exe", error).string();
}

}  // namespace

std::string moduleName(const char* given) {
  std::string name = given ? given : "";
  std::replace(name.begin(), name.end(), '/', '\\');
  // A plain name gives npos + 1, which is 0; "C:\x\probe" gives 5. An empty name or a final
  // separator makes this equal to the size.
  size_t last = name.find_last_of("\\:") + 1;
  if (last == name.size() || (last > 0 && !isFullPath(name))) return {};
  // The search starts behind the folders, so their dots do not count: "probe" becomes "probe.dll",
  // but "probe." stays.
  return name.find('.', last) == name.npos ? name + ".dll" : name;
}

std::string findModuleFile(const std::string& name) {
  auto existing = [](const std::string& path) {
    std::string file = linuxPath(path);
    std::error_code error;
    return std::filesystem::is_regular_file(file, error) ? file : std::string();
  };
  if (isFullPath(name)) return existing(name);
  if (auto file = existing(systemPath(name)); !file.empty()) return file;
  // A program started from outside the drives shows as if it stood in C:\, where everybody may put files.
  std::string program = programPath();
  if (linuxPath(program) != programFile()) return {};
  return existing(program.substr(0, program.rfind('\\') + 1) + name);
}

std::string programPath() {
  std::string path = windowsPath(programFile());
  std::string_view started = program_invocation_name;
  started.remove_prefix(started.find_last_of("/\\") + 1);
  const size_t name = path.rfind('\\') + 1;
  // A prefix is enough, since the extension may be left out: "C:\app\tool.exe" started as "TOOL"
  // becomes "C:\app\TOOL.exe". Started through a link of another name, the path stays.
  if (foldCase(path.substr(name)).starts_with(foldCase(started))) path.replace(name, started.size(), started);
  return path;
}

std::string systemPath(const std::string& name) {
  char folder[MAX_PATH];
  GetSystemDirectoryA(folder, sizeof folder);
  return std::string(folder) + '\\' + name;
}

}  // namespace platform
