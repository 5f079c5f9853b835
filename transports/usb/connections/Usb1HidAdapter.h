#pragma once
#include "framework/base/Guarded.h"
#include "framework/devices/PrintAdapter.h"
#include "framework/threads/Mutex.h"
#include "transports/common/Reader.h"
#include "transports/common/ReaderOwner.h"
#include "transports/usb/connections/Usb1HidReadEndPoint.h"

namespace kiv {

/// The whole connection to a panel of buttons. Its thread brings up the reports, and tells the device by a
/// notification whether there is a panel at all:
///
///                 open                  it is lost
///     Closed ------------> Open (1) ------------------> OpenError (2)
///        |                    ^                            |       ^
///        |                    +--- found, after 5 s or more+       |
///        +---------------------- cannot be opened -----------------+
///
/// One that could not be opened is not looked for: only a close and a new open try again. All operations may be
/// called on any thread.
class Usb1HidAdapter : public PrintAdapter, public ReaderOwner {
public:
  explicit Usb1HidAdapter(const UsbDevice& device);
  ~Usb1HidAdapter() override { stopReading(); }

  int doOpen() override;
  /// Once it has answered, nothing more is brought up. It waits "TerminateThreadWait" ms at most for a thread that
  /// is busy with a client.
  int doClose() override;
  void stopReading() override;

private:
  enum State { kClosed, kOpen, kOpenError };
  using EndPoint = std::shared_ptr<Usb1HidReadEndPoint>;
  /// From an open to the close. The thread shares the endpoint.
  struct Opened {
    EndPoint endpoint;
    std::unique_ptr<Reader> reader;
  };

  int open();
  void changeState(State state);
  void notify(Connectable& device, State state);
  void endReading(Opened opened);

  void read(ReaderRun& run, const EndPoint& endpoint);
  void recoverError(ReaderRun& run, const EndPoint& endpoint);
  void enter(State state, ReaderRun& run, const EndPoint& endpoint);

  const DWORD mutexWait_;
  const DWORD terminateWait_;
  Guarded<UsbDevices::Device> device_;
  Guarded<Opened> opened_;  // changed by who has mutex_, but for stopReading
  Mutex mutex_{false};      // guards state_
  State state_ = kClosed;
};

}  // namespace kiv
