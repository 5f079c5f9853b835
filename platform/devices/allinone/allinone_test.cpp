#include <gtest/gtest.h>
#include <windows.h>

#include <fstream>

#include "platform/computer/Bytes.h"
#include "platform/computer/Computer.h"
#include "platform/devices/usb/TestDevice.h"

using platform::bytesOf;
using platform::Computer;
using platform::Program;
using namespace std::string_literals;

namespace {

std::string contentOf(const std::string& name) {
  return Computer::own().read("C:\\allinone\\AB12\\" + name);
}

/// An open pipe of the device.
class Pipe {
public:
  explicit Pipe(const char* path) : file_(platform::open(path)) {
    EXPECT_NE(file_, INVALID_HANDLE_VALUE) << path;
  }
  ~Pipe() { CloseHandle(file_); }
  Pipe(const Pipe&) = delete;

  /// The code with which it ends.
  DWORD write(const std::string& data) {
    DWORD count = 0;
    BOOL worked = WriteFile(file_, data.data(), static_cast<DWORD>(data.size()), &count, nullptr);
    return worked && count == data.size() ? ERROR_SUCCESS : GetLastError();
  }
  std::string read() {
    std::string data(4096, '?');
    DWORD count = 0;
    if (!ReadFile(file_, data.data(), static_cast<DWORD>(data.size()), &count, nullptr))
      return "ended with " + std::to_string(GetLastError());
    return data.substr(0, count);
  }

private:
  HANDLE file_;
};

struct AllInOne : testing::Test {
  Program device;

  explicit AllInOne(const std::string& options = "") : device(Computer::own().start("allinone" + options)) {
    device.waitForOutput("plugged into port");
  }
  uint32_t quit() {
    device.tell("quit");
    return device.wait();
  }
};

/// One of its functions, by the pipes that lead there and back.
struct Conversation : AllInOne {
  Pipe out, in;

  Conversation(const char* there, const char* back, const char* options = "")
      : AllInOne(options), out(there), in(back) {}
  std::string ask(std::string_view packet) {
    EXPECT_EQ(out.write(bytesOf(packet)), 0);
    return in.read();
  }
};
struct PrinterOfIt : Conversation {
  explicit PrinterOfIt(const char* options = "")
      : Conversation("\\\\?\\prn1\\PIPE00", "\\\\?\\prn1\\PIPE01", options) {}
};
struct BpdPrinterOfIt : PrinterOfIt {
  BpdPrinterOfIt() : PrinterOfIt(" --family bpd") {}
};
struct CpdScannerOfIt : Conversation {
  CpdScannerOfIt() : Conversation("\\\\?\\scan1\\0", "\\\\?\\scan1\\1") {}
};

/// The one that speaks in texts; each of them is a block.
struct BpdScannerOfIt : Conversation {
  Pipe image{"\\\\?\\scan1"};
  int number = 37000;

  BpdScannerOfIt() : Conversation("\\\\?\\scan1\\0", "\\\\?\\scan1\\1", " --family bpd") {}

  static std::string block(char type, const std::string& payload = "") {
    return type + "\0\0\0\0\0"s + static_cast<char>(payload.size() >> 8) + static_cast<char>(payload.size()) +
           payload;
  }
  /// What stands in the answer's element.
  std::string ask(const std::string& kind, const std::string& arguments) {
    std::string id = std::to_string(number++);
    std::string text = "<?xml version=\"1.0\"?>\r\n<method name=\"" + kind + "\" requestID=\"" + id +
                       "\">\r\n" + arguments + "</method>\r\n";
    EXPECT_EQ(out.write(block('\xCC', text)), 0);
    std::string answer = in.read();
    EXPECT_NE(answer.find(" requestID=\"" + id + "\">"), std::string::npos) << answer;
    return textIn(answer);
  }
  std::string call(const std::string& object, const std::string& method) {
    return ask("callMethod", argument("objName", object) + argument("method", method) +
                                 "  <arg name=\"params\">\r\n  <ListElem>\r\n  </ListElem>\r\n</arg>\r\n");
  }
  std::string observe(const std::string& object, const std::string& event, const std::string& observer) {
    return ask("addObserver",
               argument("objName", object) + argument("event", event) + argument("observer", observer));
  }

