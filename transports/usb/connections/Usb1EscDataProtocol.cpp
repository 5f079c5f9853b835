#include "transports/usb/connections/Usb1EscDataProtocol.h"

#include "framework/settings/Setting.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"

namespace kiv {
namespace {

// How long a close waits for a client that is being given scan data by another thread.
constexpr DWORD kLastFlushPatience = 1000;

}  // namespace

Usb1EscDataProtocol::Usb1EscDataProtocol(const std::string& transportString) {
  if (DWORD size = 0; getLongProperty(transportString, property::kWritePacketSize, size) == 0 && size > 0)
    writePacketSize_ = size;
  discardScanData_ = isRuntimeSwitchOn("EscDataProtocolDiscardScanData");
}

Usb1EscDataProtocol::~Usb1EscDataProtocol() {
  scanData_.stopMonitorThread();
}

int Usb1EscDataProtocol::doOpen() {
  const int code = Usb1Visited::doOpen();
  if (code == ERROR_SUCCESS) scanData_.startMonitorThread(*this);
  return code;
}

int Usb1EscDataProtocol::doClose() {
  const int code = Usb1Visited::doClose();
  stopReading();
  return code;
}

// By now nobody else brings data up; what is still here came before the close.
void Usb1EscDataProtocol::stopReading() {
  scanData_.stopMonitorThread();
  if (std::shared_ptr<void> device = hold()) scanData_.flush(kLastFlushPatience);
}

int Usb1EscDataProtocol::flushScanData() {
  scanData_.flush();
  clearPendingData();
  return ERROR_SUCCESS;
}

void Usb1EscDataProtocol::acceptFrame(Data& frame) {
  if (!scanDataFrame_.isA(frame)) {
    scanData_.flush();
    passUp(frame);
  } else if (!discardScanData_) {
    scanData_.doWrite(frame);
  }
}

}  // namespace kiv
