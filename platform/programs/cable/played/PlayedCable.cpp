#include "platform/programs/cable/played/PlayedCable.h"

#include <linux/usbdevice_fs.h>
#include <sys/ioctl.h>
#include <sys/prctl.h>
#include <umockdev.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <thread>
#include <utility>

#include "platform/computer/Computer.h"

namespace platform {
namespace {

constexpr char kNode[] = "/dev/bus/usb/001/002", kPlace[] = "/sys/devices/usb1/1-1";

void addOption(const char* variable, const std::string& option) {
  const char* known = getenv(variable);
  setenv(variable, (known ? known + (':' + option) : option).c_str(), true);
}

/// Programs meet the played devices only with its library loaded before all others. Sanitizers want to be the
/// first, and know nothing of the locks in GLib and libusb.
[[gnu::constructor]] void beginAgainWithTheLibrary(int, char** words, char**) {
  if (getenv("LD_PRELOAD")) return;
  setenv("LD_PRELOAD", "libumockdev-preload.so.0", true);
  addOption("ASAN_OPTIONS", "verify_asan_link_order=0");
  addOption("TSAN_OPTIONS", "ignore_noninstrumented_modules=1");
  execv("/proc/self/exe", words);
  std::abort();
}

template <class Record>
Record recordIn(UMockdevIoctlData* argument) {
  UMockdevIoctlData* data = umockdev_ioctl_data_resolve(argument, 0, sizeof(Record), nullptr);
  Record record;
  std::memcpy(&record, data->data, sizeof record);
  g_object_unref(data);
  return record;
}

long tellCapabilities(UMockdevIoctlData* argument) {
  UMockdevIoctlData* capabilities = umockdev_ioctl_data_resolve(argument, 0, sizeof(uint32_t), nullptr);
  *reinterpret_cast<uint32_t*>(capabilities->data) =
      USBDEVFS_CAP_BULK_SCATTER_GATHER | USBDEVFS_CAP_NO_PACKET_SIZE_LIM | USBDEVFS_CAP_REAP_AFTER_DISCONNECT;
  g_object_unref(capabilities);
  return 0;
}

}  // namespace

/// The memory is that of the program that has begun it.
class PlayedCable::Transfer {
public:
  Transfer(const UMockdevIoctlBase* plug, UMockdevIoctlData* argument)
      : plug(plug),
        record_(umockdev_ioctl_data_resolve(argument, 0, sizeof(usbdevfs_urb), nullptr)),
        buffer_(umockdev_ioctl_data_resolve(record_, offsetof(usbdevfs_urb, buffer),
                                            static_cast<gsize>(urb().buffer_length), nullptr)) {}
  ~Transfer() {
    g_object_unref(buffer_);
    g_object_unref(record_);
  }
  Transfer(const Transfer&) = delete;

  usbdevfs_urb& urb() { return *reinterpret_cast<usbdevfs_urb*>(record_->data); }
  UMockdevIoctlData* record() { return record_; }
  bool isIn() { return urb().endpoint & 0x80; }
  size_t size() { return static_cast<size_t>(urb().buffer_length); }
  char* bytes() { return reinterpret_cast<char*>(buffer_->data); }
  /// What has not arrived yet, or a half of it.
  std::string take(bool isHalf) {
    const size_t begin = done, rest = size() - begin;
    done += isHalf ? rest / 2 : rest;
    return {bytes() + begin, done - begin};
  }
  void fill(std::string& transfer) {
    done = std::min(transfer.size(), size());
    transfer.copy(bytes(), done);
    transfer.erase(0, done);
  }

