#include "platform/devices/allinone/AllInOne.h"

#include <stdexcept>

#include "platform/computer/Bytes.h"
#include "platform/devices/functions/Commands.h"
#include "platform/files/Paths.h"

namespace platform {

struct AllInOne::Commands {
  static constexpr Command<AllInOne> kAll[] = {
      {"unplug", "", "pull the cable", [](auto& device, auto&, auto&) { device.unplug(); }},
      {"plug", "", "plug it in again", [](auto& device, auto&, auto&) { device.plug(); }},
      {"move", "port NUMBER | path TEXT", "plug it in somewhere else",
       [](auto& device, auto& first, auto& rest) { device.move(first, rest); }},
      {"paper out", "", "take no more data",
       [](auto& device, auto&, auto&) {
         device.usb_.hold({kPrinter, 0}, true);
         device.change([](Supplies& supplies) { supplies.setTrouble("80 01"); });
       }},
      {"paper in", "", "and go on",
       [](auto& device, auto&, auto&) {
         device.usb_.hold({kPrinter, 0}, false);
         device.change([](Supplies& supplies) { supplies.setTrouble("00 00"); });
       }},
      {"trouble", "BYTES", "what it reports: 80 02 is a paper jam, 80 03 an open cover, 00 00 nothing",
       [](auto& device, auto& first, auto& rest) {
         device.change([&](Supplies& supplies) { supplies.setTrouble(first + ' ' + rest); });
       }},
      {"ink", "LEVELS", "in per cent, from the first one on: 70 40 30 35",
       [](auto& device, auto& first, auto& rest) {
         device.change([&](Supplies& supplies) { supplies.setLevels(first + ' ' + rest); });
       }},
      {"cartridge", "1|2 HEX", "put another one in: 30 black, 50 colour, 71 photo",
       [](auto& device, auto& first, auto& rest) {
         device.change([&](Supplies& supplies) { supplies.exchange(numberIn(first), rest); });
       }},
      {"button", "HEX", "press a button: 02", [](auto& device, auto& first, auto&) { device.press(first); }},
      {"power on", "", "switch it off and on again", [](auto& device, auto&, auto&) { device.restart(); }},
      {"send", "PIPE BYTES", "from printer, scanner, image or panel: send printer A5 00 'text' 00*20",
       [](auto& device, auto& first, auto& rest) { device.send(first, rest); }},
      {"help", "", "this list", [](auto&, auto&, auto&) { fputs(AllInOne::help().c_str(), stdout); }},
      {"quit", "", "the end; the exit code is 1 when the host has made a mistake", nullptr},
  };
};

AllInOne::AllInOne(const Options& options)
    : options_(options), functions_(options, line_, linuxPath(options.folder + '\\' + options.serialNumber)) {
  plug();
  if (!options.recordsBytes) functions_.diary().stopRecording();
  functions_.begin();
  if (!options.glass.empty()) obey("scan " + options.glass);
}

std::string AllInOne::help() {
  return Functions::help() + helpOf<AllInOne>(Commands::kAll);
}

void AllInOne::obey(const std::string& line) {
  if (!functions_.obey(line) && !platform::obey<AllInOne>(Commands::kAll, *this, line))
    throw std::invalid_argument("there is no such command; \"help\" lists them");
}

void AllInOne::plug() {
  UsbDescription description = options_.description();
  functions_.scanner().stop();
  usb_.plug(description);
  functions_.diary().tell("plugged into port " + std::to_string(options_.port) + ": " +
                          description.interfaces[kPrinter].path + ", " +
                          description.interfaces[kScanner].path + ", " + description.interfaces[kPanel].path);
}

void AllInOne::unplug() {
  usb_.unplug();
  functions_.scanner().stop();
  functions_.diary().tell("unplugged");
}

void AllInOne::move(const std::string& where, const std::string& place) {
  if (where != "port" && where != "path") throw std::invalid_argument("move port NUMBER or move path TEXT");
  if (where == "port")
    options_.port = static_cast<DWORD>(numberIn(place));
  else
    options_.path = place;
  plug();
}

void AllInOne::restart() {
  functions_.scanner().stop();
  functions_.printer().restart();
  functions_.diary().tell("switched off and on");
}

void AllInOne::press(const std::string& button) {
  functions_.wire().send({kPanel, 0}, buttonReport(button));
  functions_.wire().send({kPanel, 0}, buttonReport("01"));  // let go
  functions_.printer().buttonPressed();
  functions_.diary().tell("button " + button);
}

void AllInOne::send(const std::string& function, const std::string& bytes) {
  constexpr struct {
    const char* name;
    UsbPipeName pipe;
  } kPipes[] = {{"printer", {kPrinter, 1}},
                {"scanner", {kScanner, 1}},
                {"image", {kScanner, 2}},
                {"panel", {kPanel, 0}}};
  for (const auto& known : kPipes)
    if (function == known.name) return functions_.wire().send(known.pipe, bytesOf(bytes));
  throw std::invalid_argument("send printer, scanner, image or panel, and the bytes");
}

}  // namespace platform
