#pragma once
#include <mutex>
#include <string>
#include <string_view>

#include "platform/usb/Bus.h"
#include "platform/usb/BusSocket.h"

namespace platform {

/// One end of a connection. Its owner's lock guards it: all but the constructor is called with that lock
/// held.
class PLATFORM_INNER BusLink : public BusSocket {
public:
  BusLink(Descriptor socket, std::mutex& lock) : BusSocket(std::move(socket)), lock_(lock) {}

  /// Never waits: what the other side does not take now follows when it does.
  void send(BusFrame frame, std::string_view bytes = {});
  /// Nothing comes any more after this, and `lost` is not called for it.
  void hangUp();

protected:
  virtual void received(const BusFrame& frame, std::string_view bytes) = 0;
  /// The other side has gone, or has sent a frame that is longer than any expected.
  virtual void lost() = 0;
  virtual size_t longestExpected() const = 0;

private:
  void ready() final;
  void sendRest();
  bool handOver();

  std::mutex& lock_;
  bool isOver_ = false;
  std::string incoming_;
  std::string outgoing_;
  size_t sent_ = 0;  // of outgoing_
};

}  // namespace platform
