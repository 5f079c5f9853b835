/*
 * Reads the panel's reports one at a time from an overlapped file and turns each way a read can
 * end into a status for the caller's loop. Another thread ends a read through stopReadingEvent_
 * and not by closing the file, since file_ and buffer_ have no lock and belong to the reading
 * thread.
 */
#include "transports/usb/connections/Usb1HidReadEndPoint.h"

#include "framework/log/Logger.h"
#include "transports/usb/search/NpaText.h"

namespace kiv {
namespace {

constexpr DWORD kReadTimeout = 1000;

template <LogText Text>
void logDetail(Text text) {
  log(category::kUsb1TransportHid, kLogDetail, std::move(text));
}

}  // namespace

int Usb1HidReadEndPoint::open() {
  // FILE_FLAG_OVERLAPPED lets read() give up after kReadTimeout or on the event instead of
  // blocking in the file.
  int code = openFile(getPath(""), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                      FILE_FLAG_OVERLAPPED);
  if (code != ERROR_SUCCESS)
    logDetail([&] {
      return StringBuilder("Usb1HidReadEndPoint::open: Error opening file lastErr=") << code << ".";
    });
  return code;
}

void Usb1HidReadEndPoint::close() {
  if (!file_) logDetail("Usb1HidReadEndPoint::close: file not open.");
  file_.close();
}

void Usb1HidReadEndPoint::read(Data& report) {
  report.setStatus(ERROR_SUCCESS);
  report.setAttribute(0);
  if (!file_) {
    logDetail("Usb1HidReadEndPoint::read: readHandle_=INVALID_HANDLE_VALUE, rc=QEN_ERROR_NOT_READY.");
    report.setStatus(ERROR_NOT_READY);
    return;
  }
  buffer_.resize(getReadPacketSize());
  TransferEnd end = transfer_.read(file_.get(), buffer_.data(), static_cast<DWORD>(buffer_.size()),
                                   kReadTimeout, stopReadingEvent_.getHandle());
  switch (end.way) {
    case TransferEnd::kCompleted:
      report.append(buffer_.data(), end.count);
      // The attribute counts this read alone, while append keeps what the caller already had in
      // the report.
      report.setAttribute(end.count);
      logDetail([&] {
        StringBuilder line("Usb1HidReadEndPoint::read: read");
        if (end.count == 0) return line << " 0 bytes.";
        return line << "=" << toSpacedHex(report) << "(" << report.size() << " bytes)";
      });
      break;
    // If the stop event comes during the pause, the status is 0 as for kWoken; after the full 1000
    // ms it is ERROR_TIMEOUT.
    case TransferEnd::kRefused:
      // As a read that nobody answers. The pause keeps a device that is just going from being asked without end.
      report.setStatus(stopReadingEvent_.wait(kReadTimeout) ? ERROR_SUCCESS : ERROR_TIMEOUT);
      break;
    case TransferEnd::kFailed:
      logDetail([&] {
        return StringBuilder("Usb1HidReadEndPoint::read: GetOverlappedResult() failed with rc=")
               << end.code << ".";
      });
      report.setStatus(end.code);
      break;
    case TransferEnd::kTimedOut:
      report.setStatus(ERROR_TIMEOUT);
      break;
    // The status stays 0 and nothing is appended, so the caller must check its own stop request to
    // tell this from an empty report.
    case TransferEnd::kWoken:
      logDetail("Usb1HidReadEndPoint::read: got stopReadingEvent_");
      break;
  }
}

void Usb1HidReadEndPoint::setContinueReadingOff() {
  TraceScope trace(category::kUsb1TransportHid, "Usb1HidReadEndPoint::setContinueReadingOff()");
  // A failure is only logged; the read under way then ends by its time limit.
  try {
    stopReadingEvent_.set();
  } catch (const Win32Exception& failure) {
    log(category::kUsb1TransportHid, kLogError, [&] {
      return StringBuilder("Usb1HidReadEndPoint::setContinueReadingOff: exception ")
             << failure.getDescription();
    });
  }
}

}  // namespace kiv
