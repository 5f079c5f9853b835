#include "platform/sockets/Visitors.h"

#include <sys/resource.h>

#include <algorithm>

#include "platform/base/Root.h"

namespace platform {

/// Each has a thread, too, so there is an end to it also where files are plenty.
static size_t shareOfOne() {
  constexpr rlim_t kMost = 1000;
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  return std::min(files.rlim_cur / 4, kMost);
}

std::shared_ptr<void> Visitors::admit(uid_t account) {
  if (isAdministrator(account)) return std::make_shared<bool>();
  const size_t most = shareOfOne() + more_;
  std::scoped_lock lock(mutex_);
  if (counts_[account] >= most) return nullptr;
  ++counts_[account];
  return {this, [account](Visitors* visitors) {
            std::scoped_lock lock(visitors->mutex_);
            if (--visitors->counts_[account] == 0) visitors->counts_.erase(account);
          }};
}

}  // namespace platform
