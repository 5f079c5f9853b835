#pragma once
#include "protocols/esc/EscCommands.h"
#include "transports/common/ReaderOwner.h"
#include "transports/common/protocols/EscDataProtocol.h"
#include "transports/usb/connections/Usb1ScanDataBuffer.h"
#include "transports/usb/connections/Usb1Visited.h"

namespace kiv {

/// Hands up what a Cpd scanner sends: image data gathered from many frames, everything else frame by frame and
/// after all image data that came before it. Cuts what goes down into the scanner's write packets.
class Usb1EscDataProtocol : public Usb1Visited<EscDataProtocol, &Usb1Visitor::doAtUsb1EscDataProtocol,
                                               "Usb1EscDataProtocol::doAccept(Visitor): ">,
                            public ReaderOwner {
public:
  explicit Usb1EscDataProtocol(const std::string& transportString);
  ~Usb1EscDataProtocol() override;

  void doWrite(Data& data) override { passDownInBlocks(data, writePacketSize_); }
  int doOpen() override;
  int doClose() override;
  void stopReading() override;

  /// The scanner is lost: hands up what came whole and forgets the rest. Answers 0. For the read thread.
  int flushScanData();

  /// Image data is thrown away, as the setting "EscDataProtocolDiscardScanData" says at first.
  void setDiscardScanData(bool isOn) { discardScanData_ = isOn; }
  bool getDiscardScanData() const { return discardScanData_; }

protected:
  void acceptFrame(Data& frame) override;

private:
  size_t writePacketSize_ = SIZE_MAX;
  std::atomic<bool> discardScanData_ = false;
  const PScanDataEscCommand scanDataFrame_;
  Usb1ScanDataBuffer scanData_{[this](Data& gathered) { passUp(gathered); }};
};

}  // namespace kiv
