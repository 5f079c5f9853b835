#include "transports/usb/connections/Usb1BpdScanControlWriteEndPoint.h"

#include "framework/log/Logger.h"
#include "transports/usb/search/NpaText.h"

namespace kiv {

int Usb1BpdScanControlWriteEndPoint::doWrite(Data& data) {
  TraceScope trace(
      category::kUsb1Transport,
      [size = data.size()] {
        return StringBuilder("Usb1BpdScanControlWriteEndPoint::doWrite(") << size << "): ";
      },
      kLogEvent);
  if (isNpaText(data)) trace.log([&] { return toSpacedHex(data); });

  DWORD written = 0;
  DWORD code = ERROR_SUCCESS;
  if (!WriteFile(file_.get(), data.data(), static_cast<DWORD>(data.size()), &written, nullptr)) {
    code = GetLastError();
    trace.log([&] { return StringBuilder("Error - WriteFile rc=") << code; });
  }
  data.setAttribute(written);
  data.setStatus(code);
  return trace.result(code);
}

int Usb1BpdScanControlWriteEndPoint::doClose() {
  file_.close();
  return ERROR_SUCCESS;
}

}  // namespace kiv
