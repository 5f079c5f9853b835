#pragma once
#include <sys/types.h>

#include <map>
#include <memory>
#include <mutex>

#include "platform/base/Inner.h"

namespace platform {

/// Whoever serves all accounts of a computer has only so many open files for that. No account gets more than its share
/// of them, whether it means harm or just has many programs. Administrators are not counted: they look after things
/// when all else stands.
class PLATFORM_INNER Visitors {
public:
  /// `more` than others admit, who use the same files.
  explicit Visitors(size_t more = 0) : more_(more) {}

  /// A place, which is free again when this goes; null while the account has as many as it may. This object must
  /// outlive it.
  std::shared_ptr<void> admit(uid_t account);

private:
  const size_t more_;
  std::mutex mutex_;  // guards counts_
  std::map<uid_t, size_t> counts_;
};

}  // namespace platform
