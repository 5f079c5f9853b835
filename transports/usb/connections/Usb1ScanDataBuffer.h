#pragma once
#include "transports/common/AccumulatingBufferTarget.h"

namespace kiv {

/// Gathers the scan data of a protocol, which hands it up. No frame of a scanner is larger than this buffer.
class Usb1ScanDataBuffer : public AccumulatingBufferTarget {
public:
  using Receiver = std::function<void(Data& gathered)>;

  explicit Usb1ScanDataBuffer(Receiver receiver)
      : AccumulatingBufferTarget(0x20000, 250), receiver_(std::move(receiver)) {}

protected:
  void doFlush(Data& gathered) override {
    TraceScope trace(category::kUsb1Transport, "Usb1ScanDataBuffer::doFlush: ");
    receiver_(gathered);
  }

private:
  const Receiver receiver_;
};

}  // namespace kiv
