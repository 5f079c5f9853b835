#pragma once
// The components between a device and the adapter that reads and writes its wire:
//
//     device       side A of the top component
//       |  ^
//     protocol     doWrite passes data down to side B, doAccept passes it up to side A
//       |  ^
//     adapter      its read thread brings up what the device sends
//
// A writer that waits for an answer gets it from the read thread through an Exchange. Writers come one at a
// time, the core sees to that; the read thread comes at any time.

#include <functional>

#include "framework/devices/Connectable.h"

namespace kiv {

/// The root of all protocol components. By itself it knows neither data nor visitors, and answers them with 1.
class Protocol : public Connectable {
protected:
  /// A component without a neighbour there leaves 6 in the status.
  void passUp(Data& data);
  void passDown(Data& data);
  /// Whether a request of that size was written, which is of use only as a whole: when less went out its
  /// status is not left at 0, but becomes 1460. The attribute stays what was written.
  static bool isWritten(Data& request, size_t size);
  /// Passes data down in blocks of so many bytes at most, and consumes what is written, whose size is the
  /// attribute at the end. A block that fails ends it with its status, and one that leaves no progress with 29.
  /// It also ends, with status 0, when `isOver` says so before a block.
  void passDownInBlocks(
      Data& data, size_t blockSize, const std::function<bool()>& isOver = [] { return false; });
};

/// A protocol that is transparent, save for what its class handles itself.
class ForwardingProtocol : public Protocol {
public:
  using Protocol::doAccept;
  void doAccept(Visitor& visitor) override;
  void doWrite(Data& data) override { passDown(data); }
  int doOpen() override;
  int doClose() override;
};

}  // namespace kiv
