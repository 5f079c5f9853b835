#include "transports/usb/connections/Usb1PrintWriteEndPoint.h"

#include "framework/log/Logger.h"
#include "framework/settings/Setting.h"
#include "transports/usb/search/NpaText.h"

namespace kiv {

int Usb1PrintWriteEndPoint::doOpen() {
  isOverlapped_ = hasTimeLimit_ || readSetting("Usb1UseNonoverlappedWrites", 0, "Usb1\\Settings\\") == 0;
  const std::string path = getPath("\\PIPE00");
  int code = openFile(path, GENERIC_WRITE, FILE_SHARE_WRITE, isOverlapped_ ? FILE_FLAG_OVERLAPPED : 0);
  if (code != ERROR_SUCCESS)
    log(category::kUsb1Transport, kLogDetail, [&] {
      return StringBuilder("Usb1PrintWriteEndPointClosed::doOpen: Error opening file=")
             << path << "rc=" << code << ".";
    });
  return code;
}

int Usb1PrintWriteEndPoint::write(Data& data) {
  if (!isOpen()) {
    data.setStatus(refuse("doWrite"));
    return ERROR_INVALID_FUNCTION;
  }
  if (isNpaText(data))
    log(category::kUsb1Transport, kLogDetail,
        [&] { return "Usb1PrintWriteEndPointOpen::doWrite: " + toSpacedHex(data); });
  return transfer(data, INFINITE);
}

int Usb1PrintWriteEndPoint::write(Data& data, DWORD milliseconds) {
  if (!isOpen()) {
    data.setStatus(refuse("doWrite(timeout)"));
    return ERROR_INVALID_FUNCTION;
  }
  if (isNpaText(data))
    log(category::kUsb1Transport, kLogDetail, [&] {
      return StringBuilder("Usb1PrintWriteEndPointOpen::doWrite(dataSize=")
             << data.size() << ", timeout=" << milliseconds << "): " << toSpacedHex(data) << ".";
    });
  return transfer(data, milliseconds);
}

int Usb1PrintWriteEndPoint::transfer(Data& data, DWORD milliseconds) {
  DWORD written = 0;
  int code = isOverlapped_ ? writeOverlappedData(data, written, milliseconds) : writeData(data, written);
  data.setAttribute(written);
  data.setStatus(code);
  if (code != ERROR_SUCCESS) changeState(kError);
  return code;
}

int Usb1PrintWriteEndPoint::writeData(const Data& data, DWORD& written) {
  if (WriteFile(file_.get(), data.data(), static_cast<DWORD>(data.size()), &written, nullptr))
    return ERROR_SUCCESS;
  DWORD code = GetLastError();
  log(category::kUsb1Transport, kLogDetail, [&] {
    return StringBuilder("Usb1PrintWriteEndPointOpen::writeData: Error - WriteFile lastErr=rc=") << code;
  });
  return code;
}

int Usb1PrintWriteEndPoint::writeOverlappedData(const Data& data, DWORD& written, DWORD milliseconds) {
  TransferEnd end = transfer_.write(file_.get(), data.data(), static_cast<DWORD>(data.size()), milliseconds);
  written = end.count;
  if (end.isCompleted() && written == data.size()) return ERROR_SUCCESS;
  log(category::kUsb1Transport, kLogDetail, [&] {
    StringBuilder line("Usb1PrintWriteEndPointOpen::writeOverlappedData: ");
    switch (end.way) {
      case TransferEnd::kCompleted:
        return line << " wrote=" << written << " bytes with rc=0";
      case TransferEnd::kRefused:
        return line << "WriteFile not delayed, failed rc=" << end.code;
      case TransferEnd::kFailed:
        return line << "GetOverlappedResult failed, lastErr=rc=" << end.code;
      default:
        return line << "Event::wait failed, lastErr=" << ERROR_IO_PENDING;
    }
  });
  return end.way == TransferEnd::kTimedOut ? ERROR_IO_PENDING : end.code;
}

}  // namespace kiv
