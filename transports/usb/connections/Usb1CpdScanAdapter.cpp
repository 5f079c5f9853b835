#include "transports/usb/connections/Usb1CpdScanAdapter.h"

#include <algorithm>

#include "framework/settings/Setting.h"
#include "transports/common/GuardOpen.h"
#include "transports/usb/connections/FindAgain.h"
#include "transports/usb/connections/Usb1ConnectionLostVisitor.h"

namespace kiv {
namespace {

constexpr DWORD kClosePatience = 3000;

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1Transport, kLogDetail,
      [&] { return StringBuilder("Usb1CpdScanAdapter::") << buildText(text); });
}

/// The beginning of what went through a pipe, and its size.
std::string describe(const void* bytes, DWORD count, DWORD most) {
  return (StringBuilder(toHexString(bytes, static_cast<int>(std::min(count, most))))
          << " ...(" << count << " bytes)")
      .str();
}

/// Null when the scanner has no such pipe.
const UsbEndpoint* findEndpoint(const UsbDevice& device, UsbEndpoint::Type type) {
  auto found = std::ranges::find(device.endpoints(), type, &UsbEndpoint::type);
  return found == device.endpoints().end() ? nullptr : &*found;
}

}  // namespace

Usb1CpdScanAdapter::Usb1CpdScanAdapter(const std::string& transportString)
    : writeTimeout_(readSetting("EscWriteTimeout", 1000, "Usb1\\Settings\\")),
      device_(std::make_shared<const UsbDevice>(transportString)) {}

std::unique_ptr<OverlappedFile> Usb1CpdScanAdapter::makePipe(UsbEndpoint::Type type) const {
  const UsbDevices::Device device = device_.get();
  const UsbEndpoint* endpoint = findEndpoint(*device, type);
  return endpoint ? std::make_unique<OverlappedFile>(device->getDevicePath() + endpoint->devicePathSuffix)
                  : nullptr;
}

void Usb1CpdScanAdapter::doWrite(Data& data) {
  const std::unique_ptr<OverlappedFile> bulkOut = makePipe(UsbEndpoint::kBulkOut);
  if (!bulkOut) {
    logDetail("doWrite: bulkOut endpoint null, rc=QEN_ERROR_INVALID_HANDLE");
    data.setStatus(ERROR_INVALID_HANDLE);
    return;
  }
  int code = bulkOut->open();
  if (code == ERROR_SUCCESS) {
    code = bulkOut->write(data, writeTimeout_);
    logDetail([&] {
      return code == ERROR_SUCCESS
                 ? StringBuilder("doWrite: ") << describe(data.data(), data.getAttribute(), 64)
                 : StringBuilder("doWrite: failed, rc=") << code;
    });
  }
  data.setStatus(code);
}

int Usb1CpdScanAdapter::doOpen() {
  CriticalSectionLock lock(lock_);
  if (opened_.change([](Opened& opened) { return opened.reader != nullptr; })) {
    logDetail("read: The read thread already running.");
    return ERROR_SUCCESS;
  }
  return guardOpen([this] { return openWhereItIs(device_, [this] { return open(); }); });
}

int Usb1CpdScanAdapter::open() {
  const std::unique_ptr<OverlappedFile> bulkOut = makePipe(UsbEndpoint::kBulkOut);
  const Pipe bulkIn = makePipe(UsbEndpoint::kBulkIn);
  if (!bulkOut || !bulkIn) {
    logDetail("doOpen: bulkOut or bulkIn endpoint null, rc=QEN_ERROR_INVALID_HANDLE");
    return ERROR_INVALID_HANDLE;
  }
  // Each write opens it again; this only shows that there is a scanner.
  if (int code = bulkOut->open()) {
    logDetail([&] { return StringBuilder("doOpen: endpoint bulkOut->open, rc=") << code; });
    return code;
  }
  bulkOut->close();
  if (int code = bulkIn->open()) {
    logDetail([&] { return StringBuilder("doOpen: endpoint bulkIn->open, rc=") << code; });
    return code;
  }
  const DWORD size = findEndpoint(*device_.get(), UsbEndpoint::kBulkIn)->maxPacketSize;
  auto reader = std::make_unique<Reader>(*this, category::kUsb1Transport,
                                         [=, this](ReaderRun& run) { read(run, *bulkIn, size); });
  reader->start();
  opened_.set({bulkIn, std::move(reader)});
  return ERROR_SUCCESS;
}

void Usb1CpdScanAdapter::read(ReaderRun& run, OverlappedFile& bulkIn, DWORD size) {
  std::vector<unsigned char> buffer(size);
  while (!run.isStopping()) {
    DWORD count = 0;
    const int code = bulkIn.read(buffer.data(), size, count, INFINITE);
    if (run.isStopping()) return;
    if (code == ERROR_SUCCESS && count > 0) {
      logDetail([&] { return StringBuilder("readThread: ") << describe(buffer.data(), count, 32); });
      Data data(buffer.data(), count);
      run.deliver(data);
    } else if (code != ERROR_SUCCESS && code != ERROR_OPERATION_ABORTED) {
      logDetail([&] { return StringBuilder("readThread: bulkIn->read: failed, rc=") << code; });
      run.deliver([this](Connectable& above) {
        Usb1ConnectionLostVisitor lost(*this);
        above.doAccept(lost);
      });
      return;
    }
  }
}

int Usb1CpdScanAdapter::doClose() {
  CriticalSectionLock lock(lock_);
  stopReading();
  return ERROR_SUCCESS;
}

void Usb1CpdScanAdapter::stopReading() {
  const Opened opened = opened_.change([](Opened& opened) { return std::exchange(opened, {}); });
  if (!opened.reader) return;
  opened.reader->requestStop();
  opened.bulkIn->cancelIo();
  if (!opened.reader->stop(kClosePatience))
    log(category::kUsb1Transport, kLogError,
        "Usb1CpdScanAdapter::stopReadThread: waitForTermination(3000) rc=false, Terminating Thread.");
}

}  // namespace kiv
