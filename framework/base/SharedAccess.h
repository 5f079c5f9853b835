#pragma once
#include "framework/base/Exception.h"

namespace kiv {

/// For creating a named object that every user may open: a descriptor whose access list is absent. Works on
/// every system.
class SharedAccess {
public:
  /// Raises a failure as `creator`'s, at its place.
  SharedAccess(const std::string& creator, const SourcePlace& place);
  SharedAccess(const SharedAccess&) = delete;
  SharedAccess& operator=(const SharedAccess&) = delete;

  SECURITY_ATTRIBUTES* get() { return &attributes_; }

private:
  SECURITY_DESCRIPTOR descriptor_;
  SECURITY_ATTRIBUTES attributes_ = {sizeof attributes_, &descriptor_, FALSE};
};

}  // namespace kiv
