#pragma once
#include <functional>
#include <memory>
#include <string>

#include "platform/devices/functions/Intake.h"
#include "platform/devices/network/DeviceSocket.h"

namespace platform {

/// How the device cuts what it sends over connections. Hosts must not care.
struct Segments {
  size_t size = 0;    // at most so many bytes each; 0: as they come
  size_t joined = 0;  // first so many bytes have to come together
};

/// A host's connection, before and after it has told which function it wants.
struct Connection {
  DeviceSocket socket;
  int number = 0;             // for the diary
  std::string greeting = {};  // until it is complete
  bool isRefused = false;
  std::string waiting = {};  // to be sent together with more
  std::shared_ptr<void> watch = {};

  void send(const std::string& bytes, Segments& segments);
};

/// What a function of the device has with its host. One host at a time has it.
struct Channel : Intake {
  std::shared_ptr<Connection> connection;
};

}  // namespace platform