  static std::string argument(const std::string& name, const std::string& value) {
    return "  <arg name=\"" + name + "\">" + value + "</arg>\r\n";
  }
  /// The last element's.
  static std::string textIn(const std::string& message) {
    size_t begin = 0;
    for (const std::string tag : {"<StringElem>", "<IntegerElem>"})
      if (size_t found = message.rfind(tag); found != std::string::npos)
        begin = std::max(begin, found + tag.size());
    return message.substr(begin, message.find('<', begin) - begin);
  }
};

const std::string kEnd = bytesOf("1B 2A 82 00 00 00 00 AC");

}  // namespace

TEST_F(PrinterOfIt, AnswersEachPacket) {
  const struct {
    const char* request;
    std::string answer;
  } kPackets[] = {
      {"A5 00 07 50 E0 81 00 02 00 16", bytesOf("A5 00 0E 40 E0 81 00 02 00 16 06") + "AB12  "},
      {"A5 00 0C 50 03 04 52 65 61 64 42 72 65 61 6B", bytesOf("A5 00 0C 50 03 04") + "ReadBreak"},
      {"A5 00 05 50 E0 81 00 FF", bytesOf("A5 00 26 40 E0 81 00 F0 00*7 00 11 01 00 00 12 02 00 00 "
                                          "00 20 0E 02 64 64 64 64 FF FF FF 50 30 00 00 00 00")},
      {"A5 00 05 50 E0 E1 03 01", bytesOf("A5 00 05 40 E0 E1 03 01")},
      {"A5 00 0F 50 E0 73 07 08 00 01 07 00 00 00 00 00 01 00",
       bytesOf("A5 00 0F 40 E0 73 07 08 00 01 07 00 00 00 00 00 01 00")},
      {"A5 00 0D 50 E0 84 00 01 1F 9F 01 02 03 04 05 06",
       bytesOf("A5 00 0D 40 E0 84 00 01 1F 9F 01 02 03 04 05 06")},
      {"A5 00 08 50 05 02 00 00 00 00 01", bytesOf("A5 00 17 40 05 02") + std::string(20, '\0')},
  };
  for (auto& packet : kPackets) EXPECT_EQ(ask(packet.request), packet.answer) << packet.request;

  std::string summary = ask("A5 00 03 50 01 00");
  ASSERT_GT(summary.size(), 42u);
  EXPECT_EQ(summary.substr(29, 2), bytesOf("10 00"));
  size_t second = 40 + summary[39], serialNumber = second + 2 + summary[second];
  EXPECT_EQ(summary.substr(serialNumber), "AB12\0"s);
  EXPECT_EQ(quit(), 0);
}

TEST_F(PrinterOfIt, WritesAJobIntoAFileAndEveryByteIntoAnother) {
  EXPECT_EQ(ask("A5 00 06 50 05 00 00 00 00"), bytesOf("A5 00 06 40 05 00 00 00 01"));
  const std::string page = "\xA5\x01\x02\x50 is no packet" + std::string(10000, 'A');
  EXPECT_EQ(out.write(page), 0);
  EXPECT_EQ(out.write(std::string(20000, '\0')), 0);
  in.read();
  EXPECT_EQ(out.write("more" + kEnd), 0);
  EXPECT_EQ(ask("A5 00 06 50 05 01 00 00 01"), bytesOf("A5 00 03 40 05 01"));
  device.waitForOutput("printer: job 1: 30029 bytes");
  EXPECT_EQ(contentOf("document-1.prn"), page + std::string(20000, '\0') + "more" + kEnd);
  EXPECT_NE(contentOf("bytes.txt").find(" printer 0 < A5 00 06 50 05 01 00 00 01\n"), std::string::npos);
  EXPECT_NE(contentOf("bytes.txt").find(" printer 1 > A5 00 03 40 05 01\n"), std::string::npos);
  EXPECT_EQ(quit(), 0);
}

