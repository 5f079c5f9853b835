// The linker puts this around the main of every program, so that a return from it ends the process as
// ExitProcess does: without static destructors, which other threads would live to see.

#include <windows.h>

extern "C" int __real_main(int count, char** words);

extern "C" int __wrap_main(int count, char** words) {
  ExitProcess(static_cast<UINT>(__real_main(count, words)));
}
