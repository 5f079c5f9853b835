/*
 * Writes lines to the error output and describes there the exception being handled. It is thrown
 * again to learn its type, so reportException may be called only while a handler is active.
 */
#include "platform/gui/classes/Guard.h"

#include <cxxabi.h>

#include <cstdarg>
#include <cstdio>
#include <exception>

void report(LPCSTR format, ...) {
  char line[512];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(line, sizeof line, format, arguments);
  va_end(arguments);
  std::fprintf(stderr, "%s\n", line);
}

void reportException(LPCSTR where) {
  try {
    throw;
  } catch (CException* exception) {
    char text[256] = "";
    exception->GetErrorMessage(text, sizeof text);
    report("%s: %s %s", where, exception->GetRuntimeClass()->m_lpszClassName, text);
    exception->Delete();
  } catch (const std::exception& exception) {
    report("%s: %s", where, exception.what());
  } catch (abi::__forced_unwind&) {  // the thread ends
    // Swallowing this unwinding would end the whole process.
    throw;
  } catch (...) {
    report("%s: an exception of unknown type", where);
  }
}
