/*
 * Carries out typed commands on a simulated printer and scanner. A line is looked up in a table,
 * split into a first word and a rest, and handed to the entry's function, which acts on the plug,
 * the wire, the printer or the scanner. Those two run on threads of their own from the constructor
 * on, so a command takes effect while they are serving the host. The threads are never joined and
 * refer to members, so the object has to live until the process ends.
 */
#include "platform/programs/allinone/AllInOne.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "platform/files/Paths.h"
#include "platform/programs/allinone/BpdScanner.h"
#include "platform/programs/allinone/Bytes.h"
#include "platform/programs/allinone/CpdScanner.h"

namespace platform {
namespace {

size_t numberIn(const std::string& text) {
  // At most nine digits, so that the number stays below 1000000000 and fits a DWORD. Signs and
  // blanks are refused.
  if (text.empty() || text.find_first_not_of("0123456789") != std::string::npos || text.size() > 9)
    throw std::invalid_argument("it needs a number");
  return std::stoul(text);
}

// "drop" alone means once, "drop 3" three times.
size_t timesIn(const std::string& text) {
  return text.empty() ? 1 : numberIn(text);
}

/// A function of the device, on a thread of its own. Without its files the device is of no use to anybody.
template <class Function>
void begin(Function& function) {
  // Nobody joins this thread, so an exception has to be dealt with in it; one that left it would
  // end the process without a word. The exit code 2 tells this from the 1 for a host's mistake.
  std::thread([&function] {
    try {
      function.run();
    } catch (const std::exception& error) {
      fprintf(stderr, "allinone: %s\n", error.what());
      ExitProcess(2);
    }
  }).detach();
}

std::unique_ptr<Scanner> makeScanner(bool isCpd, Wire& wire, Diary& diary) {
  if (isCpd) return std::make_unique<CpdScanner>(wire, diary);
  return std::make_unique<BpdScanner>(wire, diary);
}

}  // namespace

struct AllInOne::Command {
  const char* words;  // what it begins with; what follows is its arguments
  const char* arguments;
  const char* help;
  // Gets the first word of the arguments, and all that follows it. Null for a command that is only
  // listed here: obey passes over it.
  void (*run)(AllInOne& device, const std::string& first, const std::string& rest);
};

// No entry's words are the beginning of another's, so the order matters only for the list that
// help prints.
const AllInOne::Command AllInOne::kCommands[] = {
    {"unplug", "", "pull the cable", [](auto& device, auto&, auto&) { device.unplug(); }},
    {"plug", "", "plug it in again", [](auto& device, auto&, auto&) { device.plug(); }},
    {"move", "port NUMBER | path TEXT", "plug it in somewhere else",
     [](auto& device, auto& first, auto& rest) { device.move(first, rest); }},
    {"paper out", "", "take no more data",
     [](auto& device, auto&, auto&) {
       device.usb_.hold({kPrinter, 0}, true);
     }},
    {"paper in", "", "and go on",
     [](auto& device, auto&, auto&) {
       device.usb_.hold({kPrinter, 0}, false);
     }},
    {"busy", "", "answer only \"keep waiting\"",
     [](auto& device, auto&, auto&) { device.printer_.setBusy(true); }},
    {"ready", "", "and go on", [](auto& device, auto&, auto&) { device.printer_.setBusy(false); }},
    {"button", "HEX", "press a button: 02", [](auto& device, auto& first, auto&) { device.press(first); }},
    {"scan", "FILE", "lay a file on the glass: what the host scans then is its bytes",
     [](auto& device, auto& first, auto& rest) { device.lay(rest.empty() ? first : first + ' ' + rest); }},
    {"power on", "", "switch it off and on again", [](auto& device, auto&, auto&) { device.restart(); }},
    {"send", "PIPE BYTES", "from printer, scanner, image or panel: send printer A5 00 'text' 00*20",
     [](auto& device, auto& first, auto& rest) { device.send(first, rest); }},
    {"drop", "[TIMES]", "do not give the next answer, or so many",
     [](auto& device, auto& first, auto&) {
       device.wire_.spoil({Fault::kDrop, 0, timesIn(first)});
     }},
    {"delay", "MILLISECONDS", "give it late",
     [](auto& device, auto& first, auto&) {
       device.wire_.spoil({Fault::kDelay, numberIn(first)});
     }},
    {"tear", "COUNT", "give it in two transfers, the first with so many bytes",
     [](auto& device, auto& first, auto&) {
       device.wire_.spoil({Fault::kTear, numberIn(first)});
     }},
    {"reject", "[TIMES]", "refuse what comes next, or so much",
     [](auto& device, auto& first, auto&) {
       device.wire_.spoil({Fault::kReject, 0, timesIn(first)});
     }},
    {"help", "", "this list", [](auto&, auto&, auto&) { fputs(AllInOne::help().c_str(), stdout); }},
    {"quit", "", "the end; the exit code is 1 when the host has made a mistake", nullptr},
};

// The members are made in the order of the header, where the scanner comes last: the wire and the
// diary that it gets are there by then. Plugging in comes before the threads, as it may throw, and
// no thread may then be left with a reference to an object that was never finished.
AllInOne::AllInOne(const Options& options)
    : options_(options),
      diary_(linuxPath(options.folder + '\\' + options.serialNumber)),
      scanner_(makeScanner(options.isCpd, wire_, diary_)) {
  plug();
  begin(*scanner_);
  begin(printer_);
}

std::string AllInOne::help() {
  std::string text;
  for (const Command& command : kCommands) {
    std::string usage = std::string(command.words) + ' ' + command.arguments;
    // Fills up to 32 columns, and leaves at least one blank after a longer usage.
    usage.resize(std::max<size_t>(usage.size() + 1, 32), ' ');
    text += "  " + usage + command.help + '\n';
  }
  return text;
}

void AllInOne::obey(const std::string& line) {
  for (const Command& command : kCommands) {
    size_t size = strlen(command.words);
    // The blank behind both makes whole words match: "plug" is found without arguments, and
    // "plugs" is not taken for it.
    if (!(line + ' ').starts_with(std::string(command.words) + ' ') || !command.run) continue;
    std::string arguments = line.size() > size ? line.substr(size + 1) : "";
    size_t end = std::min(arguments.find(' '), arguments.size());
    // "send printer A5 00" gives "printer" and "A5 00". Without a second word the rest is empty:
    // the limit keeps substr from throwing when there is no blank to skip.
    command.run(*this, arguments.substr(0, end), arguments.substr(std::min(end + 1, arguments.size())));
    return;
  }
  throw std::invalid_argument("there is no such command; \"help\" lists them");
}

void AllInOne::plug() {
  // Made anew each time, so that a changed port or path goes into it, and made first: if it
  // throws, the scanner and the plug are as before.
  UsbDescription description = options_.description();
  scanner_->stop();
  usb_.plug(description);
  diary_.tell("plugged into port " + std::to_string(options_.port) + ": " +
              description.interfaces[kPrinter].path + ", " + description.interfaces[kScanner].path + ", " +
              description.interfaces[kPanel].path);
}

void AllInOne::unplug() {
  usb_.unplug();
  scanner_->stop();
  diary_.tell("unplugged");
}

void AllInOne::move(const std::string& where, const std::string& place) {
  if (where != "port" && where != "path") throw std::invalid_argument("move port NUMBER or move path TEXT");
  // A wrong number throws before the port is changed. The new place holds for every later "plug",
  // too.
  if (where == "port")
    options_.port = static_cast<DWORD>(numberIn(place));
  else
    options_.path = place;
  plug();
}

void AllInOne::restart() {
  // The cable stays in: nothing here touches the plug.
  scanner_->stop();
  printer_.restart();
  diary_.tell("switched off and on");
}

void AllInOne::lay(const std::string& file) {
  // A name that exists as it stands is taken so; any other is read as a Windows path.
  std::string name = std::filesystem::exists(file) ? file : linuxPath(file);
  std::ifstream stream(name, std::ios::binary);
  if (!stream) throw std::runtime_error("that file cannot be read");
  scanner_->lay(std::string(std::istreambuf_iterator<char>(stream), {}));
}

void AllInOne::press(const std::string& button) {
  std::string code = bytesOf(button);
  if (code.size() != 1) throw std::invalid_argument("a button is a byte: 02");
  // Eight bytes, with the button in the second: "02" sends 01 02 and six zeros. The code has been
  // checked before, so a bad one sends nothing.
  wire_.send({kPanel, 0}, '\1' + code + std::string(6, '\0'));
  wire_.send({kPanel, 0}, bytesOf("01 01 00*6"));  // let go
  printer_.buttonPressed();
  diary_.tell("button " + button);
}

void AllInOne::send(const std::string& function, const std::string& bytes) {
  // The pipes that lead to the host. The scanner has two of them, one for its answers and one for
  // the image.
  constexpr struct {
    const char* name;
    UsbPipeName pipe;
  } kPipes[] = {{"printer", {kPrinter, 1}},
                {"scanner", {kScanner, 1}},
                {"image", {kScanner, 2}},
                {"panel", {kPanel, 0}}};
  for (const auto& known : kPipes)
    if (function == known.name) return wire_.send(known.pipe, bytesOf(bytes));
  throw std::invalid_argument("send printer, scanner, image or panel, and the bytes");
}

}  // namespace platform
