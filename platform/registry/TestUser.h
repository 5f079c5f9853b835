#pragma once
#include <grp.h>
#include <unistd.h>

#include <cstdlib>

constexpr uid_t kOrdinaryUser = 65534;

/// From then on the process belongs to a user without any rights. Only root can do this.
inline void becomeOrdinaryUser() {
  if (setgroups(0, nullptr) != 0 || setgid(kOrdinaryUser) != 0 || setuid(kOrdinaryUser) != 0) std::abort();
}
