#include "platform/base/Entry.h"

#include <cxxabi.h>
#include <dlfcn.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <typeinfo>

namespace platform {
namespace {

const char* whatIsHandled() {
  try {
    throw;
  } catch (const std::exception& failure) {
    return failure.what();
  } catch (...) {
    return "";
  }
}

}  // namespace

void endForException(const void* function) noexcept {
  Dl_info module{};
  dladdr(function, &module);
  const std::type_info* thrown = abi::__cxa_current_exception_type();  // null when C++ did not throw it
  const char* type = thrown ? thrown->name() : "?";
  char* readable = abi::__cxa_demangle(type, nullptr, nullptr, nullptr);
  fprintf(stderr, "%s: uncaught exception %s %s\n", module.dli_fname ? module.dli_fname : "?",
          readable ? readable : type, whatIsHandled());
  abort();
}

}  // namespace platform
