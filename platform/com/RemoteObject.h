#pragma once
#include "platform/com/Channel.h"

namespace platform {

/// An object of another process, as this one sees it: its IUnknown, around the proxy for its interface. Each
/// reference that comes is an object of its own here. It answers only for the interface that it came with.
class RemoteObject final : public Counted<IUnknown> {
public:
  /// Takes the reference over, also when it fails.
  static HRESULT make(std::shared_ptr<Link> link, uint32_t reference, REFIID iid, IUnknown** object);

  HRESULT QueryInterface(REFIID iid, void** object) override;

private:
  RemoteObject(std::shared_ptr<Link> link, uint32_t reference, REFIID iid)
      : iid_(iid), channel_(std::move(link), reference) {}

  const IID iid_;
  Channel channel_;
  Ref<IRpcProxyBuffer> proxy_;
  IUnknown* interface_ = nullptr;  // the proxy's
};

}  // namespace platform
