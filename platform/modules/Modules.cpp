#include <fstream>

#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/modules/ModuleFiles.h"
#include "platform/modules/ModuleTable.h"
#include "platform/text/CodePage.h"
#include "platform/threads/Thread.h"

namespace platform {
namespace {

// What DllMain and static objects leave as last error is not the caller's.
template <class Call>
auto keepLastError(Call call) {
  DWORD before = GetLastError();
  auto result = call();
  if (result) SetLastError(before);
  return result;
}

// Cut when it does not fit.
template <class Text>
DWORD tellPath(const Text& path, typename Text::value_type* buffer, DWORD size) {
  if (path.empty() || size == 0) return 0;
  size_t length = path.copy(buffer, size - 1);
  buffer[length] = 0;
  return length == path.size() ? static_cast<DWORD>(length) : fail(ERROR_INSUFFICIENT_BUFFER, size);
}

}  // namespace
}  // namespace platform

using namespace platform;

HMODULE WINAPI LoadLibraryA(LPCSTR name) {
  return keepLastError([&] { return modules().load(moduleName(name)); });
}
BOOL WINAPI FreeLibrary(HMODULE module) {
  return keepLastError([&] { return modules().free(module); });
}
HMODULE WINAPI GetModuleHandleA(LPCSTR name) {
  return name ? modules().find(moduleName(name)) : modules().program();
}

BOOL WINAPI GetModuleHandleExA(DWORD flags, LPCSTR name, HMODULE* module) {
  if (flags != GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS) return fail(ERROR_INVALID_PARAMETER);
  *module = modules().hold(name);
  return *module != nullptr;
}

FARPROC WINAPI GetProcAddress(HMODULE module, LPCSTR name) {
  // Up to 65535 it is no name but a number, which the module has under a name of its own: see house_module.
  auto number = reinterpret_cast<uintptr_t>(name);
  std::string ordinal = "ordinal." + std::to_string(number);
  return modules().findExport(module ? module : modules().program(),
                              number <= 0xFFFF ? ordinal.c_str() : name);
}

DWORD WINAPI GetModuleFileNameA(HMODULE module, LPSTR buffer, DWORD size) {
  return tellPath(modules().path(module ? module : modules().program()), buffer, size);
}
DWORD WINAPI GetModuleFileNameW(HMODULE module, LPWSTR buffer, DWORD size) {
  return tellPath(toUtf16(modules().path(module ? module : modules().program())), buffer, size);
}

LPSTR WINAPI GetCommandLineA() {
  struct CommandLine : std::string {
    CommandLine() : std::string(quoted(programPath())) {
      std::ifstream words("/proc/self/cmdline");
      std::string word;
      std::getline(words, word, '\0');
      while (std::getline(words, word, '\0')) *this += ' ' + quoted(inCodePage(word));
    }
    /// People's shells write UTF-8, programs that start others the code page. No name in it could be taken for UTF-8.
    static std::string inCodePage(const std::string& word) {
      const std::string converted = fromUtf8(word);
      return toUtf8(converted) == word ? converted : word;
    }
    static std::string quoted(const std::string& word) {
      return word.empty() || word.find(' ') != word.npos ? '"' + word + '"' : word;
    }
  };
  return immortal<CommandLine>().data();
}

BOOL WINAPI DisableThreadLibraryCalls(HMODULE module) {
  return !modules().path(module).empty();
}

void WINAPI FreeLibraryAndExitThread(HMODULE module, DWORD exitCode) {
  endThread(exitCode, [module] { FreeLibrary(module); });
}
