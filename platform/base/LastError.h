#pragma once
#include "platform/base/Inner.h"
#include "platform/include/winbase.h"

namespace platform {

/// Sets the last error and answers the "did not work" of the calling function: FALSE, null, 0 ...
template <class Result = BOOL>
Result fail(DWORD code, Result result = Result{}) {
  SetLastError(code);
  return result;
}

/// The code that says the same as an errno value. errno itself never shows through.
PLATFORM_INNER DWORD codeOfErrno(int error);

}  // namespace platform
