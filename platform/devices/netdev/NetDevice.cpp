#include "platform/devices/netdev/NetDevice.h"

#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/devices/functions/Commands.h"
#include "platform/winsock/Network.h"

namespace platform {
namespace {

constexpr DWORD kTickle = 5000;
constexpr size_t kInput = 4096;  // the device takes no more until its function has
constexpr size_t kGreeting = 9;
constexpr char kCache[] = "00*12 00 11 01 00 00 12 02 00 00";
constexpr uint32_t kScannerKind = 2;

}  // namespace

struct NetDevice::Commands {
  using Text = const std::string&;

  template <void (*step)(NetDevice& device, Text first, Text rest)>
  static constexpr auto inside = takeInside<NetDevice, step>;

  static constexpr Command<NetDevice> kAll[] = {
      {"off silent", "", "pull its cable: it neither reads nor sends",
       inside<[](NetDevice& device, Text, Text) { device.fallSilent(); }>},
      {"off", "", "switch it off; its connections are reset, its jobs stay",
       inside<[](NetDevice& device, Text, Text) { device.switchOff(); }>},
      {"on", "", "and back", inside<[](NetDevice& device, Text, Text) { device.switchOn(); }>},
      {"restart", "", "switch it off and on again: it forgets its jobs",
       [](NetDevice& device, Text, Text) { device.restart(); }},
      {"move", "ADDRESS", "give it another address",
       inside<[](NetDevice& device, Text first, Text) { device.move(first); }>},
      {"paper out", "", "take no more data",
       inside<[](NetDevice& device, Text, Text) { device.channels_[kPrinter].isHeld = true; }>},
      {"paper in", "", "and go on",
       inside<[](NetDevice& device, Text, Text) { device.channels_[kPrinter].isHeld = false; }>},
      {"tickles", "on | off", "show signs of life every 5 seconds, or none",
       inside<[](NetDevice& device, Text first, Text) { device.hasTickles_ = first != "off"; }>},
      {"alias", "BYTES", "tell another hardware address with its status: alias 02 00 00 00 00 01",
       inside<[](NetDevice& device, Text first, Text rest) { device.alias_ = bytesOf(first + ' ' + rest); }>},
      {"segments", "SIZE", "send over connections in segments of at most so many bytes; 0: as they come",
       inside<[](NetDevice& device, Text first, Text) { device.segments_.size = numberIn(first); }>},
      {"join", "COUNT", "hold back until so many bytes can leave in one segment",
       inside<[](NetDevice& device, Text first, Text) { device.segments_.joined = numberIn(first); }>},
      {"stub", "COUNT", "send so many bytes of the next datagram before it",
       inside<[](NetDevice& device, Text first, Text) { device.stub_ = numberIn(first); }>},
      {"crowd", "COUNT",
       "answer the next search also in the name of so many devices that nobody has seen before",
       inside<[](NetDevice& device, Text first, Text) { device.crowd_ = numberIn(first); }>},
      {"refuse", "STATUS [TIMES]", "the next host that registers, or gives it an address, gets that status",
       inside<[](NetDevice& device, Text first, Text rest) {
         device.refusal_ = numberIn(first);
         device.refusals_ = timesIn(rest);
       }>},
      {"button", "HEX", "press a button: 02",
       [](NetDevice& device, Text first, Text) { device.press(first); }},
      {"send", "FUNCTION BYTES", "in a frame from printer, scanner or panel: send printer A5 00 'text' 00*20",
       inside<[](NetDevice& device, Text first, Text rest) { device.say(first, frameOf(bytesOf(rest))); }>},
      {"noise", "FUNCTION COUNT", "so many pieces over its connection that are nonsense, or nearly right",
       inside<[](NetDevice& device, Text first, Text rest) { device.makeNoise(first, numberIn(rest)); }>},
      {"raw", "FUNCTION BYTES", "the same without a frame",
       inside<[](NetDevice& device, Text first, Text rest) { device.say(first, bytesOf(rest)); }>},
  };
};

NetDevice::NetDevice(NetworkLoop& loop, Datagrams& datagrams, const NetworkSettings& settings,
                     const std::string& folder, const std::string& name)
    : NetworkDevice(loop),
      datagrams_(datagrams),
      functions_({.isCpd = true, .serialNumber = plainHex(settings.hardware.substr(3))}, *this,
                 folder + '/' + plainHex(settings.hardware), name),
      settings_(settings) {}

void NetDevice::begin() {
  {
    auto inside = loop_.enter();
    switchOn();
  }
  functions_.begin();
}

bool NetDevice::obey(const std::string& line) {
  return functions_.obey(line) || platform::obey<NetDevice>(Commands::kAll, *this, line);
}

std::string NetDevice::help() {
  return Functions::help() + helpOf<NetDevice>(Commands::kAll);
}

void NetDevice::switchOn() {
  const InternetPlace place{settings_.address, port()};
  if (std::exchange(isSilent_, false)) datagrams_.drop(place);
  if (!isOn_) {
    listener_ = DeviceSocket::listener(place, true);
    watches_ = {loop_.watch(listener_.file(), [this] { welcome(); }),
                datagrams_.listen(place, [this](auto from, auto& bytes) { took(from, bytes); })};
    isOn_ = true;
  }
  beReachable();
  diary().tell("on, at " + textOfAddress(settings_.address) + " port " + std::to_string(port()));
}

/// Of several devices behind one adapter the first one answers for all.
void NetDevice::beReachable() {
  if (alive_) return;
  try {
    alive_ = DeviceSocket::datagrams({settings_.address, kAlivePort});
  } catch (const std::system_error&) {
  }
}

void NetDevice::switchOff() {
  isOn_ = false;
  alive_ = {};
  watches_.clear();
  listener_.reset();
  resetConnections();
  diary().tell("off");
}

void NetDevice::resetConnections() {
  strangers_.clear();
  for (Channel& channel : channels_) {
    if (!channel.connection) continue;
    // What has been acknowledged is the device's; only then may the host see a reset.
    auto& socket = channel.connection->socket;
    for (auto bytes = socket.receive(); bytes && !bytes->empty(); bytes = socket.receive())
      channel.bytes += *bytes;
    channel.connection->watch.reset();
    socket.reset();
    channel.connection.reset();
  }
}

void NetDevice::restart() {
  {
    auto inside = loop_.enter();
    resetConnections();
    channels_[kPrinter].bytes.clear();
  }
  functions_.printer().restart();  // nobody hears its alert
}

void NetDevice::fallSilent() {
  isSilent_ = true;
  alive_ = {};
  diary().tell("silent");
}

void NetDevice::move(const std::string& address) {
  auto number = addressIn(address);
  if (!number) throw std::invalid_argument("it needs an address");
  NetworkSettings settings = settings_;
  settings.address = *number;
  settle(settings);
}

void NetDevice::settle(const NetworkSettings& settings) {
  switchOff();
  settings_ = settings;
  switchOn();
}

// --- connections

void NetDevice::welcome() {
  if (isSilent_) return;
  InternetPlace host;
  auto connection = std::make_shared<Connection>(Connection{listener_.accept(&host), ++connections_});
  if (!connection->socket) return;
  diary().tell("connection " + std::to_string(connection->number) + " from " + textOf(host));
  auto* raw = connection.get();
  connection->watch = loop_.watch(
      raw->socket.file(), [this, raw] { read(*raw); }, [this, raw] { return wantsInput(*raw); });
  strangers_.push_back(std::move(connection));
}

bool NetDevice::wantsInput(const Connection& connection) {
  if (isSilent_) return false;
  for (const Channel& channel : channels_)
    if (channel.connection.get() == &connection) return !channel.isHeld && channel.bytes.size() < kInput;
  return true;
}

void NetDevice::read(Connection& connection) {
  auto bytes = connection.socket.receive(nullptr, kInput);
  if (!bytes) return;
  if (bytes->empty()) return hangUp(connection);
  diary().record("connection " + std::to_string(connection.number), '<', *bytes);
  if (channels_[kPanel].connection.get() == &connection)
    return diary().fail("a panel takes no data: " + hex(bytes->substr(0, 32)));
  for (Channel& channel : channels_)
    if (channel.connection.get() == &connection) {
      channel.bytes += *bytes;
      return loop_.tellOthers();
    }
  connection.greeting += *bytes;
  if (connection.greeting.size() >= kGreeting && !connection.isRefused) greet(connection);
}

void NetDevice::greet(Connection& connection) {
  std::string greeting = connection.greeting.substr(0, kGreeting);
  size_t number = fromBigEndian(greeting.substr(5));
  Channel* channel = number == 1   ? &channels_[kPrinter]
                     : number == 2 ? &channels_[kScanner]
                                   : &channels_[kPanel];
  std::string name = "connection " + std::to_string(connection.number);
  connection.isRefused = true;
  if (!fits("'VUD3' 00 00 00 00 ..", greeting) || (number != 1 && number != 2 && number != 4))
    return diary().fail(name + ": it begins with " + hex(greeting));
  if (channel->connection)
    return diary().tell(name + " wants channel " + std::to_string(number) + ", which is taken");
  connection.isRefused = false;
  auto known =
      std::find_if(strangers_.begin(), strangers_.end(), [&](auto& one) { return one.get() == &connection; });
  channel->connection = *known;
  strangers_.erase(known);
  channel->bytes += connection.greeting.substr(kGreeting);
  diary().tell(name + " has channel " + std::to_string(number));
  write(connection, frameOf(""));
  loop_.after(kTickle, [this, open = std::weak_ptr(channel->connection)] { beAlive(open); });
  loop_.tellOthers();
}

void NetDevice::beAlive(const std::weak_ptr<Connection>& connection) {
  auto open = connection.lock();
  if (!open) return;
  if (hasTickles_ && !isSilent_) write(*open, frameOf(""));
  loop_.after(kTickle, [this, connection] { beAlive(connection); });
}

void NetDevice::hangUp(Connection& connection) {
  diary().tell("connection " + std::to_string(connection.number) + " has ended");
  std::erase_if(strangers_, [&](auto& one) { return one.get() == &connection; });
  for (Channel& channel : channels_)
    if (channel.connection.get() == &connection) channel.connection.reset();
  loop_.tellOthers();
}

void NetDevice::write(Connection& connection, const std::string& bytes) {
  diary().record("connection " + std::to_string(connection.number), '>', bytes);
  connection.send(bytes, segments_);
}

std::optional<std::string> NetDevice::take(UsbPipeName pipe, std::chrono::milliseconds limit) {
  auto inside = loop_.enter();
  return channels_[pipe.interface].take(inside, pipe.interface, limit, [this] { return !isSilent_; });
}

void NetDevice::send(UsbPipeName pipe, const std::string& bytes) {
  auto inside = loop_.enter();
  auto& connection = channels_[pipe.interface].connection;
  noise_.learn(frameOf(bytes));
  if (connection && !isSilent_) write(*connection, frameOf(bytes));
}

bool NetDevice::waitForReader(UsbPipeName pipe, std::chrono::milliseconds limit) {
  auto inside = loop_.enter();
  auto& connection = channels_[pipe.interface].connection;
  return inside.waitFor([&] { return connection && !isSilent_ && connection->socket.isAllTaken(); },
                        Deadline(static_cast<DWORD>(limit.count())));
}

void NetDevice::say(const std::string& function, const std::string& bytes) {
  constexpr const char* kNames[] = {"printer", "scanner", "panel"};
  for (size_t i = 0; i < std::size(kNames); ++i)
    if (function == kNames[i] && channels_[i].connection) return write(*channels_[i].connection, bytes);
  throw std::invalid_argument("no host is connected to a function of that name: printer, scanner or panel");
}

void NetDevice::makeNoise(const std::string& function, size_t count) {
  while (count--) say(function, noise_.next());
}

// --- datagrams

void NetDevice::sendDatagram(InternetPlace host, const std::string& bytes, bool isAnswer) {
  if (isSilent_ || !isOn_) return;
  const InternetPlace own{settings_.address, port()};
  if (size_t stub = isAnswer ? std::exchange(stub_, 0) : 0)
    datagrams_.answer(own, host, bytes.substr(0, stub));
  Fault fault = isAnswer ? functions_.wire().takeFault() : Fault();
  if (fault.kind == Fault::kDrop) return diary().tell("the answer is dropped");
  if (fault.kind == Fault::kDelay) {
    diary().tell("the answer is late");
    return loop_.after(static_cast<DWORD>(fault.amount), [=, this] { sendDatagram(host, bytes, false); });
  }
  diary().record(textOf(host), '>', bytes);
  if (isAnswer) return datagrams_.answer(own, host, bytes);
  datagrams_.send(own, host, bytes);
  datagrams_.learn(bytes);
}

void NetDevice::answer(InternetPlace host, const std::string& bytes) {
  sendDatagram(host, bytes, true);
}

size_t NetDevice::refusal() {
  if (!refusals_) return 0;
  --refusals_;
  return refusal_;
}

void NetDevice::took(InternetPlace host, const std::string& datagram) {
  if (isSilent_) return;
  diary().record(textOf(host), '<', datagram);
  ControlMessage message;
  bool isKnown = ControlMessage::parse(datagram, message);
  const auto& [port, kind, number, type, data] = message;
  if (isKnown && type == ControlMessage::kAskCache && port == ~0u && kind == 1 && number == 0 &&
      data.empty()) {
    diary().tell("cache?");
    std::string more = (alias_.empty() ? settings_.hardware : alias_) + bytesOf("00 00") +
                       bigEndian(settings_.address, 4) + bytesOf("00*4");
    answer(host,
           ControlMessage{portBit(), 1, 0, type | ControlMessage::kAnswer, more + bytesOf(kCache)}.bytes());
  } else if (isKnown && type == ControlMessage::kRegister && port == 1 && kind == kScannerKind &&
             number == 0) {
    registerHost(host, message);
  } else if (isKnown && type == (ControlMessage::kButton | ControlMessage::kAnswer) && port == portBit() &&
             kind == kScannerKind && data.empty() && unacknowledged_.count(number)) {
    diary().tell(unacknowledged_[number] + " knows of the button");
    unacknowledged_.erase(number);
  } else {
    diary().fail("no device knows the datagram " + hex(datagram.substr(0, 64)));
  }
}

void NetDevice::registerHost(InternetPlace host, const ControlMessage& message) {
  HostRegistration registration;
  if (!HostRegistration::parse(message.data, registration))
    return diary().fail("there is no such registration: " + hex(message.data));
  size_t status = refusal();
  diary().tell((registration.isWanted ? "registration of " : "end of the registration of ") +
               registration.name + (status ? ", refused" : ""));
  if (!status && registration.isWanted) hosts_[registration.id] = {host, registration.name};
  if (!status && !registration.isWanted) hosts_.erase(registration.id);
  answer(host, ControlMessage{portBit(), kScannerKind, 0, message.type | ControlMessage::kAnswer,
                              bigEndian(status, 4)}
                   .bytes());
}

// Over its connection, when a host has one; to all others that have registered.
void NetDevice::press(const std::string& button) {
  std::string report = buttonReport(button);
  {
    auto inside = loop_.enter();
    if (auto& connection = channels_[kPanel].connection) {
      if (!isSilent_) write(*connection, frameOf(report));
    } else {
      for (const auto& [id, host] : hosts_) {
        unacknowledged_[nextButton_] = host.name;
        sendDatagram(
            host.place,
            ControlMessage{portBit(), kScannerKind, nextButton_++, ControlMessage::kButton, report}.bytes(),
            false);
      }
    }
  }
  functions_.printer().buttonPressed();
  diary().tell("button " + button);
}

void NetDevice::answerQuery(InternetPlace host) {
  if (isSilent_ || !isOn_) return;
  diary().tell("found by " + textOf(host));
  answer(host, discoveryAnswer(settings_));
  bringCrowd(host);
}

// In portions, so that the host has a chance to read them all.
void NetDevice::bringCrowd(InternetPlace host) {
  NetworkSettings forged = settings_;
  for (int i = 0; i < 20 && crowd_; ++i, --crowd_) {
    forged.hardware = bytesOf("02 FE") + bigEndian(++forgeries_, 4);
    datagrams_.send({settings_.address, port()}, host, discoveryAnswer(forged));
  }
  if (crowd_) loop_.after(1, [=, this] { bringCrowd(host); });
}

void NetDevice::configure(InternetPlace host, const AddressRequest& request, uint32_t free) {
  if (isSilent_ || !isOn_) return;
  if (request.oldAddress != settings_.address)
    return diary().fail("the request for an address names another old one: " +
                        textOfAddress(request.oldAddress));
  size_t status = refusal();
  answer(host, addressAnswer(settings_, status));
  if (status) return diary().tell("request for an address, refused");
  NetworkSettings settings = settings_;
  settings.isAutomatic = request.isAutomatic;
  settings.address = request.isAutomatic ? free : request.address;
  if (!request.isAutomatic) settings.mask = request.mask;
  settle(settings);
}

}  // namespace platform
