#pragma once
#include <memory>

#include "framework/Security.h"

namespace kiv {

/// Full access for everyone, so that the service, the spooler and the programs of every user share an object.
class SecurityEveryone : public Security {
public:
  /// With `inherit`, what is created below a registry key gets the same access.
  explicit SecurityEveryone(bool inherit);
  ~SecurityEveryone() override;

private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace kiv