TEST_F(PrinterOfIt, PrintsAlsoWhenTheDiskIsFull) {
  const auto file = Computer::own().file("C:\\allinone\\AB12\\document-1.prn");
  std::filesystem::create_symlink("/dev/full", file);
  ask("A5 00 06 50 05 00 00 00 00");
  EXPECT_EQ(out.write("a page" + kEnd), 0);
  EXPECT_EQ(ask("A5 00 06 50 05 01 00 00 01"), bytesOf("A5 00 03 40 05 01"));
  device.waitForOutput("printer: job 1: 14 bytes, which the disk has no room for\n");
  EXPECT_FALSE(std::filesystem::is_symlink(file)) << "half a document is no use";
  EXPECT_EQ(quit(), 0);
}

TEST_F(PrinterOfIt, AcknowledgesAJobThatIsGivenUp) {
  ask("A5 00 06 50 05 00 00 00 00");
  EXPECT_EQ(out.write("half a page"), 0);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(out.write(std::string(4096, '\0')), 0);
  EXPECT_EQ(in.read(), bytesOf("A5 00 09 40 F0 73 01 01 08 01 08 00"));
  ask("A5 00 06 50 05 01 00 00 01");
  device.waitForOutput("pushed out with zeros");
  EXPECT_EQ(contentOf("document-1.prn"), "half a page");
  EXPECT_EQ(quit(), 0);
}

/// It acknowledges zeros in the middle, too. Who hears of it late takes that for the answer to his first block.
TEST_F(PrinterOfIt, LeavesOutTheZerosOfAHostThatStopsEarly) {
  const std::string begin = "half a page" + std::string(20000, '\0');
  ask("A5 00 06 50 05 00 00 00 00");
  for (const std::string& piece : {begin, "the end"s, std::string(4096, '\0')})
    EXPECT_EQ(out.write(piece), 0);
  EXPECT_EQ(in.read(), bytesOf("A5 00 09 40 F0 73 01 01 08 01 08 00"));
  ask("A5 00 06 50 05 01 00 00 01");
  device.waitForOutput("20018 bytes");
  EXPECT_TRUE(contentOf("document-1.prn") == begin + "the end");
  EXPECT_EQ(quit(), 0);
}

TEST_F(BpdPrinterOfIt, KeepsTheZerosAtTheEnd) {
  ask("A5 00 06 50 05 00 00 00 00");
  EXPECT_EQ(out.write("a page" + std::string(20000, '\0')), 0);
  EXPECT_EQ(ask("A5 00 06 50 05 01 00 00 01"), bytesOf("A5 00 03 40 05 01"));
  device.waitForOutput("20006 bytes");
  EXPECT_EQ(quit(), 0);
}

TEST_F(PrinterOfIt, ReportsWhatAHostDoesWrong) {
  const struct {
    const char* packet;
    const char* answer;
    const char* failure;
  } kMistakes[] = {
      {"A5 00 07 50 05 00 00 00 00", "A5 00 02 80 05", "its length is wrong"},
      {"A5 00 03 50 05 07", "A5 00 02 80 05", "there is no such packet"},
      {"A5 00 06 50 05 01 00 00 05", "A5 00 02 80 05", "job 5 is not the last one"},
      {"A5 00 08 50 E0 02 00 01 02 41 00", "A5 00 02 80 E0", "that job does not run"},
  };
  for (auto& mistake : kMistakes) {
    EXPECT_EQ(ask(mistake.packet), bytesOf(mistake.answer)) << mistake.packet;
    device.waitForOutput("FAILURE printer: "s + mistake.failure);
  }
  EXPECT_EQ(out.write("a page"), 0);
  device.waitForOutput("FAILURE printer: data outside a job");
  ask("A5 00 06 50 05 00 00 00 00");
  EXPECT_EQ(out.write("half a page"), 0);
  ask("A5 00 06 50 05 01 00 00 01");
  device.waitForOutput("without the end that a document has");
  EXPECT_EQ(quit(), 1);
}

