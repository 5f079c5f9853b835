#pragma once
// What tests ask of a module with windows. Two copies of it are in the process under different names.

#include <afxwin.h>

/// Each module has a copy of the class, as of every class that several modules know.
class ProbeException : public CException {
  DECLARE_DYNAMIC(ProbeException)
public:
  explicit ProbeException(int code) : code(code) {}
  const int code;
};

struct Caught {
  int code;
  bool byBase;
};

using ProbeThrowCall = void(int code);
/// Calls and catches, by the exception's own type or by its base alone.
using ProbeCatchCall = Caught(ProbeThrowCall* call, int code, bool byBase);
/// An object of the module's class "ProbeWindow", made in its state. A window of it answers WM_USER with the instance
/// of the state that is current then.
using ProbeMakeCall = CObject*();
/// Calls back in the module's state; `atEnd` when that state is left.
using ProbeEnterCall = void(void (*inside)(), void (*atEnd)());
