// Programs that were written against the older interface go on working.

#include "bce/Bce.h"
#include "bce/OldProgram.h"
#include "framework/threads/Thread.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/SystemStory.h"

namespace kiv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kLetter[] = "\x1B@Hello\f\x1B*\x82\0\0\0\0\xAC";
constexpr DWORD kLetterSize = sizeof kLetter - 1;
constexpr DWORD kPrinter = 0x2001;

class OldProgramStory : public SystemStory {
protected:
  using Lines = std::vector<std::string>;
  using Message = OldProgram::Message;

  OldProgramStory() {
    set("Settings", "CpdPrinterMwo", 0);
    log("LegacyClient", 2);
  }

  /// The printers are found before the program starts.
  void start(const char* transport) {
    run("VR__duze.exe -resume");
    LONG id = 0;
    EXPECT_EQ(call<api::KivInitialize>(), 0);
    EXPECT_EQ(call<api::KivGetClientId>(&id, nullptr), 0);
    EXPECT_EQ(call<api::KivDiscovery>(id, transport, ""), 0);
    EXPECT_EQ(call<api::KivUninitialize>(), 0);
    program_.emplace();
  }
  template <class... Values>
  LONG bce(const char* name, Values... values) const {
    return program_->call(name, values...);
  }
  void begin() { ASSERT_EQ(program_->call<WORD>("BceRegisterApp", 0), 1); }

  /// The record that the program is shown, without what nobody has filled.
  std::string findPort(const char* name, LONG portType) const {
    static bce::PortRecord found;
    bce::PortCallback* show = [](const bce::PortRecord* port) { found = *port; };
    EXPECT_EQ(bce("BceEnumSpecificPort", 0, 0xFFF, name, show), portType);
    return std::string(reinterpret_cast<const char*>(&found), 101);
  }

  std::optional<OldProgram> program_;
};

class UsbProgramStory : public OldProgramStory {
protected:
  UsbProgramStory() {
    device_.waitForOutput("plugged into port");
    start("USB1");
    sent();
  }

  /// What the printer has been sent since the last time, once there is so much: "A5 00 06 50 05 00 00 00 00".
  Lines sent(size_t count = 0) {
    for (int look = 0;; ++look) {
      Lines lines;
      std::ifstream file(computer().file("C:\\allinone\\AB12\\bytes.txt"));
      const std::string place = " printer 0 < ";
      for (std::string line; std::getline(file, line);)
        if (size_t at = line.find(place); at != line.npos) lines.push_back(line.substr(at + place.size()));
      if (lines.size() >= seen_ + count || look == 500) {
        lines.erase(lines.begin(), lines.begin() + static_cast<ptrdiff_t>(seen_));
        seen_ += lines.size();
        return lines;
      }
      Sleep(20);
    }
  }
  /// With the blanks in them.
  static Lines readLegacyLog() {
    Lines lines;
    std::ifstream file(computer().file("C:\\vr__.log"));
    for (std::string line; std::getline(file, line);)
      if (line.starts_with("LegacyClient")) lines.push_back(line.substr(0, line.find('\r')));
    return lines;
  }

  platform::Program device_ = computer().start("allinone --family cpd --port 1");

private:
  size_t seen_ = 0;
};

constexpr char kReadBreak[] = "A5 00 0C 50 03 04 52 65 61 64 42 72 65 61 6B";
constexpr char kCapture[] = "A5 00 06 50 E0 73 01 01 10";
constexpr char kRelease[] = "A5 00 06 50 E0 73 01 01 00";
const auto kPrints =
    ElementsAre("A5 00 06 50 05 00 00 00 00", "1B 40 48 65 6C 6C 6F 0C 1B 2A 82 00 00 00 00 AC",
                "A5 00 06 50 05 01 00 00 07", "A5 00 08 50 05 02 00 00 00 00 01", kReadBreak);