  const UMockdevIoctlBase* const plug;
  size_t done = 0;

private:
  UMockdevIoctlData* const record_;
  UMockdevIoctlData* const buffer_;
};

PlayedCable::PlayedCable() : testbed_(umockdev_testbed_new()) {
  startProgram();
}

PlayedCable::~PlayedCable() = default;

// What it says is said here, too.
void PlayedCable::startProgram() {
  int ends[2];
  if (pipe(ends)) throw std::runtime_error("there is no pipe");
  if (fork() == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dup2(ends[1], STDOUT_FILENO);
    close(ends[0]);
    execl(Computer::built("programs/cable.exe").c_str(), "cable.exe", nullptr);
    _exit(127);
  }
  close(ends[1]);
  std::thread([this, output = fdopen(ends[0], "r")] {
    for (char line[512]; fgets(line, sizeof line, output);) {
      printf("cable: %s", line);
      fflush(stdout);
      const std::scoped_lock lock(lock_);
      if (!strncmp(line, "unplugged", 9))
        isSeen_ = false;
      else if (strcmp(line, "ready\n") != 0)
        isSeen_ = true;
      changed_.notify_all();
    }
  }).detach();
}

void PlayedCable::plug(Device device) {
  const auto called = +[](UMockdevIoctlBase* plug, UMockdevIoctlClient* client,
                          PlayedCable* cable) -> gboolean { return cable->answer(plug, client); };
  std::unique_lock lock(lock_);
  device_ = std::move(device);
  plug_ = umockdev_ioctl_base_new();
  g_signal_connect_after(plug_, "handle-ioctl", G_CALLBACK(called), this);
  isSeen_ = false;
  const std::string text =
      "P: /devices/usb1/1-1\nN: bus/usb/001/002\nE: SUBSYSTEM=usb\nE: DRIVER=usb\nE: BUSNUM=001\nE: "
      "DEVNUM=002\n"
      "E: DEVNAME=/dev/bus/usb/001/002\nE: DEVTYPE=usb_device\nA: bConfigurationValue=1\\n\nA: busnum=1\\n\n"
      "A: devnum=2\\n\nA: speed=480\\n\nH: descriptors=" +
      device_.descriptors + "\n\n";
  lock.unlock();
  GError* error = nullptr;
  if (!umockdev_testbed_attach_ioctl(testbed_, kNode, plug_, &error) ||
      !umockdev_testbed_add_from_string(testbed_, text.c_str(), &error))
    throw std::runtime_error(error->message);
  lock.lock();
  changed_.wait(lock, [this] { return isSeen_; });
}

void PlayedCable::pull() {
  std::unique_lock lock(lock_);
  if (!std::exchange(plug_, nullptr)) return;
  while (!waiting_.empty()) end(waiting_.begin(), -ESHUTDOWN);
  replies_.clear();
  for (auto& [endpoint, bytes] : arrived_) bytes.clear();  // `take` may be waiting for more
  lock.unlock();
  umockdev_testbed_uevent(testbed_, kPlace, "remove");
  umockdev_testbed_remove_device(testbed_, kPlace);
  umockdev_testbed_detach_ioctl(testbed_, kNode, nullptr);
}

// ---- the device's side ----------------------------------------------------------------------------------

void PlayedCable::send(uint8_t endpoint, std::string transfer) {
  const std::scoped_lock lock(lock_);
  if (!plug_) return;
  replies_[endpoint].push_back(std::move(transfer));
  serve();
}

PlayedCable::Transfers::iterator PlayedCable::waitingAt(uint8_t endpoint) {
  return std::ranges::find_if(waiting_, [&](auto& transfer) { return transfer->urb().endpoint == endpoint; });
}

bool PlayedCable::waitForReader(uint8_t endpoint, std::chrono::milliseconds limit) {
  std::unique_lock lock(lock_);
  return changed_.wait_for(lock, limit, [&] { return waitingAt(endpoint) != waiting_.end(); });
}

std::optional<std::string> PlayedCable::take(uint8_t endpoint, std::chrono::milliseconds limit) {
  std::unique_lock lock(lock_);
  std::string& arrived = arrived_[endpoint];
  const auto hasSome = [&] {
    return !held_[endpoint] && (!arrived.empty() || waitingAt(endpoint) != waiting_.end());
  };
  if (!changed_.wait_for(lock, limit, hasSome)) return std::nullopt;
  std::string bytes = std::exchange(arrived, "");
  if (const auto transfer = waitingAt(endpoint); transfer != waiting_.end()) {
    bytes += (*transfer)->take(false);
    end(transfer, 0);
  }
  return bytes;
}

void PlayedCable::hold(uint8_t endpoint, bool isHeld) {
  const std::scoped_lock lock(lock_);
  held_[endpoint] = isHeld;
  changed_.notify_all();
}

void PlayedCable::serve() {
  for (auto next = waiting_.begin(); next != waiting_.end();) {
    const auto transfer = next++;
    auto& replies = replies_[(*transfer)->urb().endpoint];
    if (!(*transfer)->isIn() || replies.empty()) continue;
    (*transfer)->fill(replies.front());
    if (replies.front().empty()) replies.pop_front();
    end(transfer, 0);
  }
  changed_.notify_all();
}

void PlayedCable::end(Transfers::iterator transfer, int status) {
  (*transfer)->urb().status = status;
  (*transfer)->urb().actual_length = static_cast<int>((*transfer)->done);
  ended_.splice(ended_.end(), waiting_, transfer);
}

// ---- the kernel's side ----------------------------------------------------------------------------------

bool PlayedCable::answer(const UMockdevIoctlBase* plug, UMockdevIoctlClient* client) {
  std::unique_lock lock(lock_);
  const long result =
      obey(plug, umockdev_ioctl_client_get_request(client), umockdev_ioctl_client_get_arg(client), lock);
  umockdev_ioctl_client_complete(client, std::max(result, -1L), result < 0 ? static_cast<int>(-result) : 0);
  return true;
}

long PlayedCable::obey(const UMockdevIoctlBase* plug, unsigned long request, UMockdevIoctlData* argument,
                       std::unique_lock<std::mutex>& lock) {
  switch (request) {
    case USBDEVFS_GET_CAPABILITIES:
      return tellCapabilities(argument);
    case USBDEVFS_DISCONNECT_CLAIM:
      printf("interface %u is taken\n", recordIn<usbdevfs_disconnect_claim>(argument).interface);
      fflush(stdout);
      return 0;
    case USBDEVFS_IOCTL:
      printf("interface %d is given back\n", recordIn<usbdevfs_ioctl>(argument).ifno);
      fflush(stdout);
      return 1;
    case USBDEVFS_CLAIMINTERFACE:
    case USBDEVFS_RELEASEINTERFACE:
    case USBDEVFS_CLEAR_HALT:
      return 0;
    case USBDEVFS_SUBMITURB:
      return begin(plug, argument);
    case USBDEVFS_DISCARDURB:
      return giveUp(argument);
    case USBDEVFS_REAPURB:
    case USBDEVFS_REAPURBNDELAY:
      return handOver(plug, argument, lock);
    default:
      return -ENOTTY;
  }
}

long PlayedCable::begin(const UMockdevIoctlBase* plug, UMockdevIoctlData* argument) {
  if (plug != plug_) return -ENODEV;
  auto transfer = waiting_.insert(waiting_.end(), std::make_unique<Transfer>(plug, argument));
  const uint8_t endpoint = (*transfer)->urb().endpoint;
  if ((*transfer)->urb().type == USBDEVFS_URB_TYPE_CONTROL) {
    end(transfer, static_cast<int>(control(**transfer)));
  } else if (held_[endpoint]) {
    arrived_[endpoint] += (*transfer)->take(true);
    printf("%zu of %zu bytes have arrived\n", (*transfer)->done, (*transfer)->size());
    fflush(stdout);
  }
  serve();
  return 0;
}

long PlayedCable::giveUp(UMockdevIoctlData* argument) {
  const auto address = reinterpret_cast<gulong*>(argument->data)[0];
  const auto transfer =
      std::ranges::find_if(waiting_, [&](auto& known) { return known->record()->client_addr == address; });
  if (transfer == waiting_.end()) return -EINVAL;
  end(transfer, -ENOENT);
  return 0;
}

long PlayedCable::handOver(const UMockdevIoctlBase* plug, UMockdevIoctlData* argument,
                           std::unique_lock<std::mutex>& lock) {
  const auto findEnded = [&] {
    return std::ranges::find_if(ended_, [&](auto& transfer) { return transfer->plug == plug; });
  };
  // Its file is always ready: without a rest libusb would ask all the time.
  if (findEnded() == ended_.end()) {
    lock.unlock();
    usleep(300);
    lock.lock();
  }
  const auto ended = findEnded();
  if (ended == ended_.end()) return plug == plug_ ? -EAGAIN : -ENODEV;
  UMockdevIoctlData* place = umockdev_ioctl_data_resolve(argument, 0, sizeof(void*), nullptr);
  umockdev_ioctl_data_set_ptr(place, 0, (*ended)->record());
  g_object_unref(place);
  ended_.erase(ended);
  return 0;
}

// A question and its answer in one transfer, whose first 8 bytes say what is wanted.
long PlayedCable::control(Transfer& transfer) {
  constexpr size_t kHead = 8;
  const auto* setup = reinterpret_cast<uint8_t*>(transfer.bytes());
  const int what = setup[0] << 8 | setup[1], index = setup[2], kind = setup[3];
  std::string reply;
  if (what == 0xA100) {  // GET_DEVICE_ID has the interface in the upper byte
    const std::string& id = device_.ids[setup[5]];
    const size_t size = id.size() + 2;
    reply = std::string{static_cast<char>(size >> 8), static_cast<char>(size)} + id;
  } else if (what == 0x8006 && kind == 3 && index < 3) {
    const std::string& text = device_.texts[index];
    reply = {static_cast<char>(2 + 2 * text.size()), 3};
    for (char c : text) reply += {c, '\0'};
    if (!index) reply = "\x04\x03\x09\x04";
  } else if (what == 0x8106 && kind == 0x22) {
    reply = "\x85\x01\x75\x08\x95\x07\x81\x02";  // 7 bytes behind the id 1
  } else {
    return -EPIPE;
  }
  transfer.done = std::min(reply.size(), transfer.size() - kHead);
  reply.copy(transfer.bytes() + kHead, transfer.done);
  return 0;
}

}  // namespace platform
