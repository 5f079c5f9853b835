// The whole road of a document, from the spooler to the device.

#include <fstream>
#include <optional>
#include <stdexcept>

#include "measure/Bench.h"
#include "setup/Installation.h"

using namespace kiv;

namespace {

constexpr DWORD kPacket = 4096;
constexpr DWORD kPackets = 65536;
constexpr DWORD kPhoto = 10'000;  // packets, 40 MB

/// The printer behind the spooler, and another one that gets its data from here. Its maker is another: the system lets
/// it alone.
struct Printers {
  explicit Printers(size_t size) {
    installProduct();
    spooler.emplace(startPrinting());
    for (auto* printer : {&allInOne, &bare}) printer->waitForOutput("plugged into port");
    const std::string end("\x1B*\x82\0\0\0\0\xAC", 8);
    std::ofstream(document, std::ios::binary) << std::string(size - end.size(), 'x') << end;
  }

  std::optional<platform::Program> spooler;
  platform::Program allInOne = platform::Computer::own().start("allinone --bytes no");
  platform::Program bare = platform::Computer::own().start(
      "allinone --bytes no --port 9 --serial BARE --vid 999 --id1284 MFG:Nobody; --path bare");
  const std::string document = platform::Computer::own().root() / "document.prn";
};

std::unique_ptr<Printers> printers;

void print() {
  const std::string said = spool("print Office " + printers->document + " --wait");
  if (!said.ends_with("printed\n")) throw std::runtime_error("the document is not printed: " + said);
}

void writeToTheBarePrinter(DWORD packets) {
  static const std::string kBytes(kPacket, 'x');
  for (DWORD packet = 0; packet < packets; ++packet) {
    HANDLE pipe = CreateFileA("\\\\?\\prnbare\\PIPE00", GENERIC_WRITE, FILE_SHARE_WRITE, nullptr,
                              OPEN_EXISTING, 0, nullptr);
    DWORD written;
    if (!WriteFile(pipe, kBytes.data(), kPacket, &written, nullptr))
      throw std::runtime_error("the pipe takes no data");
    CloseHandle(pipe);
  }
}

Bench letter(
    "print/16 bytes", "print them, until the queue says so", print, "ask the spooler for its monitors",
    [] { spool("monitors"); }, [] { printers = std::make_unique<Printers>(16); }, [] { printers.reset(); });

Bench document(
    "print/256 MB", "print a document, from the spooler to the device", print,
    "for each 4 KB of it open another one's pipe, write, close it", [] { writeToTheBarePrinter(kPackets); },
    [] { printers = std::make_unique<Printers>(kPacket * kPackets); }, [] { printers.reset(); });

Bench photo(
    "print/photo", "print 40 MB, while the printer rests 10 x 1 s", print,
    "write them to another one's pipe, with its rests", [] { writeToTheBarePrinter(kPhoto); },
    [] {
      printers = std::make_unique<Printers>(kPacket * kPhoto);
      for (auto* printer : {&printers->allInOne, &printers->bare}) printer->order("pace 4000000 1000");
    },
    [] { printers.reset(); });

}  // namespace
