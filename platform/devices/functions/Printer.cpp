/*
 * Plays the printer at the far end of a wire: it answers a host's packets and keeps print data as
 * documents. run takes pieces from kOut and gives them to took, which sends packets to exchange
 * and everything else to print. exchange looks a packet up in kExchanges, lets the accept method
 * of that row check it and change the state, and then replies through kIn. One lock guards that
 * state: the accept methods, print and waitUntilReady need it held, while the setters take it
 * themselves.
 */
#include "platform/devices/functions/Printer.h"

#include "platform/computer/Bytes.h"

namespace platform {
namespace {

constexpr UsbPipeName kIn{kPrinter, 1}, kOut{kPrinter, 0};
constexpr char kStart = '\xA5';
constexpr size_t kHead = 3;  // the start byte and the length of what follows it
constexpr size_t kZerosOfAGivenUpJob = 4 * Document::kBlock;
constexpr std::chrono::seconds kPatience(1);

constexpr char kKeepWaiting[] = "A5 00 05 40 FF 80 00 00";
constexpr char kSwitchedOn[] = "A5 00 05 40 FF 01 00 00";
constexpr char kGivenUp[] = "A5 00 09 40 F0 73 01 01 08 01 08 00";
constexpr char kWhetherPrinted[] = "40 05 02 printed";  // the one question that a busy printer answers
constexpr char kButton[] = "A5 00 05 50 F0 E1 00 00";
constexpr char kStatus[] = "40 F0 73 01 01 10 01 10 00 00*6 printing 00*3 trouble";
constexpr size_t kBytesForAPercent = 1'000'000;  // of each ink

std::string packetOf(const std::string& body) {
  return kStart + bigEndian(body.size(), 2) + body;
}

bool hasRightLength(const std::string& bytes) {
  return fromBigEndian(bytes.substr(1, 2)) + kHead == bytes.size();
}

constexpr size_t kLongestCommand = 512;

// Print data may begin with the same byte: in a large photo some block does, and goes on in any way. It is a packet
// when its length is right, or when it goes on as the commands do: then the length is wrong. Only wrapped data is long.
bool isPacket(const std::string& bytes) {
  if (bytes.size() <= kHead || bytes[0] != kStart) return false;
  if (bytes.size() > kLongestCommand)
    return hasRightLength(bytes) && (bytes[3] == 0x10 || bytes[3] == 0) && bytes[4] == 0;
  // A5 00 06 50 01 00 is six bytes long and claims nine, yet 50 01 makes it a packet, so that
  // exchange refuses it instead of printing it.
  return hasRightLength(bytes) || (bytes.size() > kHead + 1 && bytes[3] == 0x50 &&
                                   std::string("\1\3\5\xE0").find(bytes[4]) != std::string::npos);
}

}  // namespace

// The first row that fits counts, from the top. An empty answer sends nothing, and named fills in
// the words of the others. A method returns what is wrong with the packet, or an empty string when
// it is accepted.
const Printer::Exchange Printer::kExchanges[] = {
    {"50 05 00 00 00 00", "start of a job", "40 05 00 00 job", &Printer::startJob},
    {"50 05 01 00 .. ..", "end of a job", "40 05 01", &Printer::endJob},
    {"50 05 02 00 00 00 00 01", "is all printed?", kWhetherPrinted},
    {"50 E0 02 *", "name of a job", "40 request", &Printer::nameJob},
    {"50 E0 84 00 01 ..*8", "date and host", "40 request"},
    {"50 E0 81 00 02 00 16", "serial number?", "40 E0 81 00 02 00 16 serial"},
    {"50 E0 80", "short status?", "40 E0 80 01 02"},
    {"50 E0 81 00 FF", "cache?", "40 E0 81 00 F0 00*7 00 11 01 printing 00 12 02 trouble supplies"},
    {"50 E0 A0", "changed cartridges have been seen", "40 request", &Printer::forgetChanges},
    {"50 E0 81 00 01 00 01 05 05 04 ..*4", "its network address", ""},
    {"50 01 00", "summary?", "40 01 00 01 02 03 00*20 10 00 00*8 04 'Vorn' 08 'allinone' 00 number 00"},
    {"50 03 03 ..*3", "registration for device alerts", "40 request"},
    {"50 E0 73 01 01 ..", "registration for extended alerts", "40 request", &Printer::registerForStatus},
    {"50 E0 73 07 08 00 .. .. 00*5 01 00", "registration for alerts in a language", "40 request"},
    {"50 E0 03 ..", "registration for extension alerts", "40 request"},
    {"50 E0 E1 03 ..", "registration for buttons", "40 request", &Printer::registerForButtons},
    {"50 03 04 'ReadBreak'", "end of reading", "50 03 04 'ReadBreak'"},
    {"80 ..*15", "NPA mode", ""},
    {"40 E0 83 00 02", "power off", ""},
    {"10 00 *", "wrapped data", "00 00", &Printer::unwrap},
    {"00 00 *", "wrapped data without an answer", "", &Printer::unwrap},
};

// Tells how much of the stream's front can be taken now, or 0 when more has to come. With 100
// bytes of print data before a command it says 100, and next time the size of the command. A start
// byte at the very end may begin a command too, so it stays behind until more has come.
size_t Printer::firstPieceOf(std::string_view stream) {
  constexpr std::string_view kCommands("\1\3\5\xE0");
  for (size_t begin = 0; (begin = stream.find(kStart, begin)) != stream.npos; ++begin) {
    auto packet = stream.substr(begin);
    size_t size = packet.size() > 2 ? fromBigEndian(packet.substr(1, 2)) + kHead : 0;
    // Other packets stand alone, since hosts wait for their answers.
    if (begin == 0 && size == stream.size()) return size;
    bool isCommand = (packet.size() < 4 || packet[3] == 0x50) &&
                     (packet.size() < 5 || kCommands.find(packet[4]) != kCommands.npos) &&
                     size <= kLongestCommand;
    if (!isCommand) continue;
    if (begin > 0) return begin;
    return packet.size() > kHead + 1 && size <= packet.size() ? size : 0;
  }
  return stream.size();
}

void Printer::run() {
  for (;;)
    if (auto bytes = wire_.take(kOut)) took(*bytes);
}

void Printer::took(const std::string& bytes) {
  if (isPacket(bytes)) return exchange(bytes);
  std::unique_lock lock(lock_);
  const size_t rests = restsUntilNow();
  print(bytes);
  if (restsUntilNow() > rests) {
    diary_.tell("printer: rests");
    // The wait gives up the lock, so that the setters get through; restAfter with 0 bytes ends it
    // early.
    changed_.wait_for(lock, rest_, [this] { return !pace_; });
  }
  // Zero means no jam. A jam is over when jamAfter gets 0 or more bytes than the document has, or
  // when restart drops the document.
  auto isJammed = [&] { return jam_ && document_ && document_->size() >= jam_; };
  if (isJammed()) diary_.tell("printer: jammed");
  changed_.wait(lock, [&] { return !isJammed(); });
}

void Printer::exchange(const std::string& packet) {
  std::unique_lock lock(lock_);
  const std::string body = packet.substr(kHead);
  auto* known = std::begin(kExchanges);
  while (known != std::end(kExchanges) && !fits(known->request, body)) ++known;
  std::string mistake;
  // A packet without a row leaves this method with a mistake, so known points to a row wherever it
  // is used below.
  if (known == std::end(kExchanges)) mistake = "there is no such packet";
  if (!hasRightLength(packet)) mistake = "its length is wrong";
  // Wrapped data that was refused has to be the very next packet, unchanged. refused_ is emptied
  // either way, so it is missed only once.
  if (!refused_.empty() && std::exchange(refused_, {}) != packet)
    diary_.fail("printer: the refused packet has not come again");
  // This comes before accept is called, so that a refused packet has changed nothing and can come
  // again.
  if (mistake.empty() && wire_.refuses()) {
    diary_.tell("printer: " + std::string(known->name) + ", refused");
    if (known->accept == &Printer::unwrap) refused_ = packet;
    return refuse(packet);
  }
  if (mistake.empty() && known->accept) mistake = (this->*known->accept)(packet);
  if (!mistake.empty()) {
    diary_.fail("printer: " + mistake + ": " + hex(packet.substr(0, 32)));
    return refuse(packet);
  }
  if (known->accept != &Printer::unwrap) diary_.tell("printer: " + std::string(known->name));
  if (!*known->answer || (known->accept == &Printer::endJob && !confirmsEnds_)) return;
  // The comparison is of addresses: the question is known by the constant itself, not by equal
  // text.
  if (known->answer != kWhetherPrinted) waitUntilReady(lock);
  reply(bytesOf(known->answer, [&](const std::string& name) { return named(name, packet); }));
  // Counted after the reply: with lingerFor(2), two questions after the end of a job get the short
  // answer, and the third gets the long one if the printer is idle.
  if (known->answer == kWhetherPrinted && questionsLeft_) --questionsLeft_;
}

std::string Printer::named(const std::string& name, const std::string& packet) const {
  if (name == "request") return packet.substr(kHead + 1);
  if (name == "job") return bigEndian(job_, 2);
  if (name == "printed")
    return std::string(isBusy_ || hasJob_ || questionsLeft_ ? 5 : 20, '\0');  // a host looks at the length
  if (name == "number") return identity_.serialNumber;
  if (name == "printing") return std::string(1, hasJob_);
  if (name == "trouble") return supplies_.trouble;
  if (name == "supplies") return supplies_.record();
  // Whatever name has no line above ends here, so a new word needs its own. A serial number of
  // four characters gets two spaces and the length 06.
  std::string serial = identity_.serialNumber;  // padded, as printers with room for six have it
  serial.resize(std::max<size_t>(serial.size(), 6), ' ');
  return bigEndian(serial.size(), 1) + serial;
}

void Printer::reply(const std::string& body) {
  wire_.answer(kIn, packetOf(body));
}

void Printer::refuse(const std::string& packet) {
  reply('\x80' + packet.substr(kHead + 1, 1));
}

void Printer::setBusy(bool busy) {
  std::scoped_lock lock(lock_);
  isBusy_ = busy;
  changed_.notify_all();
}

void Printer::jamAfter(size_t bytes) {
  std::scoped_lock lock(lock_);
  jam_ = bytes;
  changed_.notify_all();
}

void Printer::restAfter(size_t bytes, std::chrono::milliseconds rest) {
  std::scoped_lock lock(lock_);
  pace_ = bytes;
  rest_ = rest;
  changed_.notify_all();
}

void Printer::lingerFor(size_t questions) {
  std::scoped_lock lock(lock_);
  lingering_ = questions;
}

void Printer::confirmEnds(bool doesConfirm) {
  std::scoped_lock lock(lock_);
  confirmsEnds_ = doesConfirm;
}

void Printer::setNextJob(size_t number) {
  std::scoped_lock lock(lock_);
  // startJob adds one before the number is used.
  job_ = number - 1;
}

void Printer::waitUntilReady(std::unique_lock<std::mutex>& lock) {
  // The host hears at once, and then about once a second, that it has to wait. The lock is free in
  // between, or setBusy could not end this.
  while (isBusy_) {
    wire_.send(kIn, bytesOf(kKeepWaiting));
    changed_.wait_for(lock, kPatience, [&] { return !isBusy_; });
  }
}

void Printer::restart() {
  std::scoped_lock lock(lock_);
  // The registrations go as well, so hosts have to register again before they hear of buttons or
  // supplies. The document is dropped without a line in the diary, and the supplies stay as they
  // were.
  isBusy_ = hasJob_ = tellsButtons_ = tellsStatus_ = false;
  document_.reset();
  refused_.clear();
  job_ = 0;
  changed_.notify_all();
  wire_.send(kIn, bytesOf(kSwitchedOn));
}

void Printer::buttonPressed() {
  std::scoped_lock lock(lock_);
  if (tellsButtons_) wire_.send(kIn, bytesOf(kButton));
}

std::string Printer::registerForButtons(const std::string& packet) {
  tellsButtons_ = packet.back() & 1;
  return {};
}

std::string Printer::registerForStatus(const std::string& packet) {
  tellsStatus_ = packet.back() & 0x10;
  return {};
}

std::string Printer::forgetChanges(const std::string&) {
  supplies_.areChanged = {};
  return {};
}

void Printer::change(const std::function<void(Supplies&)>& step) {
  std::scoped_lock lock(lock_);
  // step runs with the lock held, so it must not call a method of this printer that takes it.
  step(supplies_);
  if (tellsStatus_)
    wire_.send(kIn, packetOf(bytesOf(kStatus, [this](const std::string& name) { return named(name, ""); })));
}

// A host that got no answer may start once more.
std::string Printer::startJob(const std::string&) {
  if (hasJob_ && document_) diary_.fail("printer: job " + std::to_string(job_) + " has never been ended");
  document_.reset();
  hasJob_ = true;
  // Numbers go from 1 to 65535 and then begin at 1 again; a repeated start gets a new one.
  job_ = job_ % 0xFFFF + 1;
  return {};
}

std::string Printer::endJob(const std::string& packet) {
  // The head takes bytes 0 to 2 and 50 05 01 00 takes 3 to 6, so the number lies in 7 and 8.
  size_t number = fromBigEndian(packet.substr(7, 2));
  if (number != job_) return "job " + std::to_string(number) + " is not the last one";
  if (!std::exchange(hasJob_, false)) return {};  // it got no answer to the first end
  questionsLeft_ = lingering_;
  std::string line = "printer: job " + std::to_string(job_);
  if (!document_) {
    diary_.tell(line + " was empty");
    return {};
  }
  // A host may have heard late of zeros in the middle of its document. Then it has stopped behind its first block.
  const bool isGivenUp = hasGivenUp_ && document_->zeros() >= Document::kBlock;
  const bool isKept = document_->end(isGivenUp);
  line += ": " + std::to_string(document_->size()) + " bytes";
  line += isKept ? " in " + document_->file() : ", which the disk has no room for";
  if (isGivenUp)
    diary_.tell(line + ", pushed out with zeros");
  else if (identity_.isCpd && !document_->isComplete())
    diary_.fail(line + ", without the end that a document has");
  else
    diary_.tell(line);
  document_.reset();
  return {};
}

std::string Printer::nameJob(const std::string& packet) {
  constexpr size_t kText = 9;
  if (packet.size() <= kText || packet.back() != '\0') return "the name has no end";
  // The length counts the closing zero and has one byte, hence the remainder: a name of two
  // letters has 3, and 300 bytes give 44.
  if (fromBigEndian(packet.substr(8, 1)) != (packet.size() - kText) % 256)
    return "the name has another length";
  if (!hasJob_ || fromBigEndian(packet.substr(6, 2)) != job_) return "that job does not run";
  return {};
}

std::string Printer::unwrap(const std::string& packet) {
  print(packet.substr(kHead + 2));
  return {};
}

void Printer::print(const std::string& bytes) {
  if (!document_) {
    document_.emplace(diary_.file("document-" + std::to_string(++documents_) + ".prn"));
    hasGivenUp_ = false;
    if (!hasJob_) diary_.fail("printer: data outside a job, in " + document_->file());
  }
  // Rounded up over the whole document: one byte costs 1 percent, 1000000 still cost 1, and
  // 1000001 cost 2. Taking the difference keeps small pieces from costing a percent each.
  auto percents = [this] { return (document_->size() + kBytesForAPercent - 1) / kBytesForAPercent; };
  const size_t before = percents();
  document_->add(bytes);
  supplies_.use(percents() - before);
  // From four blocks of zeros on, the host is told with each further piece that the job is given
  // up, as long as the count stays that high.
  if (!identity_.isCpd || document_->zeros() < kZerosOfAGivenUpJob) return;
  hasGivenUp_ = true;
  wire_.answer(kIn, bytesOf(kGivenUp));
}

}  // namespace platform
