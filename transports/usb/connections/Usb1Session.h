#pragma once
#include "transports/common/ReaderOwner.h"
#include "transports/common/RecoverableLink.h"
#include "transports/usb/connections/Usb1Visited.h"
#include "transports/usb/search/UsbDevice.h"

namespace kiv {

/// The top of the connection to a Cpd scanner, which outlives the scanner's absence: while that is lost, it looks for
/// it every 2 s.
class Usb1Session
    : public Usb1Visited<Connectable, &Usb1Visitor::doAtUsb1Session, "Usb1Session::doAccept(Visitor): ">,
      public ReaderOwner {
public:
  explicit Usb1Session(const std::string& transportString);
  ~Usb1Session() override { stopReading(); }

  using Usb1Visited::doAccept;
  void doAccept(Data& data) override;
  void doWrite(Data& data) override;
  int doOpen() override;
  /// Waits 5 s at most for a recovery.
  int doClose() override;
  void stopReading() override { link_.stopRecovery(); }

  /// The scanner is lost. Any thread may tell, as often as it notices; a closed session does nothing about it.
  void startRecovery() { link_.startRecovery(); }

private:
  void recover(ReaderRun& run, const UsbDevice& device);

  RecoverableLink link_;
};

}  // namespace kiv
