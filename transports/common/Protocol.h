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

#include "framework/Connectable.h"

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