TEST_F(UsbProgramStory, PrintsAfterAFailedRegistration) {
  EXPECT_EQ(program_->call<WORD>("BceRegisterWithRpcServer", "NOHOST", 0), 0xFFF4);
  bce("BceUnregisterApp", 0);
  begin();
  EXPECT_EQ(findPort("USB001", 1024), std::string(6, '\0') + "USB001" + std::string(74, '\0') +
                                          std::string("\x01\x20\x08\0\0\0\0\x04\0\0\0\0\0\0\0", 15));

  device_.order("job 7");
  EXPECT_EQ(bce("BceOpen", 0, kPrinter, 0), 0);
  EXPECT_EQ(bce("BceStartDoc", kPrinter, 0x200, "a"), -14);
  EXPECT_EQ(bce("BceStartDoc", kPrinter, 0x400, "a"), 0);
  DWORD count = kLetterSize;
  EXPECT_EQ(bce("BceWrite", 0, kPrinter, 0x400, kLetter, &count, 0), 0);
  EXPECT_EQ(count, 16u);
  EXPECT_EQ(bce("BceEndDoc", kPrinter, 0x400), 0);
  EXPECT_EQ(bce("BceClose", 0, kPrinter), 0);
  EXPECT_EQ(bce("BceClose", 0, kPrinter), -8);
  EXPECT_THAT(sent(5), kPrints);
  bce("BceUnregisterApp", 0);

  Lines lines = readLegacyLog();
  std::string start = "LegacyClient" + std::string(14, ' ');
  EXPECT_THAT(lines, testing::Contains(start + "+BceOpen() handle=8193"));
  EXPECT_THAT(lines, testing::Contains(start + "-BceOpen() handle=8193 rc=BCE_OKAY"));
}

TEST_F(UsbProgramStory, IsToldWhenAllIsPrinted) {
  begin();
  DWORD mask = 0x400000;
  EXPECT_EQ(bce("BceCaptureAlerts", 0, kPrinter, &mask, program_->getWindow(), 0), 0);
  EXPECT_THAT(sent(1), ElementsAre(kCapture));
  EXPECT_EQ(bce("BceSetJobControlMode", 0, kPrinter, 2, 0), 0);
  DWORD count = kLetterSize;
  EXPECT_EQ(bce("BceStartDoc", kPrinter, 0x400, "a"), 0);
  EXPECT_EQ(bce("BceWrite", 0, kPrinter, 0x400, kLetter, &count, 0), 0);
  EXPECT_EQ(bce("BceEndDoc", kPrinter, 0x400), 0);
  for (Message expected : {Message{0x63C, 0x12001}, {0x601, 0x12001, 0x400}, {0x63C, 0x2001}})
    EXPECT_EQ(OldProgram::takeMessage(), expected);
  sent();
  EXPECT_EQ(bce("BceReleaseAlerts", 0, kPrinter, 0), 0);
  EXPECT_THAT(sent(2), ElementsAre(kRelease, kReadBreak));
  EXPECT_EQ(bce("BceClose", 0, kPrinter), -8);

  EXPECT_EQ(bce("BceOpen", 0, kPrinter, 0), 0);
  EXPECT_EQ(bce("BceSetJobControlMode", 0, kPrinter, 1, 0), 0);
  EXPECT_EQ(bce("BceClose", 0, kPrinter), 0);
  bce("BceUnregisterApp", 0);
}

TEST_PROGRAM(busyprogram) {
  OldProgram program;
  DWORD count = 5;
  program.call<WORD>("BceRegisterApp", 0);
  if (program.call("BceOpen", 0, kPrinter, 0) || program.call("BceStartDoc", kPrinter, 0, "long") ||
      program.call("BceWrite", 0, kPrinter, 0, "Hello", &count, 0))
    return 1;
  puts("prints");
  Sleep(INFINITE);
  return 0;
}

