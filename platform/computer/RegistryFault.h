#pragma once
#include <string>

namespace platform {

/// As long as it lives, no program of this process's computer can add a value of that name to any key, not even an
/// administrator's: it gets 1016, as from a disk that fails.
class RegistryFault {
public:
  explicit RegistryFault(std::string name);
  ~RegistryFault();
  RegistryFault(const RegistryFault&) = delete;

private:
  const std::string name_;
};

}  // namespace platform
