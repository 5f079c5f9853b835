#include "framework/libraries/BoundDll.h"

#include <map>

#include "framework/base/CriticalSection.h"
#include "framework/base/Exception.h"

namespace kiv {
namespace {

/// The libraries that this module has bound. Each entry owns one reference of the system's, however often and
/// by whomever else the library is loaded, so one plug-in never frees what another still uses.
struct Bindings {
  // Held while a library starts and ends, so that no other holder meets it half-way. A library that waits for
  // its threads there must do so with a limit: they may want to bind something.
  CriticalSection lock;
  std::map<HMODULE, int> holders;  // 0 for a library whose start has failed: it stays for the next attempt
};

Bindings& bindings() {
  static Bindings all;
  return all;
}

[[noreturn]] void fail(const std::string& message, DWORD code) {
  throw Win32Exception("BasicDll<Handler>::" + message, code, "../../export\\common/basicdll",
                       SourcePlace::here().line);
}

}  // namespace

BindingsOutlive::BindingsOutlive() {
  bindings();
}

FARPROC BoundDll::getProcAddress(const char* name) const {
  FARPROC address = GetProcAddress(module_, name);
  if (!address) fail("getProcAddress() Unable to get proc address=", GetLastError());
  return address;
}

void BoundDll::bind(const std::string& fileName) {
  release();
  CriticalSectionLock lock(bindings().lock);
  HMODULE module = LoadLibraryA(fileName.c_str());
  if (!module) fail("init() Unable to load DLL=" + fileName, GetLastError());
  auto [library, isNew] = bindings().holders.try_emplace(module, 0);
  if (!isNew) FreeLibrary(module);

  module_ = module;
  if (++library->second > 1) return;
  try {
    initialize();
  } catch (...) {
    --library->second;
    module_ = nullptr;
    throw;
  }
}

void BoundDll::release() noexcept {
  if (!module_) return;
  CriticalSectionLock lock(bindings().lock);
  auto library = bindings().holders.find(module_);
  if (--library->second == 0) {
    guard([&] { uninitialize(); });
    bindings().holders.erase(library);
    FreeLibrary(module_);
  }
  module_ = nullptr;
}

}  // namespace kiv
