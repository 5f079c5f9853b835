#pragma once
// An exception ends what threw it, a message or a call from outside, and not the process.

#include "platform/include/afxwin/exceptions.h"

/// A line on the error output.
void report(LPCSTR format, ...) __attribute__((format(printf, 1, 2)));
/// Names the exception that is being handled, and deletes it when it came by pointer.
void reportException(LPCSTR where);

/// False after an exception.
template <class Call>
bool guard(LPCSTR where, Call call) {
  try {
    call();
    return true;
  } catch (...) {
    reportException(where);
    return false;
  }
}
