#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <string>

#include "measure/Bench.h"
#include "platform/computer/Computer.h"
#include "platform/spooler/Spooler.h"

using namespace platform;

namespace {

constexpr size_t kPiece = 65536;

std::optional<Program> spooler;

void startSpooler() {
  spooler.emplace(Computer::own().start("spoolsv"));
  spooler->waitForOutput("ready");
  Computer::own().start("spool port add \"Local Port\" C:\\out.prn").wait();
  Computer::own().start("spool printer add Office --port C:\\out.prn").wait();
}
void endSpooler() {
  spooler.reset();
}

/// Until it is printed.
void print(const std::string& document) {
  using namespace std::string_view_literals;
  SpoolerCall call(SpoolerRequest::kPrint, "Office"sv, "document"sv, "RAW"sv);
  for (size_t at = 0; at < document.size(); at += kPiece)
    call.send(std::string_view(document).substr(at, kPiece));
  call.send({});
  call.receive();
  for (SpoolerCall job(SpoolerRequest::kFollow, call.answer().number()); job.code() == ERROR_SUCCESS;
       job.receive()) {
    MessageReader answer = job.answer();
    if (answer.read<JobRecord>().state == JobState::kPrinted) return;
  }
  std::abort();
}

void writeTwice(const std::string& document) {
  for (const char* name : {"C:\\copy.data", "C:\\copy.prn"})
    std::ofstream(Computer::own().file(name), std::ios::binary) << document;
}

const std::string kLong(64 << 20, 'x'), kShort(1000, 'x');

Bench document(
    "spooler/64 MB", "print a document of 64 MB to a file", [] { print(kLong); }, "write two such files",
    [] { writeTwice(kLong); }, startSpooler, endSpooler);
Bench letter(
    "spooler/1 kB", "print a document of 1000 bytes to a file", [] { print(kShort); }, "write two such files",
    [] { writeTwice(kShort); }, startSpooler, endSpooler);

}  // namespace
