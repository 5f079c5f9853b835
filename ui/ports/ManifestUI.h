#pragma once
#include "framework/libraries/BasicDll.h"

namespace kiv {

/// Controls get the look that the library's manifest asks for as long as this lives, on Windows XP: before, nobody knew
/// of manifests; after, the system sees to it.
class ManifestUI {
public:
  ManifestUI();
  ~ManifestUI();
  ManifestUI(const ManifestUI&) = delete;

private:
  void activate();

  BasicDll<> kernel32_;
  HANDLE context_ = INVALID_HANDLE_VALUE;
  ULONG_PTR cookie_ = 0;
};

}  // namespace kiv
