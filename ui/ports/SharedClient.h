#pragma once
#include <memory>

#include "client/loader/KivClient.h"

namespace kiv {

/// The system's client that this library shares: there from the first acquisition until the last holder lets it go. A
/// worker that may outlive its dialog acquires it itself, before its first call.
class SharedClient {
public:
  static std::shared_ptr<KivClient> acquire();
  /// Null when nobody holds it.
  static std::shared_ptr<KivClient> find();
};

}  // namespace kiv