TEST_F(UsbProgramStory, TalksWithThePrinter) {
  begin();
  BYTE reply[64];
  DWORD length = sizeof reply;
  EXPECT_EQ(bce("BceSendBidi", 0, kPrinter, 0, 165, reply, &length, nullptr, 0), 0);
  EXPECT_EQ(std::string(reinterpret_cast<char*>(reply), length), "\x80\x01\x02");
  length = sizeof reply;
  EXPECT_EQ(bce("BceSendBidi", 0, kPrinter, 0, 170, reply, &length, "\xA5\0\3\x50\xE0\x80", 6), 0);
  EXPECT_EQ(std::string(reinterpret_cast<char*>(reply), length), std::string("\xA5\0\5\x40\xE0\x80\1\2", 8));

  platform::Program other = computer().start("busyprogram");
  other.waitForOutput("prints");
  length = sizeof reply;
  EXPECT_EQ(bce("BceSendBidi", 0, kPrinter, 0, 165, reply, &length, nullptr, 0), -27);

  sent();
  size_t before = readLegacyLog().size();
  EXPECT_EQ(bce("BceSendBidiLM", 0, kPrinter, 0, 14, reply, &length, nullptr, 0), -15);
  Lines lines = readLegacyLog();
  lines.erase(lines.begin(), lines.begin() + static_cast<ptrdiff_t>(before));
  EXPECT_THAT(lines, ElementsAre("LegacyClient              +BceSendBidiLM",
                                 "LegacyClient               +BceSendBidi() handle=8193  function=e",
                                 "LegacyClient               -BceSendBidi() handle=8193  function=e",
                                 "LegacyClient              -BceSendBidiLM rc=-15"));
  EXPECT_THAT(sent(), IsEmpty());
  bce("BceUnregisterApp", 0);
}

class NetworkProgramStory : public OldProgramStory {
protected:
  NetworkProgramStory() {
    set("Runtime", "DefaultModelId", 0x12AB3456);
    device_.waitForOutput("on, at");
    start("ZEZ1");
  }

  /// Which alerts the printer is asked for, and when it is left.
  static std::string heard() {
    std::ifstream file(computer().file("C:\\zez1dev\\0200001A2B3C\\bytes.txt"));
    std::string all;
    for (std::string line; std::getline(file, line);) {
      if (line.find(" < 5A 45 5A 31 00 ") == line.npos) continue;
      if (size_t at = line.find("A5 00 06 50 E0 73 01 01 "); at != line.npos)
        all += line.substr(at + 24, 2) + " ";
      if (line.find(" < 5A 45 5A 31 00 04") != line.npos) all += "close ";
    }
    return all;
  }

  platform::Program device_ =
      computer().start("zez1dev " + computer().address(50) + ",0200001A2B3C,DEMO,12AB3456");
};

TEST_F(NetworkProgramStory, IsToldThatAPrinterIsBack) {
  constexpr DWORD kDevice = 0x4001;
  begin();
  const std::string name = "Vorn_X100_Series_1a2b3c";
  EXPECT_EQ(findPort(name.c_str(), 512), std::string("\x02\0\0\x1A\x2B\x3C", 6) + name +
                                             std::string(57, '\0') +
                                             std::string("\x01\x40\x08\0\0\0\0\x02\0\0\0\0\x01\0\0", 15));
  DWORD mask = 0x400000;
  for (int times = 0; times < 2; ++times)
    EXPECT_EQ(bce("BceCaptureAlerts", 0, kDevice, &mask, program_->getWindow(), 0), 0);
  EXPECT_EQ(heard(), "10 ");
  EXPECT_EQ(bce("BceReleaseAlerts", 0, kDevice, 0), 0);
  EXPECT_EQ(heard(), "10 ");

  device_.order("off");
  computer().setClockSpeed(10);
  Sleep(25000);
  device_.order("on");
  EXPECT_EQ(OldProgram::takeMessage(), (Message{0x5F4, kDevice}));
  Sleep(10000);
  computer().setClockSpeed(1);
  EXPECT_THAT(program_->takeMessages(), IsEmpty());
  char alert[3] = {};
  WORD size = 2;
  EXPECT_EQ(bce("BceQueryAlerts", 0, 0, 0, 0, alert, &size), 3);
  EXPECT_EQ(size, 3);
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(bce("BceQueryAlerts", 0, 0, 0, 0, alert, &size), 0);
    EXPECT_EQ(std::string(alert, 3), std::string("\1\0\0", 3));
  }
  std::string before = heard();
  EXPECT_EQ(bce("BceReleaseAlerts", 0, kDevice, 0), 0);
  EXPECT_EQ(heard().substr(before.size()), "00 close ");
  EXPECT_EQ(bce("BceReleaseAlerts", 0, kDevice, 0), -8);
  bce("BceUnregisterApp", 0);
}

