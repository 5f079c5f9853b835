#include "platform/programs/netdev/Hall.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "platform/programs/device/Bytes.h"
#include "platform/programs/device/Commands.h"

namespace platform {
namespace {

constexpr uint16_t kQueries = 5353;
constexpr uint16_t kRequests = 9580;

}  // namespace

struct Hall::Commands {
  using Text = const std::string&;

  static std::pair<InternetPlace, std::string> placeAndRest(Text text) {
    size_t end = std::min(text.find(' '), text.size());
    return {placeIn(text.substr(0, end)), text.substr(end)};
  }

  static constexpr Command<Hall> kAll[] = {
      {"datagram", "FROM TO BYTES",
       "from any place to any other: datagram 127.7.0.66:9100 127.7.0.1:5001 00*5000",
       [](Hall& hall, Text first, Text rest) {
         auto inside = hall.loop_.enter();
         auto [to, bytes] = placeAndRest(rest);
         hall.datagrams_.send(placeIn(first), to, bytesOf(bytes));
       }},
      {"first", "FROM BYTES", "the next host that gets an answer gets these bytes before it, from that place",
       [](Hall& hall, Text first, Text rest) {
         auto inside = hall.loop_.enter();
         hall.datagrams_.sendFirst(placeIn(first), bytesOf(rest));
       }},
      {"help", "", "this list", [](Hall&, Text, Text) { fputs(Hall::help().c_str(), stdout); }},
      {"quit", "", "the end; the exit code is 1 when a host has made a mistake", nullptr},
  };
};

Hall::Hall(const std::vector<NetworkSettings>& devices, const std::string& folder) {
  for (const auto& settings : devices) {
    std::string name = devices.size() > 1 ? std::to_string(devices_.size() + 1) + ": " : "", hardware;
    for (char byte : settings.hardware) hardware += hex({&byte, 1});
    devices_.emplace_back(loop_, datagrams_, settings, folder + '/' + hardware, name);
    auto inside = loop_.enter();
    attend(settings.broadcast());
  }
  std::thread([this] { loop_.run(); }).detach();
  for (NetDevice& device : devices_) device.begin();
}

void Hall::attend(uint32_t broadcast) {
  auto& sockets = networks_[broadcast];
  if (!sockets.empty()) return;
  sockets = {
      datagrams_.listen({broadcast, kQueries},
                        [this, broadcast](auto host, auto& bytes) { hearQuery(host, broadcast, bytes); }),
      datagrams_.listen({broadcast, kRequests},
                        [this](auto host, auto& bytes) { hearRequest(host, bytes); })};
}

void Hall::hearQuery(InternetPlace host, uint32_t broadcast, const std::string& datagram) {
  first().diary().record(textOf({broadcast, kQueries}), '<', datagram);
  if (!isDiscoveryQuery(datagram))
    return first().diary().fail("no device knows the query " + hex(datagram.substr(0, 64)));
  for (NetDevice& device : devices_)
    if (device.settings().broadcast() == broadcast) device.answerQuery(host);
}

void Hall::hearRequest(InternetPlace host, const std::string& datagram) {
  AddressRequest request = AddressRequest::parse(datagram);
  auto device = std::find_if(devices_.begin(), devices_.end(),
                             [&](auto& one) { return one.settings().wireHardware() == request.hardware; });
  Diary& diary = device == devices_.end() ? first().diary() : device->diary();
  diary.record(textOf(host), '<', datagram);
  if (!request.mistake.empty() || device == devices_.end())
    return diary.fail("request for an address: " +
                      (request.mistake.empty() ? "no device has that number" : request.mistake));
  try {
    device->configure(host, request, freeAddress(*device));
    attend(device->settings().broadcast());
  } catch (const std::system_error& error) {
    diary.fail(std::string("the new address cannot be had: ") + error.what());
  }
}

uint32_t Hall::freeAddress(const NetDevice& device) {
  uint32_t address = (device.settings().address & device.settings().mask) + 100;
  while (std::any_of(devices_.begin(), devices_.end(),
                     [&](auto& one) { return one.settings().address == address; }))
    ++address;
  return address;
}

void Hall::obey(const std::string& line) {
  size_t number = 1, colon = line.find(": ");
  std::string words = line;
  if (colon != line.npos && line.find_first_not_of("0123456789") == colon) {
    number = numberIn(line.substr(0, colon));
    words = line.substr(colon + 2);
  }
  if (number == 0 || number > devices_.size()) throw std::invalid_argument("there is no such device");
  if (!std::next(devices_.begin(), static_cast<ptrdiff_t>(number - 1))->obey(words) &&
      !platform::obey<Hall>(Commands::kAll, *this, words))
    throw std::invalid_argument("there is no such command; \"help\" lists them");
  auto inside = loop_.enter();
  for (NetDevice& device : devices_) attend(device.settings().broadcast());
}

std::string Hall::help() {
  return NetDevice::help() + helpOf<Hall>(Commands::kAll);
}

bool Hall::hasFailures() {
  return std::any_of(devices_.begin(), devices_.end(),
                     [](auto& device) { return device.diary().hasFailures(); });
}

}  // namespace platform
