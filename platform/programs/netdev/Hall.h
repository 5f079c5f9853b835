#pragma once
#include <list>

#include "platform/programs/netdev/NetDevice.h"

namespace platform {

/// All devices that a program plays, and what comes to everybody on their networks. Of two programs that listen to the same
/// broadcasts the machine lets only one hear them: so one has to play all of them.
class Hall {
public:
  /// Throws std::system_error when an address cannot be had.
  Hall(const std::vector<NetworkSettings>& devices, const std::string& folder);

  /// "off", for the first device, or "2: off". Throws std::invalid_argument when it says nothing that can be done.
  void obey(const std::string& line);
  static std::string help();
  bool hasFailures();

private:
  struct Commands;

  NetDevice& first() { return devices_.front(); }
  void attend(uint32_t broadcast);
  void hearQuery(InternetPlace host, uint32_t broadcast, const std::string& datagram);
  void hearRequest(InternetPlace host, const std::string& datagram);
  uint32_t freeAddress(const NetDevice& device);

  NetworkLoop loop_;
  Datagrams datagrams_{loop_, [this](auto& mistake) { first().diary().fail(mistake); }};
  std::list<NetDevice> devices_;
  std::map<uint32_t, std::vector<std::shared_ptr<void>>> networks_;  // by broadcast address
};

}  // namespace platform
