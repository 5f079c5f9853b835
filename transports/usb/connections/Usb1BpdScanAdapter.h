#pragma once
#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/threads/Mutex.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/usb/connections/Usb1BpdScanControlWriteEndPoint.h"
#include "transports/usb/connections/Usb1BpdScanReadEndPoint.h"

namespace kiv {

/// The bottom of the connection to a Bpd scanner. While it is open, two threads bring up the blocks (StreamHeader)
/// that the scanner sends: one its replies and events, the other its image data. When a read fails, an empty block
/// with the code as status goes up, once for each attempt to find the scanner again; then they go on.
///
/// All operations may be called on any thread. They come one at a time: who has waited 4 s for his turn gets 1460,
/// as answer, in the data's status or as the visitor's result. Visitors find nothing to do here.
class Usb1BpdScanAdapter : public PrintAdapter, public ReaderOwner {
public:
  explicit Usb1BpdScanAdapter(const UsbDevice& device);
  ~Usb1BpdScanAdapter() override { stopReading(); }

  void doAccept(Data& data) override;
  void doAccept(Visitor& visitor) override;
  /// The attribute becomes the number of bytes that the scanner took; nothing is consumed.
  void doWrite(Data& data) override;
  int doOpen() override;
  /// Answers within 3 s, also when a thread is still busy with a client.
  int doClose() override;
  void stopReading() override;

private:
  struct Pipes {
    explicit Pipes(UsbDevices::Device device) : controlWrite(device), controlRead(device), dataRead(device) {}

    Usb1BpdScanControlWriteEndPoint controlWrite;
    Usb1BpdScanControlReadEndPoint controlRead;
    Usb1BpdScanDataReadEndPoint dataRead;
  };
  /// From an open to the close; empty while the adapter is closed. The threads share the pipes.
  struct Opened {
    std::shared_ptr<Pipes> pipes;
    std::unique_ptr<Reader> controlReader, dataReader;
  };
  /// What one of the threads works with.
  struct Reading {
    const char* name;  // in the log
    UsbDevices::Device device;
    std::shared_ptr<Pipes> pipes;
    Usb1BpdScanReadEndPoint& pipe;
  };

  int open();
  static void write(Usb1BpdScanControlWriteEndPoint& pipe, Data& data);
  Opened takeOpened();
  void endReading(Opened opened);

  std::unique_ptr<Reader> startReader(const Reading& reading);
  void read(ReaderRun& run, Reading& reading);
  void recover(ReaderRun& run, Reading& reading);

  Guarded<UsbDevices::Device> device_;
  Guarded<Opened> opened_;  // changed by who has mutex_, but for stopReading
  Mutex mutex_{false};      // a turn at the scanner
};

}  // namespace kiv
