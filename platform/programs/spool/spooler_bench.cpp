#include <cstdio>
#include <fstream>
#include <optional>
#include <stdexcept>
#include <string>

#include "measure/Bench.h"
#include "platform/computer/Computer.h"
#include "platform/spooler/Spooler.h"

using namespace platform;

namespace {

constexpr size_t kPiece = 65536;

/// A computer whose printer Office is a file; the printer Away is on a port without one.
class Room {
public:
  explicit Room(const std::string& name) : name_(name) {
    auto hosts = Computer::own().root() / "hosts";
    std::filesystem::create_directories(hosts);
    std::filesystem::remove(hosts / name);
    create_directory_symlink(computer_.root(), hosts / name);
    spooler_.waitForOutput("ready");
    computer_.start("spool port add \"Local Port\" C:\\out.prn").wait();
    computer_.start("spool printer add Office --port C:\\out.prn").wait();
    computer_.start("spool printer add Away --port USB009").wait();
  }

  /// Answers the job.
  DWORD queue(std::string_view printer, std::string_view document) const {
    SpoolerCall call = SpoolerCall::to(name_);
    call.say(Message(static_cast<uint32_t>(SpoolerRequest::kPrint), printer, std::string_view("document"),
                     std::string_view("RAW")));
    for (size_t at = 0; at < document.size(); at += kPiece) call.send(document.substr(at, kPiece));
    call.send({});
    if (call.receive() != ERROR_SUCCESS) throw std::runtime_error("the spooler takes no document");
    return call.answer().number();
  }
  /// Until it is printed.
  void print(std::string_view document) const {
    DWORD id = queue("Office", document);
    SpoolerCall job = SpoolerCall::to(name_);
    for (job.say(Message(static_cast<uint32_t>(SpoolerRequest::kFollow), id)); job.code() == ERROR_SUCCESS;
         job.receive()) {
      MessageReader answer = job.answer();
      if (answer.read<JobRecord>().state == JobState::kPrinted) return;
    }
    throw std::runtime_error("the document is not printed");
  }

private:
  const std::string name_;
  Computer computer_;
  Program spooler_ = computer_.start("spoolsv");
};

std::optional<Room> room, crowded;

void enter() {
  room.emplace("ROOM");
}
void leave() {
  room.reset();
  crowded.reset();
}

void writeTwice(const std::string& document) {
  for (const char* name : {"C:\\copy.data", "C:\\copy.prn"})
    std::ofstream(Computer::own().file(name), std::ios::binary) << document;
}

const std::string kLong(64 << 20, 'x'), kShort(1000, 'x');

Bench document(
    "spooler/64 MB", "print a document of 64 MB to a file", [] { room->print(kLong); },
    "write two such files", [] { writeTwice(kLong); }, enter, leave);
Bench letter(
    "spooler/1 kB", "print a document of 1000 bytes to a file", [] { room->print(kShort); },
    "write two such files", [] { writeTwice(kShort); }, enter, leave);
Bench queue(
    "spooler/queue", "print 1000 bytes while 2000 documents wait", [] { crowded->print(kShort); },
    "the same while none waits", [] { room->print(kShort); },
    [] {
      enter();
      crowded.emplace("CROWDED");
      for (int job = 0; job < 2000; ++job) crowded->queue("Away", kShort);
    },
    leave);

}  // namespace
