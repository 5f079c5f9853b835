#pragma once
// For the tests of protocols, here and in the transports.

#include <functional>
#include <vector>

#include "framework/base/StringBuilder.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/threads/Event.h"
#include "platform/computer/Bytes.h"
#include "tests/kit/ProductFixture.h"
#include "transports/common/protocols/Protocol.h"

namespace kiv {

inline Data parseHex(const std::string& text) {
  return Data(platform::bytesOf(text));
}

/// "a5 00 03", or "a5 4095 * 00" where a byte comes more than 16 times.
inline std::string showHex(const Data& data) {
  std::string text;
  for (size_t at = 0, end; at < data.size(); at = end) {
    for (end = at + 1; end < data.size() && data.data()[end] == data.data()[at];) ++end;
    if (end - at <= 16) end = at + 1;
    text += (at ? " " : "") + (end > at + 1 ? std::to_string(end - at) + " * " : "") +
            toHexString(data.data() + at, 1);
  }
  return text;
}

/// A protocol between a device above that notes what comes up, and a wire below that a test plays.
class ProtocolFixture : public ProductFixture {
protected:
  using Lines = std::vector<std::string>;

  void link(Connectable& top, Connectable& bottom) {
    top.setSide(0, &device_);
    bottom.setSide(1, &wire_);
    wire_.setSide(0, &bottom);
  }
  void link(Connectable& protocol) { link(protocol, protocol); }
  /// The device sends something.
  void say(const std::string& block) {
    Data data = parseHex(block);
    wire_.getSide(0)->doAccept(data);
  }
  Lines takeReceived() { return std::exchange(device_.received, {}); }
  Lines takeSent() { return std::exchange(wire_.sent, {}); }

  /// Consumes what it gets, as receivers may.
  struct Device : Connectable {
    using Connectable::doAccept;
    void doAccept(Data& data) override {
      received.push_back(data.size() ? showHex(data) : "status " + std::to_string(data.getStatus()));
      data.consume(data.size(), false);
      arrived.set();
    }
    std::shared_ptr<void> hold() override {
      return std::shared_ptr<void>(this, [](void*) {});
    }
    Lines received;
    Event arrived{false};
  };

  struct Wire : PrintAdapter {
    using PrintAdapter::doAccept;
    void doWrite(Data& data) override {
      sent.push_back(showHex(data));
      data.setStatus(ERROR_SUCCESS);
      data.setAttribute(static_cast<int>(data.size()));
      onWrite(data);
    }
    /// May change what becomes of the write, and let the device answer at once.
    std::function<void(Data&)> onWrite = [](Data&) {};
    Lines sent;
  };

  Device device_;
  Wire wire_;
};

}  // namespace kiv
