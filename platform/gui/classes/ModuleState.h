#pragma once
// What the classes share among themselves about modules.

#include <functional>

#include "platform/include/afxwin/state.h"

/// The modules of the current state in which resources are looked for: its own, then the libraries, the newest first.
struct SearchChain {
  /// The first one that has it, or null.
  static HINSTANCE find(const std::function<bool(HINSTANCE module)>& has);
  static void add(CDynLinkLibrary* library);
};

/// The state outside all scopes.
void setProgramState(AFX_MODULE_STATE* state);
