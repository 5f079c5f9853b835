#include "transports/usb/Usb1Session.h"

#include <utility>

#include "protocols/Properties.h"
#include "protocols/PropertyDescriptors.h"
#include "transports/usb/FindAgain.h"

namespace kiv {
namespace {

constexpr DWORD kRetryInterval = 2000;
constexpr DWORD kClosePatience = 5000;

bool isBack(ReaderRun& run, const UsbDevice& device) {
  std::string parameters;
  setStringProperty(parameters, property::kDevice, "CpdScanner");
  setLongProperty(parameters, property::kVid, device.getVid());
  setLongProperty(parameters, property::kPid, device.getPid());
  setStringProperty(parameters, property::kSerialNumber, device.getSerialNumber());
  return findAgain(run, device, parameters) && !run.isStopping();
}

}  // namespace

void Usb1Session::doAccept(Data& data) {
  if (Connectable* above = getSide(0)) above->doAccept(data);
}

void Usb1Session::doWrite(Data& data) {
  TraceScope trace(category::kUsb1Transport, "Usb1Session::doWrite(data)");
  getSide(1)->doWrite(data);
  trace.setResult(data.getStatus());
}

int Usb1Session::openBelow() {
  CriticalSectionLock turn(turn_);
  return getSide(1)->open();
}

// After a loss there is nobody below to leave, which is no failure.
int Usb1Session::closeBelow() {
  CriticalSectionLock turn(turn_);
  return getSide(1)->release();
}

int Usb1Session::doOpen() {
  log(category::kUsb1Transport, kLogDetail, "Usb1Session::doOpen()");
  auto setOpen = [this](bool isOpen) {
    CriticalSectionLock lock(lock_);
    isOpen_ = isOpen;
  };
  setOpen(true);  // the scanner may be lost before this returns
  const int code = openBelow();
  if (code != ERROR_SUCCESS) setOpen(false);
  return code;
}

int Usb1Session::doClose() {
  TraceScope trace(category::kUsb1Transport, "Usb1Session::doClose: ");
  stopReading();
  return trace.result(closeBelow());
}

void Usb1Session::stopReading() {
  std::unique_ptr<Reader> recovery;
  {
    CriticalSectionLock lock(lock_);
    isOpen_ = isLost_ = isRecovering_ = false;
    recovery = std::move(recovery_);
  }
  if (recovery && !recovery->stop(kClosePatience))
    log(category::kUsb1Transport, kLogDetail,
        "Usb1Session::doClose: waitForTermination(5000) rc=false, Terminating Thread.");
}

void Usb1Session::startRecovery() {
  CriticalSectionLock lock(lock_);
  if (!isOpen_) return;
  isLost_ = true;
  if (isRecovering_) return;
  recovery_ = std::make_unique<Reader>(*this, category::kUsb1Transport,
                                       [this, device = device_](ReaderRun& run) { recover(run, device); });
  // Without a thread the client learns at least that the scanner is lost.
  isRecovering_ = guard([this] { recovery_->start(); }) == ERROR_SUCCESS;
}

bool Usb1Session::takeLoss(ReaderRun& run) {
  bool isLost = false;
  run.whileOwned([&] {
    CriticalSectionLock lock(lock_);
    isLost = isRecovering_ = std::exchange(isLost_, false);
  });
  return isLost;
}

// All that uses the session is a delivery: these keep it, also when nobody waits for this thread any more.
void Usb1Session::recover(ReaderRun& run, const UsbDevice& device) {
  TraceScope trace(category::kUsb1Transport, "Usb1Session::doRecoverSession()");
  while (takeLoss(run)) {
    run.deliver([this](Connectable&) { closeBelow(); });
    int code = ERROR_NOT_READY;
    while (code != ERROR_SUCCESS && run.sleep(kRetryInterval)) {
      if (!isBack(run, device)) continue;
      run.deliver([&](Connectable&) {
        code = openBelow();
        if (run.isStopping()) closeBelow();  // whoever closed the session did not wait for this
      });
    }
    if (code == ERROR_SUCCESS) log(category::kUsb1Transport, kLogDetail, "Usb1Session::session recovered");
    trace.setResult(code);
  }
}

}  // namespace kiv
