#pragma once
#include <memory>
#include <vector>

#include "framework/settings/Security.h"

namespace kiv {

/// Full access for everyone, so that the service, the spooler and the programs of every user share an object.
class SecurityEveryone : public Security {
public:
  /// With `inherit`, what is created below a registry key gets the same access.
  explicit SecurityEveryone(bool inherit);

private:
  struct SidCloser {
    void operator()(PSID sid) const { FreeSid(sid); }
  };

  SECURITY_DESCRIPTOR descriptor_;
  std::unique_ptr<void, SidCloser> everyone_;
  std::vector<BYTE> list_;  // an ACL with one entry
};

}  // namespace kiv
