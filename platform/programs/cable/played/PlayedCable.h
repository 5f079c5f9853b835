#pragma once
#include <condition_variable>
#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

// GLib's types, whose headers do not like those of Windows.
struct _UMockdevIoctlBase;
struct _UMockdevIoctlClient;
struct _UMockdevIoctlData;
struct _UMockdevTestbed;

namespace platform {

/// A device of the machine's USB that is not there. umockdev plays the kernel's calls for the program `cable`,
/// which runs beside it:
///
///   test --- emulated bus --- cable --- libusb --- PlayedCable --- what the device does
///
/// A transfer ends when the device has taken all of it. Without paper it has room for half of one, as real ones do.
class PlayedCable {
public:
  struct Device {
    std::string descriptors;         // of the device and its configuration, in hex
    std::map<int, std::string> ids;  // IEEE 1284, by interface
    std::string texts[3];
  };

  PlayedCable();
  ~PlayedCable();

  /// Returns when the program has looked at it.
  void plug(Device device);
  void pull();
  void send(uint8_t endpoint, std::string transfer);
  bool waitForReader(uint8_t endpoint, std::chrono::milliseconds limit);
  std::optional<std::string> take(uint8_t endpoint, std::chrono::milliseconds limit);
  void hold(uint8_t endpoint, bool isHeld);

  /// One of the kernel's calls. Who has opened the device before its plug was pulled never reaches it again.
  bool answer(const _UMockdevIoctlBase* plug, _UMockdevIoctlClient* client);

private:
  class Transfer;
  using Transfers = std::list<std::unique_ptr<Transfer>>;

  void startProgram();

  // What the kernel is asked. The results are its own: an error's number is negative.
  long obey(const _UMockdevIoctlBase* plug, unsigned long request, _UMockdevIoctlData* argument,
            std::unique_lock<std::mutex>& lock);
  long begin(const _UMockdevIoctlBase* plug, _UMockdevIoctlData* argument);
  long giveUp(_UMockdevIoctlData* argument);
  long handOver(const _UMockdevIoctlBase* plug, _UMockdevIoctlData* argument,
                std::unique_lock<std::mutex>& lock);
  long control(Transfer& transfer);

  void end(Transfers::iterator transfer, int status);
  void serve();
  Transfers::iterator waitingAt(uint8_t endpoint);

  _UMockdevTestbed* const testbed_;
  std::mutex lock_;  // guards all below
  std::condition_variable changed_;
  Device device_;
  _UMockdevIoctlBase* plug_ = nullptr;
  bool isSeen_ = false;
  Transfers waiting_, ended_;
  std::map<uint8_t, std::list<std::string>> replies_;
  std::map<uint8_t, std::string> arrived_;
  std::map<uint8_t, bool> held_;
};

}  // namespace platform
