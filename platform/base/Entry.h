#pragma once
// Product code is entered through one frame: thread bodies, DllMain, window procedures, service handlers. Its
// own guards turn exceptions into codes, so one that arrives here is a fault, and no caller could handle it.

#include <type_traits>

namespace platform {

/// Names the module of `function` and the exception being handled on standard error, and ends the process.
[[noreturn]] void endForException(const void* function) noexcept;

template <class Result, class... Parameters>
Result enter(Result (*function)(Parameters...), std::type_identity_t<Parameters>... arguments) noexcept {
  try {
    return function(arguments...);
  } catch (...) {
    endForException(reinterpret_cast<const void*>(function));
  }
}

}  // namespace platform
