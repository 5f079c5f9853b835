#pragma once
#include <optional>

#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "transports/common/OverlappedFile.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/usb/search/UsbDevices.h"

namespace kiv {

/// The bottom of the connection to a Cpd scanner. While it is open, its thread brings up what the scanner sends. When
/// the scanner is lost, a Usb1ConnectionLostVisitor goes up instead and the thread ends: it is the Usb1Session on top
/// that closes this and opens it again.
class Usb1CpdScanAdapter : public PrintAdapter, public ReaderOwner {
public:
  explicit Usb1CpdScanAdapter(const std::string& transportString);
  ~Usb1CpdScanAdapter() override { stopReading(); }

  /// Writes with the time limit "EscWriteTimeout". For one thread at a time, which may come before an open.
  void doWrite(Data& data) override;
  int doOpen() override;
  /// Answers within 3 s, also when the thread is still busy with a client.
  int doClose() override;
  void stopReading() override;

private:
  using Pipe = std::shared_ptr<OverlappedFile>;
  /// From an open to the close. The thread shares the pipe.
  struct Opened {
    Pipe bulkIn;
    std::unique_ptr<Reader> reader;
  };

  std::unique_ptr<OverlappedFile> makePipe(UsbEndpoint::Type type) const;
  int open();
  void read(ReaderRun& run, OverlappedFile& bulkIn, DWORD size);

  const DWORD writeTimeout_;
  Guarded<UsbDevices::Device> device_;
  CriticalSection lock_;  // held by who opens or closes
  Guarded<Opened> opened_;
};

}  // namespace kiv
