#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/devices/functions/Noise.h"
#include "platform/devices/network/DeviceSocket.h"
#include "platform/devices/network/NetworkLoop.h"

namespace platform {

/// "127.7.0.20:9100". Throws std::invalid_argument.
InternetPlace placeIn(const std::string& text);
std::string textOf(InternetPlace place);

/// The datagrams of all devices that a program plays, and of strangers whom a test lets speak. Used inside the loop.
class Datagrams {
public:
  using Taker = std::function<void(InternetPlace from, const std::string& bytes)>;

  /// Whatever comes to a stranger is a mistake of the host: told to `complain`.
  Datagrams(NetworkLoop& loop, std::function<void(const std::string& mistake)> complain)
      : loop_(loop), complain_(std::move(complain)) {}

  /// Takes what comes to that place as long as the result lives. Throws std::system_error when somebody else does.
  std::shared_ptr<void> listen(InternetPlace place, Taker take);

  /// What has come there and was not taken yet is lost.
  void drop(InternetPlace place);

  /// From any place, also one where nobody listens: then a stranger does from now on.
  void send(InternetPlace from, InternetPlace to, const std::string& bytes);
  /// The next host that gets an answer gets these bytes first.
  void sendFirst(InternetPlace from, const std::string& bytes) { first_.emplace_back(from, bytes); }
  /// Sends what a host waits for.
  void answer(InternetPlace from, InternetPlace to, const std::string& bytes);
  /// What a device has said unasked: a storm may look like that, too.
  void learn(const std::string& bytes) { noise_.learn(bytes); }
  /// So many that are nonsense, or look nearly like earlier answers.
  void storm(InternetPlace from, InternetPlace to, size_t count);
  /// Whom the last answer was for.
  InternetPlace lastAsker() const { return lastAsker_; }

private:
  struct Port {
    DeviceSocket socket;
    std::shared_ptr<void> watch;
  };

  NetworkLoop& loop_;
  const std::function<void(const std::string& mistake)> complain_;
  std::map<InternetPlace, std::weak_ptr<Port>> ports_;
  std::map<InternetPlace, std::shared_ptr<void>> strangers_;
  std::vector<std::pair<InternetPlace, std::string>> first_;
  InternetPlace lastAsker_;
  Noise noise_;
};

}  // namespace platform
