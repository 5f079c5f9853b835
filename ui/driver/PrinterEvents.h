#pragma once
#include <windows.h>

namespace kiv {

/// Sets up a printer that has been added: what its programs and windows look up, its key for what is learned about it,
/// and what plays its documents. A step that fails costs only what it would have done. Raises a Win32Exception when the
/// printer cannot be read, or not be used here: then it is gone, and the person knows why unless nobody may be asked.
void installPrinter(HANDLE printer, bool mayAsk);

/// A printer goes, which is still there. With the last one of the product goes what starts with the computer for it.
void forgetPrinter();

}  // namespace kiv
