#include "platform/devices/functions/Functions.h"

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "platform/devices/functions/BpdScanner.h"
#include "platform/devices/functions/Commands.h"
#include "platform/devices/functions/CpdScanner.h"
#include "platform/files/Paths.h"

namespace platform {
namespace {

/// Without its files the device is of no use to anybody.
template <class Function>
void runOnItsThread(Function& function) {
  std::thread([&function] {
    try {
      function.run();
    } catch (const std::exception& error) {
      fprintf(stderr, "%s\n", error.what());
      ExitProcess(2);
    }
  }).detach();
}

std::unique_ptr<Scanner> makeScanner(bool isCpd, Wire& wire, Diary& diary) {
  if (isCpd) return std::make_unique<CpdScanner>(wire, diary);
  return std::make_unique<BpdScanner>(wire, diary);
}

std::string contentOf(const std::string& file) {
  std::ifstream stream(std::filesystem::exists(file) ? file : linuxPath(file), std::ios::binary);
  if (!stream) throw std::runtime_error("that file cannot be read");
  return std::string(std::istreambuf_iterator<char>(stream), {});
}

constexpr Command<Functions> kCommands[] = {
    {"busy", "", "answer only \"keep waiting\"",
     [](auto& device, auto&, auto&) { device.printer().setBusy(true); }},
    {"ready", "", "and go on", [](auto& device, auto&, auto&) { device.printer().setBusy(false); }},
    {"jam", "BYTES", "stop when a document has so many; 0 goes on",
     [](auto& device, auto& first, auto&) { device.printer().jamAfter(numberIn(first)); }},
    {"pace", "BYTES MILLISECONDS", "rest for so long behind each so many; 0 goes on",
     [](auto& device, auto& first, auto& rest) {
       const size_t bytes = numberIn(first);
       device.printer().restAfter(bytes, std::chrono::milliseconds(bytes ? numberIn(rest) : 0));
     }},
    {"linger", "TIMES", "say so often after each job that it is not printed yet",
     [](auto& device, auto& first, auto&) { device.printer().lingerFor(numberIn(first)); }},
    {"ends", "on | off", "answer to the end of a job, or to all but that",
     [](auto& device, auto& first, auto&) { device.printer().confirmEnds(first != "off"); }},
    {"job", "NUMBER", "the next job gets that number",
     [](auto& device, auto& first, auto&) { device.printer().setNextJob(numberIn(first)); }},
    {"scan", "FILE", "lay a file on the glass: what the host scans then is its bytes",
     [](auto& device, auto& first, auto& rest) {
       device.scanner().lay(contentOf(rest.empty() ? first : first + ' ' + rest));
     }},
    {"drop", "[TIMES]", "do not give the next answer, or so many",
     [](auto& device, auto& first, auto&) {
       device.wire().spoil({Fault::kDrop, 0, timesIn(first)});
     }},
    {"delay", "MILLISECONDS", "give it late",
     [](auto& device, auto& first, auto&) {
       device.wire().spoil({Fault::kDelay, numberIn(first)});
     }},
    {"tear", "COUNT", "give it in two parts, the first with so many bytes",
     [](auto& device, auto& first, auto&) {
       device.wire().spoil({Fault::kTear, numberIn(first)});
     }},
    {"reject", "[TIMES]", "refuse what comes next, or so much",
     [](auto& device, auto& first, auto&) {
       device.wire().spoil({Fault::kReject, 0, timesIn(first)});
     }},
};

}  // namespace

Functions::Functions(const Identity& identity, Line& line, const std::string& folder, const std::string& name)
    : diary_(folder, name),
      wire_(line, diary_),
      printer_(identity, wire_, diary_),
      scanner_(makeScanner(identity.isCpd, wire_, diary_)) {}

void Functions::begin() {
  runOnItsThread(*scanner_);
  runOnItsThread(printer_);
}

bool Functions::obey(const std::string& line) {
  return platform::obey<Functions>(kCommands, *this, line);
}

std::string Functions::help() {
  return helpOf<Functions>(kCommands);
}

}  // namespace platform
