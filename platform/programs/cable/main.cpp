// cable     brings the printers of the family that are plugged into the machine itself to this computer's USB
//
// What an administrator brings is there for everybody, what another user brings for him alone. It says what it finds,
// and when it has looked around; from then on it hears of each plug. SIGTERM and SIGINT end it.

#include <algorithm>
#include <condition_variable>
#include <csignal>
#include <cstdio>
#include <deque>
#include <list>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "platform/programs/cable/RealDevice.h"

using namespace platform;

namespace {

/// What has happened, for the main thread: nobody else may ask a device something.
class News {
public:
  struct Piece {
    enum { kArrived, kLeft, kEnd } what;
    libusb_device* device = nullptr;  // to be given back
  };

  void add(Piece piece) {
    const std::scoped_lock lock(lock_);
    pieces_.push_back(piece);
    changed_.notify_one();
  }
  bool isEmpty() {
    const std::scoped_lock lock(lock_);
    return pieces_.empty();
  }
  Piece wait() {
    std::unique_lock lock(lock_);
    changed_.wait(lock, [this] { return !pieces_.empty(); });
    const Piece piece = pieces_.front();
    pieces_.pop_front();
    return piece;
  }

private:
  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<Piece> pieces_;
};

int LIBUSB_CALL plugged(libusb_context*, libusb_device* device, libusb_hotplug_event event, void* news) {
  const bool isThere = event == LIBUSB_HOTPLUG_EVENT_DEVICE_ARRIVED;
  static_cast<News*>(news)->add(
      {isThere ? News::Piece::kArrived : News::Piece::kLeft, libusb_ref_device(device)});
  return 0;
}

/// Also on a machine without USB.
void watch(News& news) {
  if (const int code = libusb_init(nullptr)) {
    printf("there is no USB: %s\n", libusb_strerror(code));
    return;
  }
  std::thread([] {
    for (;;) libusb_handle_events(nullptr);
  }).detach();
  constexpr int kBoth = LIBUSB_HOTPLUG_EVENT_DEVICE_ARRIVED | LIBUSB_HOTPLUG_EVENT_DEVICE_LEFT;
  constexpr int kAny = LIBUSB_HOTPLUG_MATCH_ANY;
  libusb_hotplug_register_callback(nullptr, kBoth, LIBUSB_HOTPLUG_ENUMERATE, kAny, kAny, kAny, plugged, &news,
                                   nullptr);
}

/// No other thread gets these signals.
void tellOfTheEnd(News& news) {
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGTERM, SIGINT}) sigaddset(&ends, signal);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  std::thread([&news, ends] {
    int signal;
    sigwait(&ends, &signal);
    news.add({News::Piece::kEnd});
  }).detach();
}

}  // namespace

int main(int count, char**) {
  if (count > 1)
    return puts("cable: brings real printers to this computer's USB. It takes no options; see README.md."), 0;
  setvbuf(stdout, nullptr, _IOLBF, 0);
  static News news;
  tellOfTheEnd(news);
  watch(news);

  PortNumbers ports;
  std::list<std::unique_ptr<RealDevice>> devices;
  for (bool isReady = false;;) {
    if (!isReady && news.isEmpty()) isReady = puts("ready") >= 0;
    const News::Piece piece = news.wait();
    if (piece.what == News::Piece::kEnd) break;
    const auto known = std::ranges::find_if(devices, [&](auto& device) { return device->is(piece.device); });
    if (piece.what == News::Piece::kLeft && known != devices.end()) {
      const std::string name = (*known)->name();
      devices.erase(known);
      printf("unplugged from %s\n", name.c_str());
    }
    // While it looks around for the first time, libusb announces some of them twice.
    if (piece.what == News::Piece::kArrived && known == devices.end()) try {
        if (auto device = RealDevice::take(piece.device, ports)) {
          printf("plugged into %s\n", device->name().c_str());
          devices.push_back(std::move(device));
        }
      } catch (const std::exception& error) {
        printf("%s\n", error.what());
      }
    libusb_unref_device(piece.device);
  }
  return 0;
}
