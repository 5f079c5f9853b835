/*
 * Carries print data to the printer and brings up what it sends back. An open creates two pipes,
 * shared by opened_ and one Reader thread; mutex_ puts opens, closes, writes and visits in turn,
 * while the thread reads without it. The write pipe is opened and closed around each write, the
 * read pipe stays open for the thread. A close takes everything out of opened_, then writes a read
 * break whose echo should end the thread's read, and aborts that read if this fails.
 */
#include "transports/usb/connections/Usb1PrintAdapter.h"

#include <algorithm>

#include "framework/threads/MutexLock.h"
#include "framework/threads/Patience.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/common/GuardOpen.h"
#include "transports/usb/connections/FindAgain.h"
#include "transports/usb/connections/Usb1Visitor.h"
#include "transports/usb/search/ReadBreak.h"

namespace kiv {
namespace {

constexpr DWORD kMutexTimeout = 4000;
constexpr DWORD kClosePatience = 3000;
constexpr DWORD kAbortPatience = 250;  // a thread that only reads ends at once
constexpr DWORD kRetryInterval = 2000;

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1Transport, kLogDetail, std::move(text));
}

void logState(const char* name) {
  logDetail([&] { return StringBuilder("Usb1PrintAdapter::changeState(") << name << "): "; });
}

}  // namespace

/// How the two writes appear in the log.
struct Usb1PrintAdapter::WriteForm {
  const char* name;
  const char* parameters;
  DWORD level;  // of a missed turn
};

Usb1PrintAdapter::Usb1PrintAdapter(const UsbDevice& device)
    : device_(std::make_shared<const UsbDevice>(device)) {
  logState("Usb1PrintAdapterClosed");
}

// Empties opened_ in one step, so that of a doClose and a stopReading at the same time only one
// gets the reader.
Usb1PrintAdapter::Opened Usb1PrintAdapter::takeOpened() {
  return opened_.change([](Opened& opened) { return std::exchange(opened, {}); });
}

// The shared pointer keeps the pipes alive for the caller even if they are taken out of opened_
// meanwhile.
std::shared_ptr<Usb1PrintAdapter::Pipes> Usb1PrintAdapter::getPipes() {
  return opened_.change([](Opened& opened) { return opened.pipes; });
}

// Data is refused in either case: with ERROR_TIMEOUT when the turn was missed, otherwise with
// ERROR_INVALID_FUNCTION.
void Usb1PrintAdapter::doAccept(Data& data) {
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) {
    logDetail(
        "Usb1PrintAdapter::doAccept(Data): Unable to acquire mutex_ set Data.ErrorCode=QEN_ERROR_TIMEOUT.");
    data.setStatus(ERROR_TIMEOUT);
    return;
  }
  TraceScope trace(category::kUsb1Transport,
                   "Usb1PrintAdapterState::doAccept(Data): default method, rc=QEN_ERROR_INVALID_FUNCTION.");
  data.setStatus(trace.result(ERROR_INVALID_FUNCTION));
}

// The visitor acts under the lock until it writes: that is what makes its steps one.
void Usb1PrintAdapter::doAccept(Visitor& visitor) {
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) {
    logDetail(
        "Usb1PrintAdapter::doAccept(Visitor): Unable to acquire mutex_ set "
        "Visitor.ErrorCode=QEN_ERROR_TIMEOUT.");
    visitor.setResult(ERROR_TIMEOUT);
    return;
  }
  logDetail("Usb1PrintAdapterState::doAccept(Visitor): ");
  Usb1Visitor::visit(&Usb1Visitor::doAtUsb1PrintAdapter, *this, visitor);
}

void Usb1PrintAdapter::doWrite(Data& data) {
  static constexpr WriteForm kForm{"Usb1PrintAdapter::doWrite(data)", "Data", kLogDetail};
  write(kForm, data, std::nullopt);
}

void Usb1PrintAdapter::write(Data& data, DWORD milliseconds) {
  static constexpr WriteForm kForm{"Usb1PrintAdapter::write(data,timeout)", "Data, timeOut", kLogEvent};
  write(kForm, data, milliseconds);
}

