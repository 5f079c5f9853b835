// The linker puts this around the main of every program, so that a return from it ends the process as
// ExitProcess does: without static destructors, which other threads would live to see.

#include <windows.h>

#include "platform/threads/Coverage.h"

extern "C" int __real_main(int count, char** words);

extern "C" int __wrap_main(int count, char** words) {
  int code = __real_main(count, words);
  platform::writeCoverage();
  ExitProcess(static_cast<UINT>(code));
}
