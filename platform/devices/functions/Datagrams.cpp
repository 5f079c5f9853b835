#include "platform/devices/functions/Datagrams.h"

#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/devices/functions/Commands.h"
#include "platform/winsock/Network.h"

namespace platform {

InternetPlace placeIn(const std::string& text) {
  size_t colon = text.find(':');
  auto address = addressIn(text.substr(0, colon));
  if (colon == text.npos || !address) throw std::invalid_argument("a place looks like 127.7.0.20:9100");
  return {*address, static_cast<uint16_t>(numberIn(text.substr(colon + 1)))};
}

std::string textOf(InternetPlace place) {
  return textOfAddress(place.address) + ':' + std::to_string(place.port);
}

std::shared_ptr<void> Datagrams::listen(InternetPlace place, Taker take) {
  strangers_.erase(place);
  auto port = std::make_shared<Port>(Port{DeviceSocket::datagrams(place), nullptr});
  port->watch = loop_.watch(port->socket.file(), [port = port.get(), take = std::move(take)] {
    InternetPlace from;
    if (auto bytes = port->socket.receive(&from)) take(from, *bytes);
  });
  ports_[place] = port;
  return port;
}

void Datagrams::drop(InternetPlace place) {
  auto port = ports_[place].lock();
  while (port && port->socket.receive()) continue;
}

void Datagrams::send(InternetPlace from, InternetPlace to, const std::string& bytes) {
  auto port = ports_[from].lock();
  if (!port) {
    strangers_[from] = listen(from, [this, from](InternetPlace sender, const std::string& given) {
      complain_(textOf(sender) + " talks to the stranger " + textOf(from) + ": " + hex(given.substr(0, 32)));
    });
    port = ports_[from].lock();
  }
  port->socket.sendTo(to, bytes);
}

void Datagrams::answer(InternetPlace from, InternetPlace to, const std::string& bytes) {
  lastAsker_ = to;
  for (const auto& [stranger, words] : std::exchange(first_, {})) send(stranger, to, words);
  send(from, to, bytes);
  noise_.learn(bytes);
}

// In portions, so that the host has a chance to read them all.
void Datagrams::storm(InternetPlace from, InternetPlace to, size_t count) {
  for (size_t i = std::min<size_t>(count, 20); i > 0; --i, --count) send(from, to, noise_.next());
  if (count) loop_.after(1, [=, this] { storm(from, to, count); });
}

}  // namespace platform
