#pragma once
#include "platform/com/Link.h"

namespace platform {

/// The way to an object of another process; it owns one reference on it. A call takes a line, uses it and
/// returns it.
class Channel final : public IRpcChannelBuffer {
public:
  Channel(std::shared_ptr<Link> link, uint32_t reference) : link_(std::move(link)), reference_(reference) {}
  ~Channel() { link_->giveBack(reference_); }

  HRESULT GetBuffer(RPCOLEMESSAGE* message, REFIID iid) override;
  HRESULT SendReceive(RPCOLEMESSAGE* message, ULONG* status) override;
  HRESULT FreeBuffer(RPCOLEMESSAGE* message) override;

  // It is part of its owner, whose references count.
  HRESULT QueryInterface(REFIID iid, void** object) override;
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }

private:
  /// What a call answers whose line has broken. A server that had no room for one more goes on, and so does all that
  /// its client has there.
  HRESULT lose(DWORD codeOfDeath) const;

  const std::shared_ptr<Link> link_;
  const uint32_t reference_;
};

}  // namespace platform