void Usb1PrintAdapter::write(const WriteForm& form, Data& data, std::optional<DWORD> milliseconds) {
  // Checked before the lock, so an empty write never waits for a turn. Only the attribute is set;
  // the status stays as the caller left it.
  if (data.size() == 0) {
    logDetail([&] { return StringBuilder(form.name) << ": No data to write."; });
    data.setAttribute(0);
    return;
  }
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) {
    log(category::kUsb1Transport, form.level,
        [&] { return StringBuilder(form.name) << ": Unable to acquire mutex_."; });
    data.setStatus(ERROR_TIMEOUT);
  } else if (std::shared_ptr<Pipes> pipes = getPipes()) {
    write(pipes->writePipe, data, milliseconds);
  } else {
    logDetail([&] {
      return StringBuilder("Usb1PrintAdapterState::doWrite(")
             << form.parameters << "): default method, rc=QEN_ERROR_INVALID_FUNCTION.";
    });
    data.setStatus(ERROR_INVALID_FUNCTION);
  }
}

// Relies on the pipe alone and not on opened_, because doClose calls it for the read break after
// opened_ has been emptied and mutex_ released.
void Usb1PrintAdapter::write(Usb1PrintWriteEndPoint& pipe, Data& data, std::optional<DWORD> milliseconds) {
  TraceScope trace(
      category::kUsb1Transport,
      [&, size = data.size()] {
        StringBuilder text("Usb1PrintAdapterOpen::doWrite(dataSize=");
        text << size;
        if (milliseconds) text << ", timeout=" << *milliseconds;
        return text << ")";
      },
      kLogEvent);
  // Whether there will be a time limit has to be known when the pipe is opened, not only at the
  // write.
  if (int code = pipe.open(milliseconds.has_value())) {
    logDetail([&] {
      return StringBuilder("Usb1PrintAdapterOpen::openEndpoint(): Error opening Write handle.") << code;
    });
    data.setStatus(trace.result(code));
    return;
  }
  int code = milliseconds ? pipe.write(data, *milliseconds) : pipe.write(data);
  if (code != ERROR_SUCCESS) trace.log([&] { return StringBuilder("Error writing, rc=") << code; });
  trace.setResult(code);
  pipe.close();
}

int Usb1PrintAdapter::doOpen() {
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) {
    logDetail("Usb1PrintAdapter::doOpen: Unable to acquire mutex_, rc=QEN_ERROR_TIMEOUT.");
    return ERROR_TIMEOUT;
  }
  // Having pipes in opened_ is what being open means here; there is no separate state to keep in
  // step.
  if (getPipes()) {
    logDetail("Usb1PrintAdapterOpen::doOpen: no op rc=QEN_ERROR_SUCCESS");
    return ERROR_SUCCESS;
  }
  TraceScope trace(category::kUsb1Transport, "Usb1PrintAdapterClosed::doOpen: ");
  return trace.result(guardOpen([this] { return openWhereItIs(device_, [this] { return open(); }); }));
}

// Fills opened_ only once both pipes could be opened and the thread is started. On a failure the
// local pipes go with this call and the adapter stays closed.
int Usb1PrintAdapter::open() {
  auto pipes = std::make_shared<Pipes>(device_.get());
  if (int code = pipes->writePipe.open()) {
    logDetail("Usb1PrintAdapterClosed::doOpen: Error opening writeEndPoint.");
    return code;
  }
  pipes->writePipe.close();  // it can be opened; each write does so again
  if (int code = pipes->readPipe.open()) {
    logDetail("Usb1PrintAdapterClosed::doOpen: Error opening usb1ReadEndPoint.");
    return code;
  }
  // The lambda holds its own share of the pipes, so the thread can go on using them after a close
  // has emptied opened_.
  auto reader = std::make_unique<Reader>(*this, category::kUsb1Transport,
                                         [this, pipes](ReaderRun& run) { read(run, *pipes); });
  reader->start();
  opened_.set({pipes, std::move(reader)});
  logState("Usb1PrintAdapterOpen");
  return ERROR_SUCCESS;
}

