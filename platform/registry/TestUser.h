#pragma once
#include <grp.h>
#include <unistd.h>

#include <cstdlib>

/// From then on the process belongs to a user without any rights. Only root can do this.
inline void becomeOrdinaryUser() {
  constexpr uid_t kNobody = 65534;
  if (setgroups(0, nullptr) != 0 || setgid(kNobody) != 0 || setuid(kNobody) != 0) std::abort();
}
