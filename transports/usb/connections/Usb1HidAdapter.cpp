/*
 * Keeps one Reader thread per open on a shared endpoint and turns its reports and losses into
 * deliveries to the device above. An open publishes endpoint and reader together in opened_;
 * whoever closes takes both out in one exchange, so that just one caller ends the thread. The
 * thread reads, reopens after a timeout, and after a failure searches until the panel is back. Its
 * state changes count only while its own endpoint is still the one in opened_.
 */
#include "transports/usb/connections/Usb1HidAdapter.h"

#include "api/Events.h"
#include "framework/settings/Setting.h"
#include "framework/threads/MutexLock.h"
#include "protocols/bytes/Notification.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/GuardOpen.h"
#include "transports/usb/connections/FindAgain.h"

namespace kiv {
namespace {

constexpr DWORD kRetryInterval = 5000;
constexpr const char* kNames[] = {"Usb1HidAdapterClosed", "Usb1HidAdapterOpen", "Usb1HidAdapterOpenError"};

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1TransportHid, kLogDetail, std::move(text));
}

}  // namespace

Usb1HidAdapter::Usb1HidAdapter(const UsbDevice& device)
    : mutexWait_(readSetting("MutexWait", 4000, "Usb1\\Settings\\")),
      terminateWait_(readSetting("TerminateThreadWait", 7000, "Usb1\\Settings\\")),
      device_(std::make_shared<const UsbDevice>(device)) {
  changeState(kClosed);
}

/// For who has mutex_.
void Usb1HidAdapter::changeState(State state) {
  logDetail([&] { return StringBuilder("Usb1HidAdapter::changeState(") << kNames[state] << ")"; });
  state_ = state;
}

void Usb1HidAdapter::notify(Connectable& device, State state) {
  Notification notice;
  notice.category = PANEL_NOTIFICATIONS;
  // The State value is itself the notice id: kOpen arrives as 1, kOpenError as 2. Renumbering the
  // enum would change what clients see.
  notice.id = state;
  device.doHook(notice);
}

// The client is told under the lock: what the thread finds out meanwhile has to come later.
int Usb1HidAdapter::doOpen() {
  MutexLock turn(mutex_, mutexWait_);
  if (!turn.isLocked()) {
    logDetail("Usb1HidAdapter::doOpen() Unable to acquire mutex_, rc=QEN_ERROR_TIMEOUT");
    return ERROR_TIMEOUT;
  }
  TraceScope trace(category::kUsb1TransportHid,
                   [name = kNames[state_]] { return StringBuilder(name) << "::doOpen()"; });
  // Also taken in kOpenError: after a failed open, a second one answers 0 without trying, until a
  // close resets the state.
  if (state_ != kClosed) return trace.result(ERROR_SUCCESS);
  return trace.result(guardOpen([&] { return open(); }));
}

int Usb1HidAdapter::open() {
  auto endpoint = std::make_shared<Usb1HidReadEndPoint>(device_.get());
  const int code = openWhereItIs(device_, [&] {
    endpoint->setDevice(device_.get());
    return endpoint->open();
  });
  if (code == ERROR_SUCCESS) {
    auto reader = std::make_unique<Reader>(*this, category::kUsb1TransportHid,
                                           [this, endpoint](ReaderRun& run) { read(run, endpoint); });
    // The thread may run before opened_ is set, but enter() needs mutex_, which doOpen still holds
    // here.
    reader->start();
    opened_.set({endpoint, std::move(reader)});
  }
  changeState(code == ERROR_SUCCESS ? kOpen : kOpenError);
  if (Connectable* device = getSide(0)) notify(*device, state_);
  return code;
}

int Usb1HidAdapter::doClose() {
  Opened opened;
  {
    MutexLock turn(mutex_, mutexWait_);
    if (!turn.isLocked()) {
      logDetail("Usb1HidAdapter::doClose() Unable to acquire mutex_, rc=QEN_ERROR_TIMEOUT");
      return ERROR_TIMEOUT;
    }
    TraceScope trace(category::kUsb1TransportHid,
                     [name = kNames[state_]] { return StringBuilder(name) << "::doClose()"; });
    trace.setResult(ERROR_SUCCESS);
    opened = opened_.change([](Opened& opened) { return std::exchange(opened, {}); });
    if (state_ != kClosed) changeState(kClosed);
  }
  // Outside the lock, as the thread may be waiting for mutex_ in enter() and could not end while
  // it is held here.
  endReading(std::move(opened));
  return ERROR_SUCCESS;
}

