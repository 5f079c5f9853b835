#include "framework/devices/TransportDllHandler.h"

#include "framework/base/Exception.h"

namespace kiv {

void TransportDllHandler::init(BoundDll& library) {
  int result = library.getFunction<int()>("TransportInitialize")();
  if (result == 0) return;
  // Plug-ins explain themselves by the last error, but not all of them set it.
  DWORD lastError = GetLastError();
  throw Win32Exception("Unable to initialize DLL=", lastError ? lastError : result, SourcePlace::here());
}

void TransportDllHandler::uninit(BoundDll& library) {
  library.getFunction<int()>("TransportUninitialize")();
}

}  // namespace kiv
