#include "platform/modules/ModuleTable.h"

#include <algorithm>

#include "platform/base/Entry.h"
#include "platform/base/Immortal.h"
#include "platform/base/LastError.h"
#include "platform/files/Paths.h"
#include "platform/modules/ModuleFiles.h"
#include "platform/text/CodePage.h"
#include "platform/winsock/Winsock.h"

namespace platform {
namespace {

// Modules whose functions are the layer's own. There is no list of these: what the layer offers is found. Only those
// that the machine has under the same names come from a table.
constexpr struct {
  const char* name;
  FARPROC (*find)(std::string_view name) = nullptr;
} kBuiltIn[] = {{"kernel32.dll"}, {"advapi32.dll"}, {"netapi32.dll"},
                {"mpr.dll"},      {"winspool.drv"}, {"compstui.dll"},
                {"iphlpapi.dll"}, {"wtsapi32.dll"}, {"ws2_32.dll", findWinsockFunction}};

constexpr unsigned kForEver = ~0u;

}  // namespace

ModuleTable& modules() {
  return immortal<ModuleTable>();
}

ModuleTable::ModuleTable() : program_(add(programPath(), kForEver).handle) {
  modules_.front().file = std::make_unique<ElfFile>("/proc/self/exe");
  for (const auto& builtIn : kBuiltIn) {
    Module& module = add(systemPath(builtIn.name), kForEver);
    module.find = builtIn.find;
    module.image = Image::ofPlatform();
  }
}

HMODULE ModuleTable::load(const std::string& name) {
  Lock lock(mutex_);
  if (Module* module = settled(lock, name)) return addReference(*module);
  lock.unlock();
  std::string file = findModuleFile(name);
  if (file.empty()) return fail<HMODULE>(ERROR_MOD_NOT_FOUND);
  std::string path = windowsPath(file);
  lock.lock();
  // It may be there under another spelling, or another thread was faster.
  if (Module* module = settled(lock, path)) return addReference(*module);
  Module& module = add(path, 1);
  module.busy = GetCurrentThreadId();
  lock.unlock();

  module.file = std::make_unique<ElfFile>(file);
  const bool hasCode = !module.file->isOnlyResources();
  if (hasCode) module.image = Image::load(file);
  DWORD error = hasCode && !module.image                  ? ERROR_MOD_NOT_FOUND
                : !module.callDllMain(DLL_PROCESS_ATTACH) ? ERROR_DLL_INIT_FAILED
                                                          : ERROR_SUCCESS;
  lock.lock();
  if (error) {
    unload(lock, module);
    return fail<HMODULE>(error);
  }
  module.busy = 0;
  changed_.notify_all();
  return module.handle;
}

HMODULE ModuleTable::hold(const void* address) {
  const char* file = Image::fileAt(address);
  Lock lock(mutex_);
  Module* module = !file ? nullptr : *file ? named(windowsPath(file)) : at(program_);
  return module ? addReference(*module) : fail<HMODULE>(ERROR_MOD_NOT_FOUND);
}

BOOL ModuleTable::free(HMODULE handle) {
  Lock lock(mutex_);
  Module* module = at(handle);
  // While a module is attaching, one reference belongs to the load.
  if (!module || module->references == (module->isAttaching() ? 1 : 0)) return fail(ERROR_MOD_NOT_FOUND);
  if (module->references != kForEver && --module->references == 0) unload(lock, *module);
  return TRUE;
}

HMODULE ModuleTable::find(const std::string& name) {
  Lock lock(mutex_);
  Module* module = named(name);
  return module && isOpenToCaller(*module) ? module->handle : fail<HMODULE>(ERROR_MOD_NOT_FOUND);
}

std::string ModuleTable::path(HMODULE handle) {
  Lock lock(mutex_);
  Module* module = at(handle);
  return module ? module->path : fail(ERROR_MOD_NOT_FOUND, std::string());
}

FARPROC ModuleTable::findExport(HMODULE handle, const char* name) {
  Lock lock(mutex_);
  Module* module = at(handle);
  if (!module) return fail<FARPROC>(ERROR_MOD_NOT_FOUND);
  const Image* image = module->image.get();
  auto find = module->find;
  lock.unlock();
  FARPROC found = find ? find(name) : image ? image->find(name) : nullptr;
  return found ? found : fail<FARPROC>(ERROR_PROC_NOT_FOUND);
}

const Resources* ModuleTable::resources(HMODULE handle) {
  static const Resources kNone;
  Lock lock(mutex_);
  Module* module = at(handle);
  if (!module) return fail<const Resources*>(ERROR_MOD_NOT_FOUND);
  return module->file ? &module->file->resources() : &kNone;
}

BOOL ModuleTable::Module::callDllMain(DWORD reason) const {
  auto dllMain = image ? image->entryPoint() : nullptr;
  return dllMain ? enter(dllMain, handle, reason, nullptr) : TRUE;
}

ModuleTable::Module& ModuleTable::add(const std::string& path, unsigned references) {
  // Above every HANDLE, so that neither is ever taken for the other; and no value comes back.
  auto handle = reinterpret_cast<HMODULE>(0x1'0000'0000 + 4 * ++added_);
  return modules_.emplace_back(Module{handle, path, '\\' + foldCase(path), references});
}

ModuleTable::Module* ModuleTable::at(HMODULE handle) {
  // Windows ask for resources all the time, mostly for those of modules that came late.
  auto found = std::find_if(modules_.rbegin(), modules_.rend(), [&](auto& m) { return m.handle == handle; });
  return found == modules_.rend() ? nullptr : &*found;
}

ModuleTable::Module* ModuleTable::named(const std::string& name) {
  std::string end = '\\' + foldCase(name);
  auto found = std::find_if(modules_.begin(), modules_.end(), [&](auto& m) { return m.key.ends_with(end); });
  return found == modules_.end() ? nullptr : &*found;
}

// The module of that name, once it is open to the caller; null when there is none.
ModuleTable::Module* ModuleTable::settled(Lock& lock, const std::string& name) {
  for (;;) {
    Module* module = named(name);
    if (!module || isOpenToCaller(*module)) return module;
    waits_[GetCurrentThreadId()] = module->handle;
    changed_.wait(lock);
    waits_.erase(GetCurrentThreadId());
  }
}

// Whether the caller need not wait for the busy thread, or must not because that one waits for it: directly
// or through the threads between.
bool ModuleTable::isOpenToCaller(const Module& module) {
  DWORD busy = module.busy;
  while (busy && busy != GetCurrentThreadId()) {
    auto wait = waits_.find(busy);
    const Module* wanted = wait == waits_.end() ? nullptr : at(wait->second);
    if (!wanted || !wanted->busy) return false;
    busy = wanted->busy;
  }
  return true;
}

HMODULE ModuleTable::addReference(Module& module) {
  if (module.references == 0) return fail<HMODULE>(ERROR_DLL_INIT_FAILED);
  if (module.references != kForEver) ++module.references;
  return module.handle;
}

void ModuleTable::unload(Lock& lock, Module& module) {
  module.references = 0;
  module.busy = GetCurrentThreadId();
  lock.unlock();
  module.callDllMain(DLL_PROCESS_DETACH);
  module.image.reset();
  lock.lock();
  std::erase_if(modules_, [&](auto& m) { return &m == &module; });
  changed_.notify_all();
}

}  // namespace platform
