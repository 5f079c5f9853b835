#include "transports/usb/connections/Usb1Session.h"

#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/usb/connections/FindAgain.h"

namespace kiv {
namespace {

bool isBack(ReaderRun& run, const UsbDevice& device) {
  std::string parameters;
  setStringProperty(parameters, property::kDevice, "CpdScanner");
  setLongProperty(parameters, property::kVid, device.getVid());
  setLongProperty(parameters, property::kPid, device.getPid());
  setStringProperty(parameters, property::kSerialNumber, device.getSerialNumber());
  return findAgain(run, device, parameters) && !run.isStopping();
}

}  // namespace

Usb1Session::Usb1Session(const std::string& transportString)
    : link_(*this, category::kUsb1Transport,
            [this, device = UsbDevice(transportString)](ReaderRun& run) { recover(run, device); }) {}

void Usb1Session::doAccept(Data& data) {
  if (Connectable* above = getSide(0)) above->doAccept(data);
}

void Usb1Session::doWrite(Data& data) {
  TraceScope trace(category::kUsb1Transport, "Usb1Session::doWrite(data)");
  getSide(1)->doWrite(data);
  trace.setResult(data.getStatus());
}

int Usb1Session::doOpen() {
  log(category::kUsb1Transport, kLogDetail, "Usb1Session::doOpen()");
  return link_.open();
}

int Usb1Session::doClose() {
  TraceScope trace(category::kUsb1Transport, "Usb1Session::doClose: ");
  return trace.result(link_.close());
}

void Usb1Session::recover(ReaderRun& run, const UsbDevice& device) {
  constexpr DWORD kRetryInterval = 2000;
  TraceScope trace(category::kUsb1Transport, "Usb1Session::doRecoverSession()");
  link_.closeLost(run);
  int code = ERROR_NOT_READY;
  while (code != ERROR_SUCCESS && run.sleep(kRetryInterval))
    if (isBack(run, device)) code = link_.reopen(run);
  if (code == ERROR_SUCCESS) log(category::kUsb1Transport, kLogDetail, "Usb1Session::session recovered");
  trace.setResult(code);
}

}  // namespace kiv
