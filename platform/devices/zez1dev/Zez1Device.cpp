/*
 * Plays a network printer that one host at a time has a session with. Datagrams come in through
 * `hear`, which checks them and lets them through the weather to `took`, and that hands them to
 * the step for their type. Print data gather in `intake_`, from where `take` fetches them for the
 * device's functions. Replies go the other way through `send` and are repeated one at a time until
 * acknowledged. State is shared with other threads, so whatever comes from outside enters the loop
 * first.
 */
#include "platform/devices/zez1dev/Zez1Device.h"

#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/devices/functions/Commands.h"
#include "platform/winsock/Network.h"

namespace platform {
namespace {

constexpr DWORD kRepetition = 1000;
constexpr DWORD kNewAddress = 1000;  // milliseconds until the device has it
constexpr DWORD kServer = 3000;      // and until it has one of its own choice
constexpr uint32_t kAutomatic = 0xC0000201;
constexpr size_t kMostData = 1400;
constexpr size_t kInput = 65536;  // the device takes no more until its printer has
constexpr size_t kMostOpens = 2;  // a second

// Data without any bytes are a question for the last number, and the weather treats them
// differently.
Weather::Kind kindOf(const Frame& frame) {
  if (frame.type == Frame::kData) return frame.data.empty() ? Weather::kQuestion : Weather::kData;
  return frame.type == Frame::kClose ? Weather::kClose : Weather::kOther;
}

}  // namespace

struct Zez1Device::Commands {
  using Text = const std::string&;

  template <void (*step)(Zez1Device& device, Text first, Text rest)>
  static constexpr auto inside = takeInside<Zez1Device, step>;

  // "10 20" gives "10" and "20", and "10" gives "10" and nothing. The limits keep substr from
  // starting beyond the end, where it would throw.
  static std::pair<std::string, std::string> cut(Text text) {
    size_t blank = std::min(text.find(' '), text.size());
    return {text.substr(0, blank), text.substr(std::min(blank + 1, text.size()))};
  }
  // No number means that the weather may pick any datagram of the kind.
  static std::optional<uint8_t> numberOf(Text text) {
    return text.empty() ? std::nullopt : std::optional(static_cast<uint8_t>(numberIn(text)));
  }

