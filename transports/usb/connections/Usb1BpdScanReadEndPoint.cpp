#include "transports/usb/connections/Usb1BpdScanReadEndPoint.h"

#include "framework/log/Logger.h"

namespace kiv {

int Usb1BpdScanReadEndPoint::open() {
  int code =
      openFile(getPath(kind_.suffix), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, FILE_FLAG_OVERLAPPED);
  if (code != ERROR_SUCCESS) {
    log(category::kUsb1Transport, kLogDetail,
        [&] { return StringBuilder(kind_.name) << "::open: Error opening file lastErr=" << code << "."; });
    return code;
  }
  // An abort in the meantime is for the read that follows.
  if (kind_.settleTime && abortEvent_.wait(kind_.settleTime)) abortEvent_.set();
  return ERROR_SUCCESS;
}

int Usb1BpdScanReadEndPoint::read(void* buffer, DWORD size, DWORD& count) {
  TransferEnd end = transfer_.read(file_.get(), buffer, size, INFINITE, abortEvent_.getHandle());
  count = end.isCompleted() ? end.count : 0;
  if (end.way == TransferEnd::kWoken) return ERROR_CANCELLED;
  if (end.isCompleted()) {
    if (kind_.isLogged)
      log(category::kUsb1Transport, kLogDetail, [&] {
        return StringBuilder(kind_.name) << "::read: " << toHexString(buffer, static_cast<int>(count));
      });
    return ERROR_SUCCESS;
  }
  const bool isRefused = end.way == TransferEnd::kRefused;
  const DWORD code = isRefused ? end.code : ERROR_IO_PENDING;
  log(category::kUsb1Transport, kLogDetail, [&] {
    return StringBuilder(kind_.name) << (isRefused ? "::read: error " : "::read: Error overlapped rc=")
                                     << code << ", readSize=" << size;
  });
  return code;
}

int Usb1BpdScanReadEndPoint::readComplete(void* buffer, DWORD size, DWORD& count) {
  TraceScope trace(category::kUsb1Transport,
                   [&] { return StringBuilder(kind_.name) << "::readComplete: readSize=" << size << "."; });
  int code = ERROR_SUCCESS;
  for (count = 0; count < size && code == ERROR_SUCCESS;) {
    DWORD part = 0;
    code = read(static_cast<char*>(buffer) + count, size - count, part);
    count += part;
  }
  return trace.result(code);
}

int Usb1BpdScanReadEndPoint::abort() {
  TraceScope trace(category::kUsb1Transport, [&] { return StringBuilder(kind_.name) << "::abort: "; });
  abortEvent_.set();
  return trace.result(ERROR_SUCCESS);
}

int Usb1BpdScanReadEndPoint::close() {
  TraceScope trace(category::kUsb1Transport, [&] { return StringBuilder(kind_.name) << "::close: "; });
  file_.close();
  return trace.result(ERROR_SUCCESS);
}

}  // namespace kiv
