#include "transports/common/protocols/NpaAssembler.h"

namespace kiv {

std::optional<NpaPacket> NpaAssembler::add(const NpaPacket& packet) {
  CriticalSectionLock lock(lock_);
  auto [message, isFirst] = messages_.try_emplace(packet.command(), packet);
  if (!isFirst && !message->second.append(packet)) message->second.clear();
  if (packet.isContinued()) return std::nullopt;
  NpaPacket complete = std::move(messages_.extract(message).mapped());
  if (complete.size() == 0) return std::nullopt;
  return complete;
}

void NpaAssembler::dropReplies() {
  CriticalSectionLock lock(lock_);
  std::erase_if(messages_, [](auto& message) { return !NpaPacket::isNotification(message.first); });
}

}  // namespace kiv
