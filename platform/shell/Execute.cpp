/*
 * Opens a name in one of three ways. An address goes to the command registered for its scheme, a
 * document to that of its extension's class, and what has neither is started as a program. The
 * result is kStarted or an error code, passed off as an HINSTANCE.
 */
#include <cctype>
#include <string>

#include "platform/include/shellapi.h"
#include "platform/shell/FileClasses.h"

using namespace platform;

namespace {

// Callers take values above 32 for success.
constexpr UINT_PTR kStarted = 33;

std::string findRegistered(const std::string& name) {
  const std::string path =
      readDefault(HKEY_LOCAL_MACHINE, "Software\\Microsoft\\Windows\\CurrentVersion\\App Paths\\" + name);
  return path.empty() ? name : path;
}

/// "http" for an address; one letter before a colon is a drive.
std::string schemeOf(const std::string& name) {
  if (name.starts_with("www.")) return "http";
  size_t length = 0;
  while (std::isalnum(static_cast<unsigned char>(name[length]))) ++length;
  return length > 1 && name[length] == ':' ? name.substr(0, length) : "";
}

/// The command that opens something of this class. A quotation mark in its name would end the argument that it stands
/// in.
std::string commandFor(const std::string& kind, std::string name) {
  std::string command = readDefault(HKEY_CLASSES_ROOT, kind + "\\shell\\open\\command");
  // The replacement has no quotation mark in it, so the loop ends.
  for (size_t at; (at = name.find('"')) != std::string::npos;) name.replace(at, 1, "%22");
  if (const size_t at = command.find("%1"); at != std::string::npos) command.replace(at, 2, name);
  return command;
}

UINT_PTR start(std::string command, LPCSTR directory) {
  STARTUPINFOA start{};
  start.cb = sizeof start;
  PROCESS_INFORMATION process;
  // The command line has to be writable, hence the string taken by value.
  if (!CreateProcessA(nullptr, command.data(), nullptr, nullptr, FALSE, DETACHED_PROCESS, nullptr, directory,
                      &start, &process))
    return GetLastError();
  // Closing the handles does not end the program; keeping them would leak two for each start.
  CloseHandle(process.hThread);
  CloseHandle(process.hProcess);
  return kStarted;
}

UINT_PTR open(const std::string& name, LPCSTR arguments, LPCSTR directory) {
  const std::string scheme = schemeOf(name), kind = scheme.empty() ? classOf(name) : scheme;
  // The quotation marks keep a program's path with blanks in one piece.
  if (kind.empty())
    return start('"' + findRegistered(name) + '"' + (arguments ? std::string(" ") + arguments : ""),
                 directory);
  // Only documents are looked for on the disk; an address has no attributes there.
  if (scheme.empty() && GetFileAttributesA(name.c_str()) == INVALID_FILE_ATTRIBUTES) return GetLastError();
  const std::string command = commandFor(kind, name);
  return command.empty() ? SE_ERR_NOASSOC : start(command, directory);
}

}  // namespace

HINSTANCE WINAPI ShellExecuteA(HWND, LPCSTR, LPCSTR file, LPCSTR arguments, LPCSTR directory, int) {
  return reinterpret_cast<HINSTANCE>(open(file ? file : "", arguments, directory));
}
