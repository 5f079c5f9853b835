#pragma once
#include <winsvc.h>

#include "framework/libraries/BasicDll.h"

namespace kiv {

/// The system's functions for services are bound when they are called, or the program would not start on Windows 9x.
/// One that is not there fails as it would itself: with FALSE or a null handle, and the last error.
template <class Function>
class ServiceApi;

/// Stays for as long as the process.
inline BoundDll& getServiceLibrary() {
  static auto* const library = new BasicDll<>("advapi32");
  return *library;
}

template <class Result, class... Values>
class ServiceApi<Result(Values...)> {
public:
  constexpr explicit ServiceApi(const char* name) : name_(name) {}

  Result operator()(Values... values) const {
    Result (*function)(Values...) = nullptr;
    int code = guard([&] { function = getServiceLibrary().getFunction<Result(Values...)>(name_); });
    if (function) return function(values...);
    SetLastError(static_cast<DWORD>(code));
    return Result{};
  }

private:
  const char* const name_;
};

namespace advapi {
#define KIV_BIND(function) inline constexpr ServiceApi<decltype(::function)> function{#function};
KIV_BIND(CloseServiceHandle)
KIV_BIND(ControlService)
KIV_BIND(CreateServiceA)
KIV_BIND(DeleteService)
KIV_BIND(OpenSCManagerA)
KIV_BIND(OpenServiceA)
KIV_BIND(QueryServiceStatus)
KIV_BIND(RegisterServiceCtrlHandlerA)
KIV_BIND(SetServiceStatus)
KIV_BIND(StartServiceCtrlDispatcherA)
#undef KIV_BIND
}  // namespace advapi

}  // namespace kiv
