#include "platform/devices/allinone/Options.h"

#include <charconv>
#include <stdexcept>

namespace platform {
namespace {

template <class Number>
void read(const std::string& text, int base, Number& number) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::invalid_argument("\"" + text + "\" is no number that fits here");
}

void readFamily(Options& options, const std::string& text) {
  if (text != "cpd" && text != "bpd") throw std::invalid_argument("the family is cpd or bpd");
  options.isCpd = text == "cpd";
}

void readInkStyle(Options& options, const std::string& text) {
  if (text != "1" && text != "2" && text != "3") throw std::invalid_argument("the ink style is 1, 2 or 3");
  options.inkStyle = static_cast<uint8_t>(text[0] - '0');
}

constexpr struct {
  const char* name;
  const char* help;
  void (*read)(Options& options, const std::string& text);
} kOptions[] = {
    {"--family", "cpd|bpd    what it speaks (cpd)", readFamily},
    {"--port", "NUMBER     the USB port it is plugged into (1)",
     [](Options& options, const std::string& text) { read(text, 10, options.port); }},
    {"--serial", "TEXT       its serial number (AB12)",
     [](Options& options, const std::string& text) { options.serialNumber = text; }},
    {"--vid", "HEX        its vendor (12AB)",
     [](Options& options, const std::string& text) { read(text, 16, options.vendor); }},
    {"--pid", "HEX        the product (0042)",
     [](Options& options, const std::string& text) { read(text, 16, options.product); }},
    {"--path",
     "TEXT       programs open \\\\?\\prnTEXT, \\\\?\\scanTEXT and \\\\?\\hidTEXT (the port's number)",
     [](Options& options, const std::string& text) { options.path = text; }},
    {"--id1284", "TEXT       what the printer says about itself (MFG:Vorn;CMD:CPDNPA00; for a cpd)",
     [](Options& options, const std::string& text) { options.id = text; }},
    {"--ink", "1|2|3      it has four tanks, two cartridges or one (2)", readInkStyle},
    {"--folder", "PATH       for the documents and bytes.txt (C:\\allinone)",
     [](Options& options, const std::string& text) { options.folder = text; }},
    {"--glass", "PATH       a file on the scanner's glass (grey steps)",
     [](Options& options, const std::string& text) { options.glass = text; }},
    {"--bytes", "yes|no     whether bytes.txt is written: it is three times as long as what is printed (yes)",
     [](Options& options, const std::string& text) { options.recordsBytes = text != "no"; }},
};

}  // namespace

Options Options::parse(const std::vector<std::string>& words) {
  Options options{Identity{.inkStyle = 2}};
  for (size_t i = 0; i < words.size(); i += 2) {
    auto* option = std::begin(kOptions);
    while (option != std::end(kOptions) && words[i] != option->name) ++option;
    if (option == std::end(kOptions)) throw std::invalid_argument("there is no option " + words[i]);
    if (i + 1 == words.size()) throw std::invalid_argument(words[i] + " needs a value");
    option->read(options, words[i + 1]);
  }
  return options;
}

std::string Options::help() {
  std::string text;
  for (const auto& option : kOptions)
    text +=
        "  " + (option.name + std::string(10 - std::string(option.name).size(), ' ')) + option.help + '\n';
  return text;
}

UsbDescription Options::description() const {
  std::string end = path.empty() ? std::to_string(port) : path;
  UsbInterface printer{.kind = UsbClass::kPrinter, .path = "\\\\?\\prn" + end, .text = id};
  if (id.empty()) printer.text = isCpd ? "MFG:Vorn;CMD:CPDNPA00;" : "MFG:Vorn;CMD:NPA;";
  UsbInterface scanner{.kind = UsbClass::kScanner, .path = "\\\\?\\scan" + end};
  if (isCpd)
    scanner.text = "SCANIN=83 BI=81 BO=2;";
  else
    scanner.pipes = {{.address = 0x02}, {.address = 0x81}, {.address = 0x83}};  // requests, replies, image
  return {vendor,
          product,
          serialNumber,
          port,
          {printer, scanner, {.kind = UsbClass::kPanel, .path = "\\\\?\\hid" + end}}};
}

}  // namespace platform
