#pragma once
#include "framework/libraries/DllHandler.h"

namespace kiv {

/// Starts and ends a transport plug-in.
class TransportDllHandler : public DllHandler {
public:
  void init(BoundDll& library);
  void uninit(BoundDll& library);
};

}  // namespace kiv
