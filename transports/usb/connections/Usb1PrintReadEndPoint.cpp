#include "transports/usb/connections/Usb1PrintReadEndPoint.h"

#include "framework/log/Logger.h"
#include "transports/usb/search/NpaText.h"

namespace kiv {

int Usb1PrintReadEndPoint::doOpen() {
  int code =
      openFile(getPath("\\PIPE01"), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, FILE_FLAG_OVERLAPPED);
  if (code != ERROR_SUCCESS)
    log(category::kUsb1Transport, kLogDetail, [&] {
      return StringBuilder("Usb1PrintReadEndPointClosed::doOpen: CreateFile failed, lastErr=") << code << ".";
    });
  return code;
}

int Usb1PrintReadEndPoint::read(Data& data) {
  if (!isOpen()) return refuse("doRead");
  TraceScope trace(category::kUsb1Transport, "Usb1PrintReadEndPointOpen::doRead: ");
  const DWORD size = getReadPacketSize();
  buffer_.resize(size);
  TransferEnd end = transfer_.read(file_.get(), buffer_.data(), size, INFINITE, abortEvent_.getHandle());
  if (!end.isCompleted()) {
    DWORD code = end.way == TransferEnd::kWoken ? ERROR_OPERATION_ABORTED : end.code;
    changeState(kError);
    trace.log(
        [&] { return StringBuilder(" ReadFile failed, lastErr=") << code << ", readSize=" << size << "."; });
    data.setStatus(code);
    return trace.result(code);
  }
  data.append(buffer_.data(), end.count);
  data.setStatus(ERROR_SUCCESS);
  trace.log([&] { return StringBuilder(" read (") << data.size() << " bytes)" << toSpacedHex(data); });
  return trace.result(ERROR_SUCCESS);
}

}  // namespace kiv
