#pragma once
#include "framework/CriticalSection.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/usb/Usb1Visited.h"
#include "transports/usb/UsbDevice.h"

namespace kiv {

/// The top of the connection to a Cpd scanner, which outlives the scanner's absence:
///
///     closed --- open ---> connected --- startRecovery ---> lost: closes what is below, looks for the scanner
///       ^                   |     ^                          |    every 2 s, and opens again
///       +------ close ------+     +---------- found ---------+
///       +------ close ---------------------------------------+
///
class Usb1Session
    : public Usb1Visited<Connectable, &Usb1Visitor::doAtUsb1Session, "Usb1Session::doAccept(Visitor): ">,
      public ReaderOwner {
public:
  explicit Usb1Session(const std::string& transportString) : device_(transportString) {}
  ~Usb1Session() override { stopReading(); }

  using Usb1Visited::doAccept;
  void doAccept(Data& data) override;
  void doWrite(Data& data) override;
  int doOpen() override;
  /// Waits 5 s at most for a recovery.
  int doClose() override;
  void stopReading() override;

  /// The scanner is lost. Any thread may tell, as often as it notices; a closed session does nothing about it.
  void startRecovery();

private:
  int openBelow();
  int closeBelow();
  void recover(ReaderRun& run, const UsbDevice& device);
  bool takeLoss(ReaderRun& run);

  const UsbDevice device_;
  CriticalSection turn_;  // held while the components below are opened or closed
  CriticalSection lock_;  // guards what follows
  bool isOpen_ = false;
  bool isLost_ = false;
  bool isRecovering_ = false;  // until the thread has found no loss any more
  std::unique_ptr<Reader> recovery_;
};

}  // namespace kiv
