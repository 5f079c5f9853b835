#pragma once
#include <map>
#include <optional>

#include "framework/base/CriticalSection.h"
#include "transports/common/protocols/NpaPacket.h"

namespace kiv {

/// Puts messages together whose packets come one by one. Messages of different commands may be mixed: an alert
/// can come in the middle of a long reply.
class NpaAssembler {
public:
  /// The message that this packet completes. One that grows longer than a packet can be is dropped.
  std::optional<NpaPacket> add(const NpaPacket& packet);
  /// Forgets what there is of replies: before a new request they are left over from a device that went away in
  /// the middle of one.
  void dropReplies();

private:
  CriticalSection lock_;
  /// By command. An empty one was dropped, and its end is awaited.
  std::map<BYTE, NpaPacket> messages_ GUARDED_BY(lock_);
};

}  // namespace kiv
