// The pattern of every module: to begin a new one, copy this folder.
//
// A module lives from the load to the last free, and each load starts fresh. Copies under the names of
// several brands can be in one process; they share nothing. Its parts run at different moments, and may do
// different things:
//
//   static objects   Their constructors and destructors fill and free memory, and no more. Meanwhile the
//                    machine stops every look-up in the process: one that waits would stop it all.
//   DllMain          Runs after these constructors and before these destructors, with no lock held. It may
//                    read the registry, load modules and send messages. FALSE refuses the load.
//   exports          Everything else. CMakeLists.txt names them; all other names stay inside.
//
// A thread_local object is not fresh for each thread, and with a destructor it would keep the module in the
// process: a thread's own data belongs into the object that runs the thread.

#include <windows.h>

#include <atomic>
#include <memory>

namespace {

// The module's own file name tells its brand, and so the names of its siblings, its log and its settings.
HINSTANCE self;

const auto visits = std::make_shared<std::atomic<int>>(0);

}  // namespace

BOOL APIENTRY DllMain(HINSTANCE module, DWORD reason, LPVOID) {
  if (reason == DLL_PROCESS_ATTACH) {
    DisableThreadLibraryCalls(module);
    self = module;
  }
  return TRUE;
}

/// Answers how often it was called since the load, and the path of the module's file.
extern "C" __declspec(dllexport) int PatternVisit(char* path, DWORD size) {
  GetModuleFileNameA(self, path, size);
  return ++*visits;
}