TEST_F(PrinterOfIt, WantsRefusedDataAgain) {
  const std::string packet = bytesOf("A5 00 06 10 00") + "page";
  ask("A5 00 06 50 05 00 00 00 00");
  device.tell("reject");
  device.tell("send printer 'ready'");
  EXPECT_EQ(in.read(), "ready");
  EXPECT_EQ(out.write(packet), 0);
  EXPECT_EQ(in.read(), bytesOf("A5 00 02 80 00"));
  EXPECT_EQ(out.write(packet), 0);
  EXPECT_EQ(in.read(), bytesOf("A5 00 02 00 00"));
  EXPECT_EQ(contentOf("document-1.prn"), "page");
}

TEST_F(PrinterOfIt, SpoilsTheNextAnswerAsToldTo) {
  const std::string kQuestion = "A5 00 07 50 E0 81 00 02 00 16";
  const std::string answer = ask(kQuestion);
  auto tell = [&](const char* fault) {
    device.tell(fault);
    device.tell("send printer 'ready'");
    EXPECT_EQ(in.read(), "ready");
  };
  tell("tear 3");
  EXPECT_EQ(ask(kQuestion), answer.substr(0, 3));
  EXPECT_EQ(in.read(), answer.substr(3));

  tell("drop");
  EXPECT_EQ(out.write(bytesOf(kQuestion)), 0);
  EXPECT_EQ(ask("A5 00 05 50 E0 E1 03 01"), bytesOf("A5 00 05 40 E0 E1 03 01"));

  tell("delay 300");
  auto before = std::chrono::steady_clock::now();
  EXPECT_EQ(ask(kQuestion), answer);
  EXPECT_GE(std::chrono::steady_clock::now() - before, std::chrono::milliseconds(300));

  tell("reject 2");
  for (int i = 0; i < 2; ++i) EXPECT_EQ(ask(kQuestion), bytesOf("A5 00 02 80 E0"));
  EXPECT_EQ(ask(kQuestion), answer);
}

TEST_F(PrinterOfIt, AsksForPatienceWhileItIsBusy) {
  device.tell("busy");
  device.tell("send printer 'ready'");
  EXPECT_EQ(in.read(), "ready");
  EXPECT_EQ(ask("A5 00 08 50 05 02 00 00 00 00 01"), bytesOf("A5 00 08 40 05 02 00 00 00 00 00"));
  EXPECT_EQ(ask("A5 00 05 50 E0 E1 03 00"), bytesOf("A5 00 05 40 FF 80 00 00"));
  device.tell("ready");
  std::string answer;
  while ((answer = in.read()) == bytesOf("A5 00 05 40 FF 80 00 00")) continue;
  EXPECT_EQ(answer, bytesOf("A5 00 05 40 E0 E1 03 00"));
}

TEST_F(PrinterOfIt, PulledPlugEndsAWriteAndTheJobGoesOnUnderAnotherPath) {
  ask("A5 00 06 50 05 00 00 00 00");
  device.tell("paper out");
  device.tell("send printer 'ready'");
  EXPECT_EQ(in.read(), "ready");
  device.tell("unplug");
  EXPECT_EQ(out.write("lost"), ERROR_GEN_FAILURE);
  device.waitForOutput("unplugged");
  device.tell("move path 1b");
  device.tell("paper in");
  device.waitForOutput("\\\\?\\prn1b");
  EXPECT_EQ(Pipe("\\\\?\\prn1b\\PIPE00").write("page" + kEnd), 0);
  Pipe replies("\\\\?\\prn1b\\PIPE01");
  EXPECT_EQ(Pipe("\\\\?\\prn1b").write(bytesOf("A5 00 06 50 05 01 00 00 01")), 0);
  EXPECT_EQ(replies.read(), bytesOf("A5 00 03 40 05 01"));
  EXPECT_EQ(contentOf("document-1.prn"), "page" + kEnd);
  EXPECT_EQ(quit(), 0);
}

