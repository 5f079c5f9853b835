#pragma once
// The modules of this process, each with its count.
//
//                    DllMain says TRUE          last free          unmapped
//   load --> attaching --------------> ready -----------> leaving --------> gone
//                |                                           ^
//                +-------------------------------------------+
//                            DllMain says FALSE
//
// Static objects and DllMain run on the thread that loads or frees, with no lock held. So a DllMain may load
// and free modules, and wait for threads that do. Another thread that wants a module which is attaching or
// leaving waits until it is ready or gone. It does not wait when that would be for itself in the end, as when
// two modules load each other on two threads: then it sees the module as the busy thread does, there already.

#include <condition_variable>
#include <list>
#include <map>
#include <mutex>
#include <string>

#include "platform/modules/ElfFile.h"
#include "platform/modules/Image.h"

namespace platform {

class ModuleTable {
public:
  /// Knows from the start what never leaves: the program and the layer's own modules.
  ModuleTable();

  // Names are as moduleName() makes them. Calls that fail set the last error.

  HMODULE load(const std::string& name);
  /// The module whose code or data lies at the address, with one more reference.
  HMODULE hold(const void* address);
  BOOL free(HMODULE handle);

  /// Null also while another thread has the module attaching or leaving.
  HMODULE find(const std::string& name);
  HMODULE program() const { return program_; }
  /// The Windows path, ending in the name as delivered. Empty when there is no such module.
  std::string path(HMODULE handle);
  FARPROC findExport(HMODULE handle, const char* name);
  /// Null when there is no such module. They go with the module.
  const Resources* resources(HMODULE handle);

private:
  struct Module {
    HMODULE handle;
    std::string path;
    std::string key;      // '\' and the path, folded: it ends in '\' and any of its names
    unsigned references;  // 0 when leaving
    DWORD busy = 0;       // the thread that has it attaching or leaving
    // The busy thread sets and resets these.
    std::unique_ptr<ElfFile> file = nullptr;  // none for the layer's own
    std::unique_ptr<Image> image = nullptr;   // none for the program and for modules without code

    FARPROC (*find)(std::string_view name) = nullptr;  // in place of the image's exports

    bool isAttaching() const { return busy && references > 0; }
    BOOL callDllMain(DWORD reason) const;
  };
  using Lock = std::unique_lock<std::mutex>;

  Module& add(const std::string& path, unsigned references);
  Module* at(HMODULE handle);
  Module* named(const std::string& name);
  Module* settled(Lock& lock, const std::string& name);
  bool isOpenToCaller(const Module& module);
  HMODULE addReference(Module& module);
  void unload(Lock& lock, Module& module);

  std::mutex mutex_;  // guards all below; nothing else is called with it held
  std::list<Module> modules_;
  uintptr_t added_ = 0;
  std::map<DWORD, HMODULE> waits_;   // thread -> the module that it waits for
  std::condition_variable changed_;  // a module is ready or gone

  const HMODULE program_;
};

/// Of this process.
ModuleTable& modules();

}  // namespace platform
