#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/devices/functions/Datagrams.h"
#include "platform/devices/functions/Functions.h"

namespace platform {

/// A device that is on the network, for those who type what it is to do.
class NetworkDevice {
public:
  explicit NetworkDevice(NetworkLoop& loop) : loop_(loop) {}
  virtual ~NetworkDevice() = default;

  NetworkLoop& loop() { return loop_; }

  /// From now on hosts find it. Throws std::system_error when its address cannot be had.
  virtual void begin() = 0;
  /// Like Functions::obey.
  virtual bool obey(const std::string& line) = 0;
  virtual Diary& diary() = 0;

protected:
  NetworkLoop& loop_;
};

/// Runs a command whose step is taken inside the loop.
template <class Device, void (*step)(Device& device, const std::string& first, const std::string& rest)>
void takeInside(Device& device, const std::string& first, const std::string& rest) {
  auto inside = device.loop().enter();
  step(device, first, rest);
  device.loop().tellOthers();
}

/// All devices that a program plays, and what comes to everybody on their networks. Of two programs that listen to the
/// same broadcasts the machine lets only one hear them: so one has to play all of them.
class Hall {
public:
  virtual ~Hall() = default;

  /// "off", for the first device, or "2: off". Throws std::invalid_argument when it says nothing that can be done.
  void obey(const std::string& line);
  static std::string help();
  bool hasFailures() const;

protected:
  /// Once they are all there, they begin.
  void begin();
  /// A device may have moved to another network. Inside the loop.
  virtual void attendNetworks() = 0;

  /// The first one's, for what concerns none of them.
  Diary& diary() const { return devices_.front()->diary(); }
  /// What stands before the lines of the next device, when there are to be so many.
  std::string nextName(size_t count) const;
  /// Where nobody lives, on the network of that address.
  static uint32_t freeAddress(uint32_t address, uint32_t mask, const std::function<bool(uint32_t)>& isTaken);

  NetworkLoop loop_;
  Datagrams datagrams_{loop_, [this](auto& mistake) { diary().fail(mistake); }};
  std::vector<std::unique_ptr<NetworkDevice>> devices_;

private:
  struct Commands;
};

/// The main of such a program: words are devices, in the form that `Devices` takes; `about` explains them.
int playDevices(int count, char** words, const std::string& name, const std::string& about,
                std::string (*help)(),
                std::unique_ptr<Hall> (*make)(const std::vector<std::string>& devices,
                                              const std::string& folder));

}  // namespace platform
