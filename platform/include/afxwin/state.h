#pragma once
// The state of a module: whose resources, application object and search chain are used now, on this thread.
//
//   program --> export: AFX_MANAGE_STATE --> DoModal --> a message for a window --> ...
//   program's   the module's                 the module's    that of the window's object
//
// Each export of a module with windows begins with AFX_MANAGE_STATE(AfxGetStaticModuleState()), and so do procedures that
// the system calls directly, such as those of timers. For messages the classes switch by themselves, to the state in which
// the window's object was made.

#include <memory>
#include <vector>

#include "object.h"

class CWinApp;

class AFX_CLASS AFX_MODULE_STATE {
public:
  AFX_MODULE_STATE();
  ~AFX_MODULE_STATE();

  // May be read and mended by the module itself.

  CWinApp* m_pCurrentWinApp = nullptr;
  /// Both are the module that the state lies in, once it has been switched to.
  HINSTANCE m_hCurrentInstanceHandle = nullptr;
  HINSTANCE m_hCurrentResourceHandle = nullptr;

private:
  friend class AFX_MAINTAIN_STATE2;
  friend class CDynLinkLibrary;
  friend struct ModuleChain;

  void (*atEnd_)() = nullptr;
  DWORD endingThread_ = 0;
  struct Chain;
  std::shared_ptr<Chain> chain_;
};

/// That of the module that this call stands in. Each module has a copy of the function, and of the state.
__attribute__((visibility("hidden"))) inline AFX_MODULE_STATE* AfxGetStaticModuleState() {
  static AFX_MODULE_STATE state;
  return &state;
}
/// The current one: without any scope that of the program.
AFX_CLASS AFX_MODULE_STATE* AfxGetModuleState();

/// A scope in which another state is the current one.
class AFX_CLASS AFX_MAINTAIN_STATE2 {
public:
  explicit AFX_MAINTAIN_STATE2(AFX_MODULE_STATE* state);
  ~AFX_MAINTAIN_STATE2();
  AFX_MAINTAIN_STATE2(const AFX_MAINTAIN_STATE2&) = delete;

private:
  AFX_MODULE_STATE* const state_;
  AFX_MAINTAIN_STATE2* const outer_;

  friend AFX_MODULE_STATE* AfxGetModuleState();
  friend void AfxCallWhenLeft(void (*)());
};
#define AFX_MANAGE_STATE(state) AFX_MAINTAIN_STATE2 managedState(state)

/// Calls the function once, when the outermost of this thread's scopes with the current state ends: nothing of the module
/// is under way then, and it can delete all its windows, or free a library that they use. Without a scope, at once.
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

/// Adds a library to the search chain of the current state: by `new CDynLinkLibrary(library)`, in the function of the
/// library that is called for it or by who loads it. The chain owns the object; it goes when the library is freed.
class AFX_CLASS CDynLinkLibrary : public CObject {
  DECLARE_DYNAMIC(CDynLinkLibrary)
public:
  explicit CDynLinkLibrary(HINSTANCE module, HINSTANCE resources = nullptr);
  ~CDynLinkLibrary() override;

  const HINSTANCE m_hModule;
  const HINSTANCE m_hResource;
};

AFX_CLASS HINSTANCE AfxLoadLibrary(LPCSTR name);
AFX_CLASS BOOL AfxFreeLibrary(HINSTANCE library);
