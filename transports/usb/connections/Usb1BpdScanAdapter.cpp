#include "transports/usb/connections/Usb1BpdScanAdapter.h"

#include "framework/devices/Visitor.h"
#include "framework/log/Logger.h"
#include "framework/threads/MutexLock.h"
#include "transports/common/GuardOpen.h"
#include "transports/common/protocols/StreamHeader.h"
#include "transports/usb/connections/FindAgain.h"

namespace kiv {
namespace {

constexpr DWORD kMutexTimeout = 4000;
constexpr DWORD kSettleTime = 500;  // before the first read, which some scanners do not bear earlier
constexpr DWORD kRetryInterval = 1000;
constexpr size_t kBufferSize = 0x20010;

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1Transport, kLogDetail, std::move(text));
}

/// Reads one block into the buffer, and answers the code of the read that failed. `size` is 0 when no block began
/// there.
int readBlock(Usb1BpdScanReadEndPoint& pipe, Data& buffer, size_t& size) {
  size = 0;
  DWORD count = 0, length = 0;
  if (int code = pipe.readComplete(buffer.data(), StreamHeader::kSize, count)) return code;
  if (!StreamHeader::parse(buffer, count, length)) {
    logDetail([&] { return StringBuilder("valid packet error=true length=") << length; });
    return ERROR_SUCCESS;
  }
  if (int code = pipe.readComplete(buffer.data() + StreamHeader::kSize, length, count)) return code;
  size = StreamHeader::kSize + length;
  return ERROR_SUCCESS;
}

}  // namespace

Usb1BpdScanAdapter::Usb1BpdScanAdapter(const UsbDevice& device)
    : device_(std::make_shared<const UsbDevice>(device)) {}

void Usb1BpdScanAdapter::doAccept(Data& data) {
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) logDetail("Usb1BpdScanAdapter::doAccept(Data) Unable to acquire mutex");
  data.setStatus(turn.isLocked() ? ERROR_INVALID_FUNCTION : ERROR_TIMEOUT);
}

void Usb1BpdScanAdapter::doAccept(Visitor& visitor) {
  MutexLock turn(mutex_, kMutexTimeout);
  if (turn.isLocked()) return;
  logDetail("Usb1BpdScanAdapter::doAccept(Visitor) Unable to acquire mutex");
  visitor.setResult(ERROR_TIMEOUT);
}

void Usb1BpdScanAdapter::doWrite(Data& data) {
  if (data.size() == 0) {
    logDetail("Usb1BpdScanAdapter::doWrite() no data to write");
    data.setAttribute(0);
    return;
  }
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) {
    logDetail("Usb1BpdScanAdapter::doWrite() unable to acquire mutex");
    data.setStatus(ERROR_TIMEOUT);
  } else if (auto pipes = opened_.change([](Opened& opened) { return opened.pipes; })) {
    write(pipes->controlWrite, data);
  } else {
    data.setStatus(ERROR_INVALID_FUNCTION);
  }
}

void Usb1BpdScanAdapter::write(Usb1BpdScanControlWriteEndPoint& pipe, Data& data) {
  TraceScope trace(
      category::kUsb1Transport,
      [size = data.size()] {
        return StringBuilder("Usb1BpdScanAdapterOpen::doWrite(dataSize=") << size << ") ";
      },
      kLogEvent);
  if (int code = pipe.doOpen()) {
    logDetail([&] { return StringBuilder("Error opening Write handle.") << code; });
    data.setStatus(trace.result(code));
    return;
  }
  const int code = pipe.doWrite(data);
  if (code != ERROR_SUCCESS) logDetail([&] { return StringBuilder("Error writing, rc=") << code; });
  data.setStatus(trace.result(code));
  if (int closed = pipe.doClose())
    logDetail([&] { return StringBuilder("Error closing Write handle, rc=") << closed << "."; });
}

int Usb1BpdScanAdapter::doOpen() {
  TraceScope trace(category::kUsb1Transport, "Usb1BpdScanAdapter::doOpen() ");
  MutexLock turn(mutex_, kMutexTimeout);
  if (!turn.isLocked()) {
    trace.log("Unable to acquire mutex");
    return trace.result(ERROR_TIMEOUT);
  }
  if (opened_.change([](Opened& opened) { return opened.pipes != nullptr; }))
    return trace.result(ERROR_SUCCESS);
  return trace.result(guardOpen([this] { return openWhereItIs(device_, [this] { return open(); }); }));
}