TEST_F(PrinterOfIt, ButtonReachesThePanelAndWhoHasAskedForIt) {
  Pipe panel("\\\\?\\hid1");
  device.tell("button 02");
  EXPECT_EQ(panel.read(), bytesOf("01 02 00 00 00 00 00 00"));
  EXPECT_EQ(panel.read(), bytesOf("01 01 00 00 00 00 00 00"));
  ask("A5 00 05 50 E0 E1 03 01");
  device.tell("button 04");
  EXPECT_EQ(panel.read(), bytesOf("01 04 00 00 00 00 00 00"));
  EXPECT_EQ(in.read(), bytesOf("A5 00 05 50 F0 E1 00 00"));

  device.tell("power on");
  EXPECT_EQ(in.read(), bytesOf("A5 00 05 40 FF 01 00 00"));
  device.tell("button 02");
  device.tell("send printer 'nothing'");
  EXPECT_EQ(in.read(), "nothing") << "it has forgotten who has asked";
}

TEST_F(PrinterOfIt, TellsOfInkCartridgesAndTrouble) {
  const std::string kQuestion = "A5 00 05 50 E0 81 00 FF",
                    kStatus = "A5 00 15 40 F0 73 01 01 10 01 10 00 00*6 ";
  device.order("ink 50 60");  // nobody is told
  EXPECT_EQ(ask("A5 00 06 50 E0 73 01 01 10"), bytesOf("A5 00 06 40 E0 73 01 01 10"));
  device.order("trouble 80 02");
  EXPECT_EQ(in.read(), bytesOf(kStatus + "00 00*3 80 02"));
  device.order("cartridge 2 71");
  EXPECT_EQ(in.read(), bytesOf(kStatus + "00 00*3 80 02"));
  EXPECT_TRUE(
      ask(kQuestion).ends_with(bytesOf("00 12 02 80 02 00 20 0E 02 FF 3C 64 64 64 64 64 50 71 00 01 00 00")));
  ask("A5 00 03 50 E0 A0");

  ask("A5 00 06 50 05 00 00 00 00");
  EXPECT_EQ(out.write(std::string(1'000'001, 'x') + kEnd), 0);
  device.order("paper out");
  EXPECT_EQ(in.read(), bytesOf(kStatus + "01 00*3 80 01"));
  device.order("paper in");
  EXPECT_EQ(in.read(), bytesOf(kStatus + "01 00*3 00 00"));
  ask("A5 00 06 50 05 01 00 00 01");
  EXPECT_TRUE(ask(kQuestion).ends_with(bytesOf("00 20 0E 02 FF 3A 62 62 62 62 62 50 71 00 00 00 00")));
  for (const char* wrong :
       {"ink 101", "ink 1 2 3 4 5 6 7 8", "cartridge 3 30", "cartridge 1 black", "trouble 80"}) {
    device.tell(wrong);
    device.waitForOutput(wrong + ": "s);
  }
  EXPECT_EQ(quit(), 0);
}

TEST_F(CpdScannerOfIt, AnswersEachCommand) {
  const struct {
    const char* request;
    const char* answer;
  } kCommands[] = {
      {"1B 53 44 2C 01 00 00 00", "1B 53 53 00 00 00 00 00"},
      {"1B 44 50 53 00 00 02 00 01 02", "1B 53 53 00 00 00 00 00"},
      {"1B 53 56 00 00 00 00 00", "1B 73 76 04 00 00 00 00 31 2E 30 30"},
      {"1B 46 02 00 00 00 00 00", "1B 46 02 00 00 00 00 00"},
      {"1B 43 50 47 00 00 00 00", "1B 63 64 02 00 00 00 00 00 00"},
      {"1B 44 50 47 00 00 00 00", "1B 64 70 67 00 00 02 00 00 00"},
  };
  for (auto& command : kCommands) EXPECT_EQ(ask(command.request), bytesOf(command.answer)) << command.request;
  for (const char* wrong : {"1B 53 47 01 00 00 00 00", "1B 53 47", "1B 44 50 53 00 00 03 00 01 02", "53"})
    EXPECT_EQ(out.write(bytesOf(wrong)), 0);
  device.waitForOutput("no such command: 1B 53 47 01 00 00 00 00\n");
  device.waitForOutput("no such command: 1B 53 47\n");
  device.waitForOutput("shorter than it says: 1B 44 50 53 00 00 03 00 01 02\n");
  device.waitForOutput("no such command: 53\n");
  EXPECT_EQ(quit(), 1);
}

