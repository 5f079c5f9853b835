#include "transports/usb/connections/FindAgain.h"

#include <atomic>

#include "transports/usb/search/Usb1DiscovererManager.h"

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

/// Null when it is not plugged in, or where it was.
UsbDevices::Device findMoved(const UsbDevice& device) {
  UsbDevices& devices = UsbDevices::getInstance();
  devices.remove(device.getHandle());
  UsbDevices::Device found = devices.get(device.getHandle());
  const bool hasMoved =
      !found->isSameDevice(UsbNullDevice()) && found->getDevicePath() != device.getDevicePath();
  return hasMoved ? found : nullptr;
}

}  // namespace

UsbDevices::Device findAgain(ReaderRun& run, const UsbDevice& lost, const std::string& parameters) {
  const Searcher searcher;
  if (hasEnded) return nullptr;
  UsbDevices::Device found;
  run.attempt([&] {
    // What was known of it is what does not work any more.
    UsbDevices::getInstance().remove(lost.getHandle());
    Usb1DiscovererManager::getInstance().doDiscover(parameters);
    if (run.isStopping()) return;
    found = UsbDevices::getInstance().get(lost.getHandle());
    if (run.isStopping() || found->isSameDevice(UsbNullDevice())) found = nullptr;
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
  const int code = device.get()->getDevicePath().empty() ? ERROR_FILE_NOT_FOUND : open();
  UsbDevices::Device moved = code == ERROR_FILE_NOT_FOUND ? findMoved(*device.get()) : nullptr;
  if (!moved) return code;
  device.set(moved);
  return open();
}

}  // namespace kiv