// Does without mutex_ and leaves state_ as it is. After a doClose it finds nothing left to end.
void Usb1HidAdapter::stopReading() {
  endReading(opened_.change([](Opened& opened) { return std::exchange(opened, {}); }));
}

void Usb1HidAdapter::endReading(Opened opened) {
  if (!opened.reader) return;
  TraceScope trace(category::kUsb1TransportHid, "Usb1HidAdapter::stopReading: ");
  // The stop has to be requested first: a read woken by the endpoint's event returns status 0
  // without data, and the loop would simply read again if it saw no stop.
  opened.reader->requestStop();
  opened.endpoint->setContinueReadingOff();
  if (!opened.reader->stop(terminateWait_))
    log(category::kUsb1TransportHid, kLogError, [&] {
      return StringBuilder("waitForTermination(") << terminateWait_ << ") rc=false, Terminating Thread.";
    });
}

void Usb1HidAdapter::read(ReaderRun& run, const EndPoint& endpoint) {
  TraceScope trace(category::kUsb1TransportHid, "Usb1HidAdapter::read()");
  while (!run.isStopping()) {
    Data report;
    endpoint->read(report);
    if (run.isStopping()) break;
    const int code = report.getStatus();
    // Delivered before the status is acted on, so that a report that came with an error is not
    // lost.
    if (report.size() > 0) run.deliver(report);
    if (code == ERROR_SUCCESS || run.isStopping()) continue;
    // Windows may let a read of an unplugged panel wait for ever, but does not open it again.
    endpoint->close();
    // A timeout is normal for a panel that nobody touches, so an idle one is reopened about once a
    // second. Other codes go straight to the recovery.
    if (code == ERROR_TIMEOUT && endpoint->open() == ERROR_SUCCESS) continue;
    enter(kOpenError, run, endpoint);
    recoverError(run, endpoint);
  }
  trace.setResult(ERROR_SUCCESS);
}

// Returns with the endpoint open again or because the thread has to stop; read() then goes on or
// ends. The first search, too, comes only after 5000 ms.
void Usb1HidAdapter::recoverError(ReaderRun& run, const EndPoint& endpoint) {
  TraceScope trace(category::kUsb1TransportHid, "Usb1HidAdapter::recoverError()");
  UsbDevices::Device lost;
  if (!run.whileOwned([&] { lost = device_.get(); })) return;
  std::string parameters;
  setStringProperty(parameters, property::kDevice, "CpdHid");
  setLongProperty(parameters, property::kVid, lost->getVid());
  setLongProperty(parameters, property::kPid, lost->getPid());
  setStringProperty(parameters, property::kSerialNumber, lost->getSerialNumber());
  while (run.sleep(kRetryInterval)) {
    UsbDevices::Device found = findAgain(run, *lost, parameters);
    if (run.isStopping()) return;
    if (!found) {
      trace.log(
          [&] { return StringBuilder("Unable to find device on port USB00") << lost->getPortNumber(); });
      continue;
    }
    endpoint->setDevice(found);
    run.whileOwned([&] { device_.set(found); });
    // A panel that is found but does not open is searched for again after the next interval, still
    // by the description in lost.
    if (endpoint->open() != ERROR_SUCCESS) continue;
    enter(kOpen, run, endpoint);
    return;
  }
}

// The connection is held as for any delivery, and so this adapter is there. A close that comes first has taken the
// endpoint away: then there is nothing to tell.
void Usb1HidAdapter::enter(State state, ReaderRun& run, const EndPoint& endpoint) {
  run.deliver([&](Connectable& device) {
    {
      MutexLock turn(mutex_, mutexWait_);
      if (!turn.isLocked()) {
        logDetail("Usb1HidAdapter::changeState: Unable to acquire mutex_, state unchanged.");
        return;
      }
      // Compared by pointer: after a close and a new open another endpoint is here, and the old
      // thread must not overwrite the new state.
      if (opened_.change([](Opened& opened) { return opened.endpoint; }) != endpoint) return;
      changeState(state);
    }
    // mutex_ is free again, so a slow client does not hold up an open or close on another thread.
    notify(device, state);
  });
}

}  // namespace kiv