TEST_F(CpdScannerOfIt, ScansAFileAndCanBeCancelled) {
  const std::string picture = std::string(4000, 'a') + std::string(4000, 'b') + "end";
  std::ofstream(Computer::own().file("C:\\page.raw"), std::ios::binary) << picture;
  device.tell("scan C:\\page.raw");
  device.waitForOutput("8003 bytes lie on the glass");
  EXPECT_EQ(ask("1B 53 47 00 00 00 00 00"), bytesOf("1B 73 64 A0 0F 00 00 00") + std::string(4000, 'a'));
  EXPECT_EQ(in.read(), bytesOf("1B 73 64 A0 0F 00 00 00") + std::string(4000, 'b'));
  EXPECT_EQ(in.read(), bytesOf("1B 73 64 03 00 00 00 00") + "end");
  EXPECT_EQ(in.read(), bytesOf("1B 53 53 00 00 00 00 00"));

  EXPECT_EQ(ask("1B 53 47 00 00 00 00 00").size(), 4008);
  EXPECT_EQ(ask("1B 53 41 00 00 00 00 00"), bytesOf("1B 53 53 00 00 00 00 00"));
  device.waitForOutput("scanner: cancelled\n");
  EXPECT_EQ(quit(), 0);
}

TEST_F(BpdScannerOfIt, ScansAFileInHostMode) {
  std::ofstream(Computer::own().file("C:\\page.raw"), std::ios::binary) << "image";
  device.tell("scan C:\\page.raw");
  device.waitForOutput("lie on the glass");
  EXPECT_EQ(observe("system", "systemUpdate", "Observer_System"), "0");
  EXPECT_EQ(call("system", "enterHostUSBSendMode"), "0");
  EXPECT_EQ(textIn(in.read()), "Enter HostSend OK");
  EXPECT_EQ(call("jobFactory", "create"), "job1");
  EXPECT_EQ(observe("job1", "stateChanged", "8593_Observer"), "0");
  EXPECT_EQ(call("job1", "start"), "0");
  for (auto& expected : {block('\xAA'), block('\xBB'), block('\xDD', "image"), block('\xEE'), block('\xFF')})
    EXPECT_EQ(image.read(), expected);
  std::string event = in.read();
  EXPECT_NE(event.find("<arg name=\"observer\">8593_Observer</arg>"), std::string::npos) << event;
  EXPECT_EQ(textIn(event), "Complete");
  EXPECT_EQ(call("system", "exitHostUSBSendMode"), "0");
  EXPECT_EQ(textIn(in.read()), "HostSend Exited");
  EXPECT_EQ(quit(), 0);
}

TEST_F(BpdScannerOfIt, RefusesWhatItIsToldToAndReportsWhatIsNoRequest) {
  device.tell("reject");
  device.tell("send scanner 'ready'");
  EXPECT_EQ(in.read(), "ready");
  EXPECT_EQ(call("system", "enterHostUSBSendMode"), "-1");
  EXPECT_EQ(call("", "start"), "there is no such object");
  EXPECT_EQ(out.write(block('\xCC', "<?xml version=\"1.0\"?>\n<method/>")), 0);
  device.waitForOutput("FAILURE scanner: that is no request");
  EXPECT_EQ(out.write(block('\xCC', "12345") + "6"), 0);
  device.waitForOutput(
      "FAILURE scanner: that is no block, or its length is wrong: CC 00 00 00 00 00 00 05 31");
  EXPECT_EQ(quit(), 1);
}

TEST(AllInOneProgram, ExplainsItselfAndRefusesNonsense) {
  Program help = Computer::own().start("allinone --help");
  EXPECT_EQ(help.wait(), 0);
  EXPECT_NE(help.output().find("--id1284"), std::string::npos);
  for (const char* wrong : {"--port", "--port one", "--family xyz", "--vid 12345", "print"})
    EXPECT_EQ(Computer::own().start("allinone "s + wrong).wait(), 2) << wrong;
}