/// It never says that it ends.
TEST_PROGRAM(untidyprogram) {
  OldProgram program;
  DWORD mask = 0x400000;
  if (program.call("BcePing", 0) != 1 || program.call("BceOpen", 0, kPrinter, 0) != 1) return 1;
  program.call<WORD>("BceRegisterApp", 0);
  if (program.call("BceCaptureAlerts", 0, kPrinter, &mask, program.getWindow(), 0)) return 2;
  program.freeLibrary();
  puts("has freed the library");
  return OldProgram::takeMessage() == OldProgram::Message{0x5F4, kPrinter} ? 0 : 3;
}

TEST_F(UsbProgramStory, MayBeUntidy) {
  platform::Program program = computer().start("untidyprogram");
  program.waitForOutput("has freed the library");
  device_.order("send printer A5 00 05 40 FF 01 00 00");
  EXPECT_EQ(program.wait(), 0u);
}

TEST_F(UsbProgramStory, ComesAndGoesUnderAlerts) {
  Thread alerts([&](ThreadRun& run) -> DWORD {
    while (!run.isStopping()) device_.order("send printer A5 00 05 40 FF 01 00 00");
    return 0;
  });
  alerts.start();
  DWORD mask = 0x400000;
  const int rounds = getenv("TEST_LONG") ? 200 : 10;
  for (int round = 0; round < rounds; ++round) {
    begin();
    ASSERT_EQ(bce("BceCaptureAlerts", 0, kPrinter, &mask, program_->getWindow(), 0), 0) << round;
    ASSERT_EQ(bce("BceReleaseAlerts", 0, kPrinter, 0), 0) << round;
    bce("BceUnregisterApp", 0);
  }
  alerts.requestStop();
  EXPECT_TRUE(alerts.join(60000));
  program_.reset();
  EXPECT_FALSE(GetModuleHandleA("VR__comm.dll"));
}

/// How they were written: a letter, its way through the printer, and what the printer says afterwards.
TEST_PROGRAM(statuswindow) {
  static OldProgram program;
  static DWORD printer = 0;
  program.call<WORD>("BceRegisterApp", 0);
  bce::PortCallback* choose = [](const bce::PortRecord* port) {
    printf("found %s\n", port->name);
    printer = port->device;
  };
  program.call("BceEnumSpecificPort", 0, bce::kAnyPort, "USB001", choose);

  DWORD mask = 0x400000, count = kLetterSize, length = 0;
  BYTE bytes[1000];
  program.call("BceOpen", 0, printer, 0);
  program.call("BceCaptureAlerts", 0, printer, &mask, program.getWindow(), 0);
  program.call("BceSetJobControlMode", 0, printer, 2, 0);
  program.call("BceStartDoc", printer, bce::kUsbPort, "a letter");
  program.call("BceWrite", 0, printer, bce::kUsbPort, kLetter, &count, 0);
  program.call("BceEndDoc", printer, bce::kUsbPort);
  if (program.call("BceGetCache", 0, printer, bytes, sizeof bytes, &length) == 0)
    printf("cache of %u bytes\n", length);

  for (bool isOver = false; !isOver;) {
    OldProgram::Message message = OldProgram::takeMessage();
    WORD size = sizeof bytes;
    switch (message.message) {
      case bce::kPrinterStatus:
        printf("status %u\n", static_cast<unsigned>(message.wParam >> 16));
        break;
      case bce::kTrueEndOfJob:
        puts("printed");
        break;
      case bce::kDsa:
        program.call("BceQueryAlerts", 0, message.wParam >> 16, 0, 0, bytes, &size);
        printf("switched on again: %02x %02x %02x\n", bytes[0], bytes[1], bytes[2]);
        isOver = true;
    }
  }
  program.call("BceReleaseAlerts", 0, printer, 0);
  program.call("BceClose", 0, printer);
  program.call("BceUnregisterApp", 0);
  return 0;
}

TEST_F(UsbProgramStory, ShowsWhatThePrinterDoes) {
  platform::Program program = computer().start("statuswindow");
  program.waitForOutput("status 0");
  device_.order("power on");
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_EQ(program.output(),
            "found USB001\ncache of 33 bytes\nstatus 1\nprinted\nstatus 0\nswitched on again: 01 00 00\n");
}

}  // namespace
}  // namespace kiv