int Usb1BpdScanAdapter::open() {
  const UsbDevices::Device device = device_.get();
  auto pipes = std::make_shared<Pipes>(device);
  auto fail = [](const char* pipe, int code) {
    logDetail([&] { return StringBuilder("Error opening ") << pipe << "."; });
    return code;
  };
  if (int code = pipes->controlWrite.doOpen()) return fail("usb1ScanControlWriteEndPoint", code);
  pipes->controlWrite.doClose();  // it can be opened; each write does so again
  if (int code = pipes->controlRead.open()) return fail("usb1ScanControlReadEndPoint", code);
  if (int code = pipes->dataRead.open()) return fail("usb1ScanDataReadEndPoint", code);

  Opened opened{pipes, nullptr, nullptr};
  try {
    opened.dataReader = startReader({"Usb1BpdScanAdapter::readScanData: ", device, pipes, pipes->dataRead});
    opened.controlReader =
        startReader({"Usb1BpdScanAdapter::readControl() ", device, pipes, pipes->controlRead});
  } catch (...) {
    endReading(std::move(opened));
    throw;
  }
  opened_.set(std::move(opened));
  return ERROR_SUCCESS;
}

std::unique_ptr<Reader> Usb1BpdScanAdapter::startReader(const Reading& reading) {
  auto reader =
      std::make_unique<Reader>(*this, category::kUsb1Transport,
                               [this, reading = reading](ReaderRun& run) mutable { read(run, reading); });
  reader->start();
  return reader;
}

int Usb1BpdScanAdapter::doClose() {
  TraceScope trace(category::kUsb1Transport, "Usb1BpdScanAdapter::doClose: ");
  Opened opened;
  {
    MutexLock turn(mutex_, kMutexTimeout);
    if (!turn.isLocked()) {
      trace.log("Unable to acquire mutex");
      return trace.result(ERROR_TIMEOUT);
    }
    opened = takeOpened();
  }
  endReading(std::move(opened));
  return trace.result(ERROR_SUCCESS);
}

void Usb1BpdScanAdapter::stopReading() {
  endReading(takeOpened());
}

Usb1BpdScanAdapter::Opened Usb1BpdScanAdapter::takeOpened() {
  return opened_.change([](Opened& opened) { return std::exchange(opened, {}); });
}

void Usb1BpdScanAdapter::endReading(Opened opened) {
  if (!opened.pipes) return;
  TraceScope trace(category::kUsb1Transport, "Usb1BpdScanAdapter::stopReading: ");
  for (Reader* reader : {opened.dataReader.get(), opened.controlReader.get()})
    if (reader) reader->requestStop();
  opened.pipes->dataRead.abort();
  opened.pipes->controlRead.abort();
  if (opened.dataReader && !opened.dataReader->stop(2000)) trace.log("timeout terminating data thread");
  if (opened.controlReader && !opened.controlReader->stop(1000))
    log(category::kUsb1Transport, kLogError,
        "Usb1BpdScanAdapter::stopReading: timeout terminating control thread");
}

void Usb1BpdScanAdapter::read(ReaderRun& run, Reading& reading) {
  TraceScope trace(category::kUsb1Transport, reading.name);
  Data buffer(kBufferSize, 0);
  run.sleep(kSettleTime);
  while (!run.isStopping()) {
    size_t size = 0;
    const int code = readBlock(reading.pipe, buffer, size);
    if (run.isStopping()) break;
    if (code != ERROR_SUCCESS) {
      trace.log([&] { return StringBuilder("Error (sleep, enumerate, open) rc=") << code; });
      Data failure;
      failure.setStatus(code);
      run.deliver(failure);
      recover(run, reading);
    } else if (size > 0) {
      Data block(buffer.data(), size);
      run.deliver(block);
    }
  }
  trace.setResult("QEN_ERROR_SUCCESS");
}

// Until the scanner is found the pipe stays closed: so the next read fails at once, and tells it.
void Usb1BpdScanAdapter::recover(ReaderRun& run, Reading& reading) {
  reading.pipe.close();
  if (!run.sleep(kRetryInterval)) {
    logDetail("Shutdown while waiting for discovery retry");
    return;
  }
  const UsbDevices::Device found = findAgain(run, *reading.device, "");
  if (run.isStopping()) return;
  if (!found) {
    logDetail([&] {
      return StringBuilder("Unable to find device on port USB00") << reading.device->getPortNumber();
    });
    return;
  }
  reading.device = found;
  reading.pipe.setDevice(found);
  reading.pipes->controlWrite.setDevice(found);
  if (run.whileOwned([&] { device_.set(found); })) reading.pipe.open();
}

}  // namespace kiv
