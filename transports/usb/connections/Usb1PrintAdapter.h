#pragma once
#include <optional>

#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/threads/Mutex.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/usb/connections/Usb1PrintReadEndPoint.h"
#include "transports/usb/connections/Usb1PrintWriteEndPoint.h"

namespace kiv {

/// The bottom of every connection to a printer. While it is open, its thread brings up what the printer sends;
/// when the printer was unplugged or switched off, it looks for it every two seconds and goes on.
///
/// All operations may be called on any thread. They come one at a time: who has waited 4 s for his turn gets 1460,
/// as answer, in the data's status or as the visitor's result.
class Usb1PrintAdapter : public PrintAdapter, public ReaderOwner {
public:
  explicit Usb1PrintAdapter(const UsbDevice& device);
  ~Usb1PrintAdapter() override { stopReading(); }

  using PrintAdapter::doAccept;
  void doAccept(Data& data) override;
  void doAccept(Visitor& visitor) override;
  /// Waits as long as the printer takes no data. The status is the result, the attribute the number of bytes that
  /// the printer took; nothing is consumed.
  void doWrite(Data& data) override;
  /// The same with a time limit; 997 when it is over.
  void write(Data& data, DWORD milliseconds);
  int doOpen() override;
  /// Answers within 3 s, also when the thread is still busy with a client.
  int doClose() override;
  void stopReading() override;

  /// For printers that do not send the ReadBreak packet back: a close does not wait for it.
  void setAlwaysTerminate(bool always) { alwaysTerminate_ = always; }

private:
  struct Pipes {
    explicit Pipes(UsbDevices::Device device) : device(device), writePipe(device), readPipe(device) {}

    UsbDevices::Device device;  // the thread's
    Usb1PrintWriteEndPoint writePipe;
    Usb1PrintReadEndPoint readPipe;
  };
  /// From an open to the close; empty while the adapter is closed. The thread shares the pipes.
  struct Opened {
    std::shared_ptr<Pipes> pipes;
    std::unique_ptr<Reader> reader;
  };
  struct WriteForm;

  int open();
  Opened takeOpened();
  std::shared_ptr<Pipes> getPipes();
  void write(const WriteForm& form, Data& data, std::optional<DWORD> milliseconds);
  static void write(Usb1PrintWriteEndPoint& pipe, Data& data, std::optional<DWORD> milliseconds);
  void endReading(Opened opened, bool isEchoed, DWORD patience);

  void read(ReaderRun& run, Pipes& pipes);
  void recover(ReaderRun& run, Pipes& pipes);

  Guarded<UsbDevices::Device> device_;
  Guarded<Opened> opened_;  // changed by who has mutex_, but for stopReading
  Mutex mutex_{false};      // a turn at the printer
  std::atomic<bool> alwaysTerminate_ = false;
};

}  // namespace kiv
