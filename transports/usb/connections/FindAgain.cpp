#include "transports/usb/connections/FindAgain.h"

#include <algorithm>
#include <atomic>

#include "transports/usb/search/Usb1DiscovererManager.h"
#include "transports/usb/search/UsbBidiPrinter.h"

namespace kiv {
namespace {

std::atomic<int> searchers = 0;
std::atomic<bool> hasEnded = false;

/// Keeps the transport for the length of a scope.
struct Searcher {
  Searcher() { ++searchers; }
  ~Searcher() {
    if (--searchers == 0 && hasEnded) searchers.notify_all();
  }
  Searcher(const Searcher&) = delete;
};

/// Another unit may be at the port by now. One that was connected to be asked for its number has none yet.
bool isUnit(const UsbDevice& lost, const UsbDevice& found) {
  return found.getHandle() != 0 && (lost.getSerialNumber().empty() || found.isSameDevice(lost));
}

/// Windows alone can tell, without a search.
bool hasAnotherAtItsPort(const UsbDevice& device) {
  return std::ranges::any_of(UsbPrinter::listPlugged(), [&](const UsbPrinter& printer) {
    return printer.getPortNumber() == device.getPortNumber() && !printer.getSerialNumber().empty() &&
           !device.getSerialNumber().empty() && printer.getSerialNumber() != device.getSerialNumber();
  });
}

/// What has its handle now. Null when that is nothing, or the same unit where it was.
UsbDevices::Device findNow(const UsbDevice& device) {
  UsbDevices& devices = UsbDevices::getInstance();
  devices.remove(device.getHandle());
  UsbDevices::Device found = devices.get(device.getHandle());
  const bool isNew = found->getHandle() != 0 &&
                     (found->getDevicePath() != device.getDevicePath() || !found->isSameDevice(device));
  return isNew ? found : nullptr;
}

}  // namespace

UsbDevices::Device findAgain(ReaderRun& run, const UsbDevice& lost, const std::string& parameters) {
  const Searcher searcher;
  if (hasEnded) return nullptr;
  UsbDevices::Device found;
  run.attempt([&] {
    const UsbBidiPrinter::Unasked nobodyReads;
    // What was known of it is what does not work any more.
    UsbDevices::getInstance().remove(lost.getHandle());
    Usb1DiscovererManager::getInstance().doDiscover(parameters);
    if (run.isStopping()) return;
    found = UsbDevices::getInstance().get(lost.getHandle());
    if (run.isStopping() || !isUnit(lost, *found)) found = nullptr;
  });
  return found;
}

void endFinding() {
  hasEnded = true;
  for (int left = searchers; left != 0; left = searchers) searchers.wait(left);
}

void allowFinding() {
  hasEnded = false;
}

int openWhereItIs(Guarded<UsbDevices::Device>& device, const std::function<int()>& open) {
  auto find = [&] {
    UsbDevices::Device found = findNow(*device.get());
    if (found) device.set(found);
    return found != nullptr;
  };
  if (hasAnotherAtItsPort(*device.get())) find();
  const int code = device.get()->getDevicePath().empty() ? ERROR_FILE_NOT_FOUND : open();
  return code == ERROR_FILE_NOT_FOUND && find() ? open() : code;
}

}  // namespace kiv
