// The whole road of a document, from the spooler to the device.

#include <cstdlib>
#include <fstream>
#include <optional>

#include "framework/threads/Thread.h"
#include "measure/Bench.h"
#include "platform/devices/usb/TestDevice.h"
#include "setup/Installation.h"

using namespace kiv;

namespace {

constexpr DWORD kPacket = 4096;
constexpr DWORD kPackets = 65536;

/// The printer behind the spooler, and another one that just takes what it gets.
struct Printers {
  explicit Printers(size_t size) {
    installProduct();
    spooler.emplace(startPrinting());
    allInOne.waitForOutput("plugged into port");
    const std::string end("\x1B*\x82\0\0\0\0\xAC", 8);
    std::ofstream(document, std::ios::binary) << std::string(size - end.size(), 'x') << end;
    platform::UsbDescription other = platform::kAllInOne;
    other.port = 9;
    other.vendor = 0x0999;  // another maker's: the system lets it alone
    other.serialNumber = "BARE";
    other.interfaces = {{.kind = platform::UsbClass::kPrinter, .path = "\\\\?\\bare", .text = "MFG:Nobody;"}};
    device.plug(other);
    taker.start();
  }

  std::optional<platform::Program> spooler;
  platform::Program allInOne = platform::Computer::own().start("allinone --bytes no");
  const std::string document = platform::Computer::own().root() / "document.prn";
  platform::UsbDevice device;
  Thread taker{[this](ThreadRun& run) {
    while (!run.isStopping()) device.take(platform::kPrintData, std::chrono::milliseconds(20));
    return ERROR_SUCCESS;
  }};
};

std::unique_ptr<Printers> printers;

void print() {
  if (!spool("print Office " + printers->document + " --wait").ends_with("printed\n")) std::abort();
}

Bench letter(
    "print/16 bytes", "print them, until the queue says so", print, "ask the spooler for its monitors",
    [] { spool("monitors"); }, [] { printers = std::make_unique<Printers>(16); }, [] { printers.reset(); });

Bench document(
    "print/256 MB", "print a document, from the spooler to the device", print,
    "for each 4 KB of it open the pipe, write, close it",
    [] {
      static const std::string kBytes(kPacket, 'x');
      for (DWORD packet = 0; packet < kPackets; ++packet) {
        HANDLE pipe = CreateFileA("\\\\?\\bare\\PIPE00", GENERIC_WRITE, FILE_SHARE_WRITE, nullptr,
                                  OPEN_EXISTING, 0, nullptr);
        DWORD written;
        if (!WriteFile(pipe, kBytes.data(), kPacket, &written, nullptr)) std::abort();
        CloseHandle(pipe);
      }
    },
    [] { printers = std::make_unique<Printers>(kPacket * kPackets); }, [] { printers.reset(); });

}  // namespace
