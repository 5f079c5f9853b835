#pragma once
// The state of a module: whose resources, application object and search chain are used now, on this thread.
//
//   program --> export: AFX_MANAGE_STATE --> DoModal --> a message for a window --> ...
//   program's   the module's                 the module's    that of the window's object
//
// Each export of a module with windows begins with AFX_MANAGE_STATE(AfxGetStaticModuleState()), and so do procedures
// that the system calls directly, such as those of timers. For messages the classes switch by themselves, to the state
// in which the window's object was made.

#include <memory>

#include "object.h"

class CWinApp;

class AFX_CLASS AFX_MODULE_STATE {
public:
  AFX_MODULE_STATE();
  ~AFX_MODULE_STATE();

  // May be read and mended by the module itself.

  CWinApp* m_pCurrentWinApp = nullptr;
  /// Both are the module that the state lies in, from the first time on that it is the current one.
  HINSTANCE m_hCurrentInstanceHandle = nullptr;
  HINSTANCE m_hCurrentResourceHandle = nullptr;

private:
  friend class AFX_MAINTAIN_STATE2;
  friend struct SearchChain;
  struct Rest;
  const std::unique_ptr<Rest> rest_;
};

/// That of the module that this call stands in: each has a copy of the function, and so of the state.
__attribute__((visibility("hidden"))) inline AFX_MODULE_STATE* AfxGetStaticModuleState() {
  static AFX_MODULE_STATE state;
  return &state;
}
/// The current one: outside all scopes that of the program.
AFX_CLASS AFX_MODULE_STATE* AfxGetModuleState();

/// A scope in which another state is the current one.
class AFX_CLASS AFX_MAINTAIN_STATE2 {
public:
  explicit AFX_MAINTAIN_STATE2(AFX_MODULE_STATE* state);
  ~AFX_MAINTAIN_STATE2();
  AFX_MAINTAIN_STATE2(const AFX_MAINTAIN_STATE2&) = delete;

private:
  friend AFX_MODULE_STATE* AfxGetModuleState();
  friend void AfxCallWhenLeft(void (*function)());

  AFX_MODULE_STATE* const state_;
  AFX_MAINTAIN_STATE2* const outer_;
  void (*atEnd_)() = nullptr;
};
#define AFX_MANAGE_STATE(state) AFX_MAINTAIN_STATE2 managedState(state)

/// Calls the function once, when the outermost of this thread's scopes with the current state ends: nothing of the
/// module is under way then, so it can delete all its windows, or free a library that they use. Outside all scopes, at
/// once.
AFX_CLASS void AfxCallWhenLeft(void (*function)());

// ---- resources of the current state ---------------------------------------------------------------------

inline HINSTANCE AfxGetInstanceHandle() {
  return AfxGetModuleState()->m_hCurrentInstanceHandle;
}
inline HINSTANCE AfxGetResourceHandle() {
  return AfxGetModuleState()->m_hCurrentResourceHandle;
}
inline void AfxSetResourceHandle(HINSTANCE module) {
  AfxGetModuleState()->m_hCurrentResourceHandle = module;
}
/// The module that has the resource: the current one, or the newest of the search chain. The current one when none has.
AFX_CLASS HINSTANCE AfxFindResourceHandle(LPCSTR name, LPCSTR type);

/// `new CDynLinkLibrary(library)` adds a library to the search chain of the current state, in a function of the library
/// that is called for it, or by who loads it. The chain owns the object; it goes when the library is freed.
class AFX_CLASS CDynLinkLibrary : public CObject {
public:
  explicit CDynLinkLibrary(HINSTANCE module, HINSTANCE resources = nullptr);

  const HINSTANCE m_hModule;
  const HINSTANCE m_hResource;

protected:
  ~CDynLinkLibrary() override;
};

AFX_CLASS HINSTANCE AfxLoadLibrary(LPCSTR name);
AFX_CLASS BOOL AfxFreeLibrary(HINSTANCE library);
