#pragma once
#include "framework/libraries/BoundDll.h"

namespace kiv {

/// What is done with a library when its first holder has loaded it, and before its last one frees it.
/// BasicDll calls init and uninit of the handler class that it is given; these here pass on to the hooks.
class DllHandler {
public:
  virtual ~DllHandler() = default;
  virtual void onLoad(BoundDll&) {}
  virtual void onUnload(BoundDll&) {}

  /// A failure is raised; then the library stays loaded, and the next holder tries again.
  void init(BoundDll& library) { onLoad(library); }
  void uninit(BoundDll& library) { onUnload(library); }
};

}  // namespace kiv
