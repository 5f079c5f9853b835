#include "transports/common/OverlappedFile.h"

#include "framework/log/Logger.h"

namespace kiv {

int OverlappedFile::open() {
  if (file_) return ERROR_SUCCESS;
  file_ = Handle(CreateFileA(path_.c_str(), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                             nullptr, OPEN_EXISTING, FILE_FLAG_OVERLAPPED, nullptr));
  if (!file_) return GetLastError();
  isOpen_ = true;
  return ERROR_SUCCESS;
}

int OverlappedFile::close() {
  if (!file_) return ERROR_INVALID_HANDLE;
  isOpen_ = false;
  file_.close();
  return ERROR_SUCCESS;
}

int OverlappedFile::read(void* buffer, DWORD size, DWORD& count, DWORD milliseconds) {
  count = 0;
  if (!file_) return ERROR_INVALID_HANDLE;
  TransferEnd end = transfer_.read(file_.get(), buffer, size, milliseconds, cancelEvent_.getHandle());
  if (end.isCompleted()) count = end.count;
  return codeOf(end);
}

int OverlappedFile::write(Data& data, DWORD milliseconds) {
  if (!file_) return ERROR_INVALID_HANDLE;
  TransferEnd end = transfer_.write(file_.get(), data.data(), static_cast<DWORD>(data.size()), milliseconds,
                                    cancelEvent_.getHandle());
  data.setAttribute(end.count);
  if (end.isCompleted() && end.count == 0) return ERROR_WRITE_FAULT;
  if (end.isCompleted()) data.setStatus(ERROR_SUCCESS);
  return codeOf(end);
}

int OverlappedFile::codeOf(const TransferEnd& end) const {
  switch (end.way) {
    case TransferEnd::kTimedOut:
      log(category::kTransport, kLogDetail, "OverlappedFile::wait(): rc=QEN_ERROR_TIMEOUT");
      return ERROR_TIMEOUT;
    case TransferEnd::kWoken:
      log(category::kTransport, kLogDetail, "OverlappedFile::wait(): got cancelEvent_");
      return ERROR_OPERATION_ABORTED;
    default:
      return end.code;
  }
}

void OverlappedFile::cancelIo() {
  if (!isOpen_) return;
  try {
    cancelEvent_.set();
  } catch (const Win32Exception& failure) {
    log(category::kTransport, kLogError,
        [&] { return StringBuilder("OverlappedFile::cancelIo() exception ") << failure.getDescription(); });
  }
}

}  // namespace kiv
