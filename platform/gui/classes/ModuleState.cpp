/*
 * Tells each thread which module state is current, and finds resources in the modules that belong
 * to that state. Scopes form a stack per thread, linked through outer_. AfxGetModuleState() takes
 * the state of the innermost one, or else the program's, or else a plain one. The scope that is
 * open therefore decides which list of libraries SearchChain extends and searches. Threads can
 * share that list, so it has a lock.
 */
#include "platform/gui/classes/ModuleState.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <utility>
#include <vector>

#include "platform/base/Immortal.h"
#include "platform/base/Lock.h"
#include "platform/gui/classes/Guard.h"

namespace {

thread_local AFX_MAINTAIN_STATE2* innermost = nullptr;

std::atomic<AFX_MODULE_STATE*> program = nullptr;

/// Of programs that never say that they have one.
struct PlainState : AFX_MODULE_STATE {
  // With the handle already set, the first scope for this state leaves it alone.
  PlainState() { m_hCurrentInstanceHandle = m_hCurrentResourceHandle = GetModuleHandleA(nullptr); }
};

/// Without a reference on it.
HINSTANCE moduleOf(const void* address) {
  HMODULE module = nullptr;
  // The call adds a reference, which FreeLibrary() gives back. For an address in no module the
  // handle stays null.
  if (GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, static_cast<LPCSTR>(address), &module))
    FreeLibrary(module);
  return module;
}

bool isFreed(HINSTANCE module) {
  char path[MAX_PATH];
  // A module that is no longer loaded has no file name, so the length is 0. A path that is too
  // long is cut and still counts as loaded.
  return GetModuleFileNameA(module, path, sizeof path) == 0;
}

}  // namespace

struct AFX_MODULE_STATE::Rest {
  std::once_flag known;
  platform::Lock lock;
  struct Library {
    HINSTANCE module, resources;
    std::unique_ptr<CObject> object;
  };
  std::vector<Library> libraries GUARDED_BY(lock);
};

AFX_MODULE_STATE::AFX_MODULE_STATE() : rest_(std::make_unique<Rest>()) {}
AFX_MODULE_STATE::~AFX_MODULE_STATE() = default;

void setProgramState(AFX_MODULE_STATE* state) {
  program = state;
}

AFX_MODULE_STATE* AfxGetModuleState() {
  if (innermost) return innermost->state_;
  AFX_MODULE_STATE* own = program;
  return own ? own : &platform::immortal<PlainState>();
}

AFX_MAINTAIN_STATE2::AFX_MAINTAIN_STATE2(AFX_MODULE_STATE* state)
    : state_(state), outer_(std::exchange(innermost, this)) {
  // Several threads may enter a state for the first time at once. The state's own address tells
  // which module it lies in, and a handle set before is kept.
  std::call_once(state->rest_->known, [state] {
    if (state->m_hCurrentInstanceHandle) return;
    state->m_hCurrentInstanceHandle = state->m_hCurrentResourceHandle = moduleOf(state);
  });
}

// Each function is taken out before it is called, so one that it registers in turn runs in the
// next round. The scope is still the innermost then, and the functions see its state.
AFX_MAINTAIN_STATE2::~AFX_MAINTAIN_STATE2() {
  while (atEnd_) guard("the end of a module's scope", std::exchange(atEnd_, nullptr));
  innermost = outer_;
}

// With scopes for states A, B and A again, the function waits for the first A to end. Without a
// scope it runs at once.
void AfxCallWhenLeft(void (*function)()) {
  AFX_MAINTAIN_STATE2* outermost = nullptr;
  for (auto* scope = innermost; scope; scope = scope->outer_)
    if (scope->state_ == innermost->state_) outermost = scope;
  if (outermost)
    outermost->atEnd_ = function;
  else
    function();
}

HINSTANCE SearchChain::find(const std::function<bool(HINSTANCE)>& has) {
  AFX_MODULE_STATE* state = AfxGetModuleState();
  std::vector<HINSTANCE> modules{state->m_hCurrentResourceHandle};
  {
    platform::LockHold hold(state->rest_->lock);
    auto& libraries = state->rest_->libraries;
    // Done before the search, so no handle of a freed library reaches the caller's test.
    std::erase_if(libraries, [](auto& library) { return isFreed(library.module); });
    for (auto library = libraries.rbegin(); library != libraries.rend(); ++library)
      modules.push_back(library->resources);
  }
  // The lock is released by now, so the test runs without holding up other threads.
  auto found = std::ranges::find_if(modules, has);
  return found == modules.end() ? nullptr : *found;
}

void SearchChain::add(CDynLinkLibrary* library) {
  auto& rest = *AfxGetModuleState()->rest_;
  platform::LockHold hold(rest.lock);
  // A library that is added again replaces its old entry and moves to the newest place.
  std::erase_if(rest.libraries, [&](auto& other) { return other.module == library->m_hModule; });
  rest.libraries.push_back({library->m_hModule, library->m_hResource, std::unique_ptr<CObject>(library)});
}

HINSTANCE AfxFindResourceHandle(LPCSTR name, LPCSTR type) {
  HINSTANCE found =
      SearchChain::find([&](HINSTANCE module) { return FindResourceA(module, name, type) != nullptr; });
  return found ? found : AfxGetResourceHandle();
}

CDynLinkLibrary::CDynLinkLibrary(HINSTANCE module, HINSTANCE resources)
    : m_hModule(module), m_hResource(resources ? resources : module) {
  // The chain now owns the object and will delete it, so it has to come from new.
  SearchChain::add(this);
}
CDynLinkLibrary::~CDynLinkLibrary() = default;

HINSTANCE AfxLoadLibrary(LPCSTR name) {
  return LoadLibraryA(name);
}
BOOL AfxFreeLibrary(HINSTANCE library) {
  return FreeLibrary(library);
}
