#pragma once
// For the tests of all that is on the network.

#include <functional>

#include "framework/threads/Thread.h"
#include "platform/computer/Computer.h"
#include "platform/devices/network/DeviceSocket.h"
#include "transports/ip/IpAddress.h"

namespace kiv {

using platform::DeviceSocket;
using platform::InternetPlace;

/// Of whoever has that number in the network of the test's computer. The computer is 1, and 255 are all.
inline DWORD addressOf(int last) {
  return parseIpAddress(platform::Computer::own().address(last));
}

/// Plays devices: what comes to a place of the network is answered, on a thread of its own.
class PlayedNetwork {
public:
  using Answer = std::function<void(const std::string& datagram, InternetPlace sender)>;

  PlayedNetwork(InternetPlace place, Answer answer)
      : thread_([socket = std::make_shared<DeviceSocket>(DeviceSocket::datagrams(place)),
                 answer = std::move(answer)](ThreadRun& run) -> DWORD {
          for (InternetPlace sender; run.sleep(10);)
            while (auto datagram = socket->receive(&sender)) answer(*datagram, sender);
          return 0;
        }) {
    thread_.start();
  }

  /// From a free port, or the given one.
  static void send(const std::string& datagram, int from, InternetPlace to, WORD port = 0) {
    DeviceSocket::datagrams({addressOf(from), port}).sendTo(to, datagram);
  }

private:
  Thread thread_;
};

}  // namespace kiv