int Usb1PrintAdapter::doClose() {
  // One limit for the whole close, started before the wait for the lock: if that takes 1000 ms and
  // the read break 250, endReading gets 1750.
  const Patience patience(kClosePatience);
  Opened opened;
  {
    MutexLock turn(mutex_, kMutexTimeout);
    if (!turn.isLocked()) {
      logDetail("Usb1PrintAdapter::doClose: Unable to acquire mutex_, rc=QEN_ERROR_TIMEOUT.");
      return ERROR_TIMEOUT;
    }
    opened = takeOpened();
    if (opened.pipes) logState("Usb1PrintAdapterClosed");
  }
  if (!opened.pipes) {
    logDetail("Usb1PrintAdapterClosed::doClose: no op rc=QEN_ERROR_SUCCESS.");
    return ERROR_SUCCESS;
  }
  // From here on the adapter may be opened again: all that follows is of the old open.
  TraceScope trace(category::kUsb1Transport, "Usb1PrintAdapterOpen::doClose: ");
  // Has to come before the read break: the echo ends the read, and the thread must then find the
  // stop instead of reading on.
  opened.reader->requestStop();
  Data readBreak(kReadBreak.data(), kReadBreak.size());
  // Gets 250 ms, or what is left if that is less, so that a printer that takes nothing cannot use
  // up the time for ending the thread.
  write(opened.pipes->writePipe, readBreak, patience.getLeft(kAbortPatience));
  // Only a break that was written can come back as an echo; otherwise the abort follows at once.
  endReading(std::move(opened), readBreak.getStatus() == ERROR_SUCCESS && !alwaysTerminate_,
             patience.getLeft());
  return trace.result(ERROR_SUCCESS);
}

// Sends no read break and does not take mutex_; the thread is ended by the abort alone.
void Usb1PrintAdapter::stopReading() {
  if (Opened opened = takeOpened(); opened.reader) {
    opened.reader->requestStop();
    endReading(std::move(opened), false, kClosePatience);
  }
}

// Ends the thread in two steps: a short wait for the echo to do it, then an abort of the read.
// With 3000 ms and no echo, the join takes 250 and the stop gets the other 2750.
void Usb1PrintAdapter::endReading(Opened opened, bool isEchoed, DWORD milliseconds) {
  TraceScope trace(category::kUsb1Transport, "Usb1PrintAdapter::stopReading: ");
  const Patience patience(milliseconds);
  if (isEchoed && opened.reader->join(patience.getLeft(kAbortPatience))) return;
  trace.log("waitForTermination(3000) rc=false, Terminating Thread.");
  // The thread may be sitting in a read, so that is ended before the wait for the thread begins.
  opened.pipes->readPipe.abort();
  if (opened.reader->stop(alwaysTerminate_ ? kAbortPatience : patience.getLeft()))
    trace.log("Success TerminateThread API");
  else
    log(category::kUsb1Transport, kLogError,
        [] { return StringBuilder("Error in TerminateThread API lastErr=") << ERROR_TIMEOUT; });
}

void Usb1PrintAdapter::read(ReaderRun& run, Pipes& pipes) {
  TraceScope trace(category::kUsb1Transport, "Usb1PrintAdapter::read: ");
  for (Data data; !run.isStopping(); data.clear()) {
    int code = pipes.readPipe.read(data);
    // Checked right after the read, since what ended it may be the echo of the read break, which
    // must not go up as data.
    if (run.isStopping()) break;
    if (code != ERROR_SUCCESS) {
      trace.log([&] { return StringBuilder(" Error (close,sleep,enumerate,open) rc=") << code; });
      recover(run, pipes);
    }
    // Reached after an error too: what the failed read still brought goes up, though only after
    // recover(), which first sleeps 2000 ms.
    if (data.size() > 0) run.deliver(data);
  }
  trace.setResult(ERROR_SUCCESS);
}

// Makes one attempt per call and has no loop of its own; read() calls it again when another read
// fails.
void Usb1PrintAdapter::recover(ReaderRun& run, Pipes& pipes) {
  pipes.readPipe.close();
  if (!run.sleep(kRetryInterval)) return;
  std::string parameters;
  setStringProperty(parameters, property::kDevice, "CpdPrinter");
  setStringProperty(parameters, property::kPortname, pipes.device->getPortname());
  UsbDevices::Device found = findAgain(run, *pipes.device, parameters);
  if (run.isStopping()) return;
  if (!found) {
    logDetail([&] {
      return StringBuilder("Usb1PrintAdapter::read:  Unable to find device on port USB00")
             << pipes.device->getPortNumber();
    });
    return;
  }
  // Both pipes need the new device: each write opens its pipe anew and would otherwise go on using
  // the old one.
  pipes.device = found;
  pipes.writePipe.setDevice(found);
  pipes.readPipe.setDevice(found);
  // device_ is a member of the adapter and is therefore set only inside whileOwned; if that
  // answers false, the read pipe stays closed.
  if (run.whileOwned([&] { device_.set(found); })) pipes.readPipe.open();
}

}  // namespace kiv