  static constexpr Command<Zez1Device> kAll[] = {
      {"off", "", "deaf and mute from now on; session and job stay",
       inside<[](Zez1Device& device, Text, Text) { device.isOn_ = false; }>},
      {"mute", "", "it hears, but nothing that it says arrives",
       inside<[](Zez1Device& device, Text, Text) { device.isMute_ = true; }>},
      {"on", "", "and back", inside<[](Zez1Device& device, Text, Text) {
         device.isMute_ = false;
         // Only a device that was off drops what waits at its place; one that was just mute has
         // gone on hearing.
         if (!std::exchange(device.isOn_, true)) device.datagrams_.drop(device.place_);
       }>},
      {"restart", "", "it forgets session and job",
       [](Zez1Device& device, Text, Text) {
         {
           auto inside = device.loop_.enter();
           // With no owner, `sendReply` puts nothing on the way, and the next `open` clears what
           // has queued up. The old owner counts as displaced, so data that it still sends are not
           // held against it.
           device.setOwner({});
           device.intake_.bytes.clear();
         }
         device.functions_.printer().restart();  // nobody hears its alert
       }},
      // A socket that the loop is waiting at keeps its address when it is closed, and the next printer could not have
      // it.
      {"move", "ADDRESS", "give it another address", inside<[](Zez1Device& device, Text first, Text) {
         const uint32_t address = placeIn(first + ":0").address;
         device.loop_.after(0, [&device, address] { device.moveTo(address); });
       }>},
      {"show", "ADDRESS", "the address that it says it has", inside<[](Zez1Device& device, Text first, Text) {
         // Changes only what the status says; the device still listens at `place_`.
         device.status_.address = placeIn(first + ":0").address;
       }>},
      {"owner", "ADDRESS:PORT", "another host has the session; 0.0.0.0:0: none has",
       inside<[](Zez1Device& device, Text first, Text) { device.setOwner(placeIn(first)); }>},
      {"full", "", "take no more data",
       inside<[](Zez1Device& device, Text, Text) { device.isFull_ = true; }>},
      {"empty", "", "and go on", inside<[](Zez1Device& device, Text, Text) { device.isFull_ = false; }>},
      {"lose", "KIND [NUMBER]",
       "the next data, acknowledgement, status or close does not arrive, or the one with that number",
       inside<[](Zez1Device& device, Text first, Text rest) {
         device.weather_.spoil(Weather::kindIn(first), 0, numberOf(rest));
       }>},
      {"late", "KIND MILLISECONDS [NUMBER]", "it arrives late",
       inside<[](Zez1Device& device, Text first, Text rest) {
         auto [lateness, number] = cut(rest);
         // 0 milliseconds do not mean at once: the weather then loses the datagram.
         device.weather_.spoil(Weather::kindIn(first), numberIn(lateness), numberOf(number));
       }>},
      {"hold", "NUMBER", "the data with that number arrive just before the next ones that have it",
       inside<[](Zez1Device& device, Text first, Text) {
         device.weather_.spoil(Weather::kData, Weather::kUntilRepeated, numberOf(first));
       }>},
      {"weather", "LOST DOUBLED LATE", "so many of a hundred datagrams each, in both directions",
       inside<[](Zez1Device& device, Text first, Text rest) {
         auto [doubled, late] = cut(rest);
         device.weather_.set(static_cast<int>(numberIn(first)), static_cast<int>(numberIn(doubled)),
                             static_cast<int>(numberIn(late)));
       }>},
      {"send", "BYTES", "to whoever asked last: send 'ZEZ1' 00*48",
       inside<[](Zez1Device& device, Text first, Text rest) {
         // The line was cut at its first blank, so both parts are joined again before they are
         // read as bytes.
         device.put(device.datagrams_.lastAsker(), bytesOf(first + ' ' + rest), Weather::kOther, false);
       }>},
  };
};

// The serial number comes from the last three of the six hardware bytes: 02 00 00 1A 2B 3C gives
// that of 1A 2B 3C. All six name the folder, so devices with different hardware keep their files
// apart.
Zez1Device::Zez1Device(NetworkLoop& loop, Datagrams& datagrams, const Zez1Status& status,
                       const std::string& folder, const std::string& name)
    : NetworkDevice(loop),
      datagrams_(datagrams),
      functions_({.isCpd = true, .serialNumber = plainHex(status.hardware.substr(3))}, *this,
                 folder + '/' + plainHex(status.hardware), name),
      weather_(loop),
      status_(status),
      place_{status.address, kPort} {}

// The braces end the stay in the loop before the functions begin.
void Zez1Device::begin() {
  {
    auto inside = loop_.enter();
    settle(status_.address);
  }
  functions_.begin();
}

// The functions are asked first, so a command that both know is theirs. False when neither knows
// it.
bool Zez1Device::obey(const std::string& line) {
  return functions_.obey(line) || platform::obey<Zez1Device>(Commands::kAll, *this, line);
}

std::string Zez1Device::help() {
  return Functions::help() + helpOf<Zez1Device>(Commands::kAll);
}

// Remembers a host that loses its session without having closed it. It cannot know yet, so
// `tookData` lets its data pass in silence until it opens or closes.
void Zez1Device::setOwner(InternetPlace host) {
  if (status_.owner.address) displaced_.insert(status_.owner);
  status_.owner = host;
}

void Zez1Device::settle(uint32_t address) {
  const InternetPlace place{address, kPort};
  // Gives up the old port before asking for the new one, so the device never listens at two
  // places.
  port_.reset();
  port_ = datagrams_.listen(place, [this](auto host, auto& datagram) { hear(host, datagram, false); });
  place_ = place;
  diary().tell("on, at " + textOfAddress(address));
  hasSettled();
}

// --- what it sends

void Zez1Device::put(InternetPlace host, const std::string& bytes, Weather::Kind kind, bool isAnswer) {
  // Runs when the datagram arrives, which may be later. So a device that has been switched off or
  // muted meanwhile sends nothing, and one that has moved sends from its new place.
  std::string fate = weather_.pass(kind, static_cast<uint8_t>(bytes[6]), [=, this] {
    if (!isOn_ || isMute_) return;
    diary().record(textOf(host), '>', bytes);
    isAnswer ? datagrams_.answer(place_, host, bytes) : datagrams_.send(place_, host, bytes);
  });
  if (!fate.empty()) diary().tell(fate + ": " + hex(bytes.substr(0, 7)) + " to the host");
}

void Zez1Device::answer(InternetPlace host, const Frame& frame, Weather::Kind kind) {
  put(host, frame.bytes(), kind, true);
}

void Zez1Device::answerStatus(InternetPlace host) {
  put(host, status_.bytes(), Weather::kStatus, true);
}

void Zez1Device::send(UsbPipeName, const std::string& bytes) {
  auto inside = loop_.enter();
  replies_.push_back(bytes);
  // Only the first reply is on its way; those behind it wait until `replyTaken` has removed it. A
  // new number for `sending_` starts its repetitions.
  if (replies_.size() == 1) sendReply(++sending_);
}

// Until the host has said that it has it.
void Zez1Device::sendReply(size_t sending) {
  // Each timer carries the number it was started with. Once `sending_` has moved on, because of an
  // acknowledgement or a new session, the old timer ends here instead of repeating the wrong
  // reply.
  if (sending != sending_ || replies_.empty()) return;
  // Without an owner nothing is sent, but the timer goes on, so the reply leaves once a host is
  // made the owner by command.
  if (status_.owner.address)
    put(status_.owner, Frame{Frame::kReply, own_, replies_.front()}.bytes(), Weather::kOther, false);
  loop_.after(kRepetition, [this, sending] { sendReply(sending); });
}

// --- what it hears

void Zez1Device::hear(InternetPlace host, const std::string& datagram, bool isBroadcast) {
  if (!isOn_) return;
  Frame frame;
  bool isRight = Frame::parse(datagram, frame);
  bool isForAll = frame.type == Frame::kDiscover || frame.type == Frame::kConfigure;
  bool isPlain = frame.data.empty() && !frame.number;
  // Checks the form that each type must have: data of at most 1400 bytes, an acknowledgement
  // without any, a configuration of 6 bytes of hardware, 4 of address and 16 of name. The other
  // requests have neither data nor number. Types that only a device sends, such as kTaken, are
  // refused.
  bool isKnown = frame.type == Frame::kData         ? frame.data.size() <= kMostData
                 : frame.type == Frame::kReplyTaken ? frame.data.empty()
                 : frame.type == Frame::kConfigure
                     ? frame.data.size() == 26 && !frame.number
                     : isPlain && frame.type >= Frame::kDiscover && frame.type <= Frame::kClose;
  if (!isRight || !isKnown || (isBroadcast && !isForAll)) {
    diary().record(textOf(host), '<', datagram);
    return diary().fail("no device knows the datagram " + hex(datagram.substr(0, 32)));
  }
  std::string fate = weather_.pass(kindOf(frame), frame.number, [=, this] {
    // Asked again, because a late datagram may find the device switched off.
    if (!isOn_) return;
    diary().record(textOf(host), '<', datagram);
    took(host, frame);
  });
  if (!fate.empty()) diary().tell(fate + ": " + hex(datagram.substr(0, 7)) + " from the host");
}

void Zez1Device::took(InternetPlace host, const Frame& frame) {
  switch (frame.type) {
    case Frame::kOpen:
      return open(host);
    case Frame::kClose:
      return close(host);
    case Frame::kConfigure:
      return configure(frame);
    case Frame::kData:
      return tookData(host, frame);
    case Frame::kReplyTaken:
      return replyTaken(frame);
    default:
      return answerStatus(host);
  }
}

void Zez1Device::open(InternetPlace host) {
  DWORD now = GetTickCount();
  // The time just added differs from `now` by 0, so the loop below always stops before the list is
  // empty. The unsigned difference stays right when the tick count wraps.
  opens_.push_back(now);
  while (now - opens_.front() >= 1000) opens_.pop_front();
  if (opens_.size() > kMostOpens && !weather_.isBad())
    diary().fail("more than two requests for a session in a second");
  displaced_.erase(host);
  if (!status_.owner.address || status_.owner == host) {
    status_.owner = host;
    // The owner may open again, and then both directions count from 1 anew. Old replies are
    // dropped and their timer is made stale, but bytes already in `intake_` stay. Another host
    // changes nothing and learns from the status who has the session.
    expected_ = own_ = 1;
    replies_.clear();
    ++sending_;
    diary().tell("session of " + textOf(host));
  } else {
    diary().tell(textOf(host) + " wants a session, which " + textOf(status_.owner) + " has");
  }
  answerStatus(host);
}

void Zez1Device::close(InternetPlace host) {
  displaced_.erase(host);
  // Only the owner's close ends the session, yet any host gets the status as its answer.
  if (status_.owner == host) {
    status_.owner = {};
    diary().tell("end of the session");
  }
  answerStatus(host);
}

void Zez1Device::tookData(InternetPlace host, const Frame& frame) {
  if (status_.owner != host) {
    if (!displaced_.count(host) && !weather_.isBad())
      diary().fail("data without a session from " + textOf(host));
    return;
  }
  // The cast keeps it within a byte: when 0 is expected, the one before is 255. Right after an
  // open it is 0, so a host can ask before it has sent anything.
  auto before = static_cast<uint8_t>(expected_ - 1);
  bool isNext = frame.number == expected_;
  // A host that has missed the last acknowledgement still asks under that number.
  bool isRepeated = frame.number == before && frame.data.empty();
  if (!isNext && !isRepeated && !weather_.isBad())
    return diary().fail("data have number " + std::to_string(frame.number) + ", not " +
                        std::to_string(expected_));
  // Checked before the data are added, so the intake can go beyond the limit by one datagram:
  // 65535 bytes and 1400 more make 66935. A refused datagram leaves `expected_` alone, and the
  // host can send it again under the same number.
  if (isFull_ || intake_.bytes.size() >= kInput)
    return answer(host, {Frame::kNotTaken, frame.data.empty() ? before : frame.number},
                  Weather::kAcknowledgement);
  if (isNext && !frame.data.empty()) {
    intake_.bytes += frame.data;
    ++expected_;
    loop_.tellOthers();
  }
  // With 5 expected, data 5 are added and answered with 5, while a question under 4 or 5 is
  // answered with 4. In bad weather repeated data get here too, and are acknowledged without being
  // added twice.
  answer(host, {Frame::kTaken, static_cast<uint8_t>(expected_ - 1)}, Weather::kAcknowledgement);
}

// Hosts repeat the last acknowledgement for what they did not expect.
void Zez1Device::replyTaken(const Frame& frame) {
  // With nothing on its way, even `own_` is a number that has not been sent yet. Only the one
  // before it may come again.
  if (replies_.empty() || frame.number != own_) {
    if (frame.number != static_cast<uint8_t>(own_ - 1) && !weather_.isBad())
      diary().fail("an acknowledgement of " + std::to_string(frame.number) + ", which was never sent");
    return;
  }
  replies_.pop_front();
  ++own_;
  // The next reply leaves at once under the next number, and the new `sending_` stops the
  // repetitions of the last.
  sendReply(++sending_);
}

void Zez1Device::configure(const Frame& frame) {
  // A configuration may be broadcast, so every device that hears it has to see whether it is
  // meant.
  if (frame.data.substr(0, 6) != status_.hardware) return;
  auto address = static_cast<uint32_t>(fromBigEndian(frame.data.substr(6, 4)));
  std::string nickname = frame.data.substr(10);
  // The name ends at its first zero, or fills all 16 bytes when there is none.
  nickname.resize(std::min(nickname.find('\0'), nickname.size()));
  diary().tell("gets the address " + textOfAddress(address) + " and the name " + nickname);
  bool isAutomatic = address == 0 || address == kAutomatic;
  // Until this runs, the device keeps its old name and address. A given address is then taken at
  // once. For an automatic one the status shows the requested value for 3 more seconds, 4 in all,
  // before a free address is looked for.
  loop_.after(kNewAddress, [=, this] {
    status_.nickname = nickname;
    status_.address = address;
    if (!isAutomatic) return moveTo(address);
    loop_.after(kServer, [this] { moveTo(findFreeAddress()); });
  });
}

// The status is set even when the device is already there, which undoes a `show`. A failure to
// listen is written down here, so it does not escape into the loop that runs the timer.
void Zez1Device::moveTo(uint32_t address) try {
  status_.address = address;
  if (address != place_.address) settle(address);
} catch (const std::system_error& error) {
  diary().fail("the address " + textOfAddress(address) + " cannot be had: " + error.what());
}

// Once the printer has brought the intake below `kInput`, `tookData` accepts data again.
std::optional<std::string> Zez1Device::take(UsbPipeName pipe, std::chrono::milliseconds limit) {
  auto inside = loop_.enter();
  return intake_.take(inside, pipe.interface, limit, [&] { return pipe.interface == kPrinter; });
}

}  // namespace platform
