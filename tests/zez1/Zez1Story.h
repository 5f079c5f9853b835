#pragma once
#include <gmock/gmock.h>

#include <fstream>

#include "framework/base/Lowercase.h"
#include "framework/threads/Thread.h"
#include "tests/kit/ToldClient.h"
#include "tests/usb/KivFixture.h"

namespace kiv {

/// A printer on the network that speaks in numbered datagrams; it is 16385. At the end it must have nothing to complain
/// about.
class Zez1Story : public KivFixture, protected ToldClient {
protected:
  using KivFixture::Lines;
  static constexpr DWORD kPrinter = 16385;
  static constexpr char kNumber[] = "0200001A2B3C";
  static constexpr char kSwitchedOn[] = "alert of 16385: a5 00 05 40 ff 01 00 00 ";
  inline static const std::string kHead = "5A 45 5A 31 00 ";

  /// There may be more than one of them.
  explicit Zez1Story(const std::string& more = "")
      : KivFixture({"ZEZ1CpdPrinter"}, "Network", "ZEZ1", "VR__zez1.dll"),
        device_(
            computer().start("zez1dev " + computer().address(50) + ",0200001A2B3C,DEMO,12AB3456 " + more)) {
    set("Runtime", "DefaultModelName", std::string("Vorn_X100_Series"));
    set("Runtime", "DefaultModelId", DWORD{0x12AB3456});
    device_.waitForOutput("on, at");
    take();
  }
  ~Zez1Story() override {
    computer().setClockSpeed(1);
    device_.tell("quit");
    EXPECT_TRUE(device_.wait() == 0 || mayComplain_) << device_.output();
  }

  static platform::Computer& computer() { return platform::Computer::own(); }
  static void find(Library& system) {
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "ZEZ1", ""), 0);
    EXPECT_NE(record("PrinterStore", kPrinter), "");
  }
  static DWORD addressOf(int last) {
    DWORD address = 0;
    std::istringstream parts(computer().address(last));
    for (std::string part; std::getline(parts, part, '.');) address = address << 8 | std::stoi(part);
    return address;
  }

  /// The record of a printer that has that address.
  static std::string describe(DWORD handle, int last, const std::string& mac, const std::string& nickname) {
    auto number = [](DWORD value) { return std::to_string(value); };
    return "<Broadcast>" + number(addressOf(255)) + "</Broadcast><Device>CpdPrinter</Device><Handle>" +
           number(handle) + "</Handle><IpAddress>" + number(addressOf(last)) +
           "</IpAddress><IpMask>4294967040</IpMask><IpPort>38184</IpPort><MacAddress>" + mac +
           "</MacAddress><Nickname>" + nickname + "</Nickname><Pid>13398</Pid><Portname>Vorn_X100_Series_" +
           toLower(mac.substr(6)) + "</Portname><Subnet>" + number(addressOf(0)) +
           "</Subnet><Transport>ZEZ1</Transport><Vid>4779</Vid>";
  }

  /// What the printer has heard since the last time, without the "ZEZ1" and the bytes that are always 0.
  Lines takeHeard(const std::string& number = kNumber) {
    std::ifstream file(computer().file("C:\\zez1dev\\" + number + "\\bytes.txt"));
    file.seekg(heard_);
    Lines heard;
    for (std::string line; std::getline(file, line); heard_ = file.tellg())
      if (size_t at = line.find(" < " + kHead); at != line.npos)
        heard.push_back(line.substr(at + 3 + kHead.size(), 5) + line.substr(at + 3 + 13 * 3 + 2));
    return heard;
  }
  /// The place from which the host has spoken last.
  static std::string getHost() {
    std::ifstream file(computer().file("C:\\zez1dev\\0200001A2B3C\\bytes.txt"));
    std::string host, time;
    for (std::string line; std::getline(file, line);)
      if (line.find(" < " + kHead) != line.npos) std::istringstream(line) >> time >> host;
    return host;
  }
  /// The numbers of the notifications since the last time: "415".
  static std::string takeNotified() {
    std::string told;
    for (const std::string& line : take()) told += line.substr(std::string("notification 1 ").size(), 1);
    return told;
  }
  /// The n-th document that it has printed.
  static std::string getDocument(int number, const std::string& device = kNumber) {
    return computer().read("C:\\zez1dev\\" + device + "\\document-" + std::to_string(number) + ".prn");
  }

  /// As many bytes, all different places, and the end of a document. The title stands in front of each place.
  static std::string makeDocument(size_t size, const std::string& title = "") {
    std::string document;
    for (unsigned i = 1; document.size() < size - 8; ++i) document += title + std::to_string(i * 7919) + " ";
    return document.substr(0, size - 8) + parse("1B 2A 82 00 00 00 00 AC");
  }
  /// A part of the document of 1000 bytes, as the printer notes it.
  static std::string showPart(size_t at, size_t size) {
    return showBytes(makeDocument(1000).substr(at, size));
  }
  /// "7F 07 00 32"
  static std::string showAddress(int last) {
    const DWORD address = addressOf(last);
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(address >> shift);
    return showBytes(bytes);
  }
  static std::string showBytes(const std::string& bytes) {
    std::string text;
    for (char byte : bytes) {
      char digits[4];
      snprintf(digits, sizeof digits, "%02X ", static_cast<BYTE>(byte));
      text += digits;
    }
    text.pop_back();
    return text;
  }
  static int open(Library& system, DWORD printer = kPrinter) {
    return system.call<api::KivOpenPrinter>(7, printer);
  }
  static int close(Library& system, DWORD printer = kPrinter) {
    return system.call<api::KivClosePrinter>(7, printer);
  }
  static int endJob(Library& system, DWORD printer = kPrinter) {
    return system.call<api::KivEndJobPrinter>(7, printer);
  }
  /// From the open to the close, on a printer that has no trouble.
  static void expectToPrint(Library& system, int number = 1) {
    EXPECT_EQ(open(system), 0);
    EXPECT_EQ(system.print(kPrinter, makeDocument(1000)), 0);
    EXPECT_EQ(close(system), 0);
    EXPECT_EQ(getDocument(number), makeDocument(1000));
  }
  static int startJob(Library& system, DWORD printer = kPrinter) {
    return system.call<api::KivStartJobPrinter>(7, printer, 12, "queue", "host", "document", "user");
  }
  /// Answers the code, and takes what is written off the document.
  static int write(Library& system, std::string& document, DWORD printer = kPrinter) {
    LONG written = 0;
    const LONG size = static_cast<LONG>(std::min<size_t>(document.size(), 4096));
    const int code = system.call<api::KivWritePrinter>(
        7, printer, reinterpret_cast<const BYTE*>(document.data()), size, &written);
    document.erase(0, written);
    return code;
  }

  platform::Program device_;
  bool mayComplain_ = false;  // of jobs that are broken off

private:
  std::streamoff heard_ = 0;
};

}  // namespace kiv
