// Documents go from the spooler to the device, and nothing of them is lost or comes twice.

#include <winspool.h>
#include <winuser.h>

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

const std::string kLetter = "\x1B@Hello\f\x1B*\x82" + std::string(4, '\0') + "\xAC";

TEST_F(PrintStory, ADocumentReachesTheDevice) {
  plugIn();
  std::string said = spool("print Office " + write("letter.prn", kLetter) + " --wait");
  EXPECT_EQ(getDocument(1), kLetter) << said << spool("jobs") << device_->output();
}

const std::string kReadBreak = "A5 00 0C 50 03 04 52 65 61 64 42 72 65 61 6B";
const std::string kStart = "A5 00 06 50 05 00 00 00 00", kCompleted = "A5 00 08 50 05 02 00 00 00 00 01";

/// All that the device was sent, as lines of hexadecimal bytes.
std::vector<std::string> getSent() {
  std::ifstream file(platform::Computer::own().file("C:\\allinone\\AB12\\bytes.txt"));
  std::vector<std::string> sent;
  for (std::string line; std::getline(file, line);)
    if (size_t at = line.find(" printer 0 < "); at != line.npos) sent.push_back(line.substr(at + 13));
  return sent;
}

/// Nobody asks the device for its serial number, so all that it gets belongs to documents. Its first job is 7.
class WireStory : public PrintStory {
protected:
  WireStory() {
    RegistryKey(kProduct + "Usb1\\Settings", true)
        .setValue("Usb1DevelopmentCpdSerialNumber", std::string("S1"));
    plugIn();
    device_->order("job 7");
  }
  static void waitForLine(const std::string& text) {
    for (int look = 0; std::ranges::count(readLog(), text) == 0; ++look) {
      ASSERT_LT(look, 600) << text;
      computer().jumpClock(std::chrono::seconds(1));
      Sleep(50);
    }
  }
};

const std::string kLetterBytes = "1B 40 48 65 6C 6C 6F 0C 1B 2A 82 00 00 00 00 AC";

TEST_F(WireStory, EveryByteIsExpected) {
  log("PrintMonitor", 2);
  EXPECT_THAT(spool("print Office " + write("letter.prn", kLetter) + " --wait"), EndsWith("printed\n"));
  EXPECT_THAT(getSent(),
              ElementsAre(kStart, kLetterBytes, "A5 00 06 50 05 01 00 00 07", kCompleted, kReadBreak));
  EXPECT_THAT(readLog(), Contains("+writePort()  handle=8193  dataSize=16"));
  EXPECT_THAT(readLog(),
              Contains("-writePort()  handle=8193  dataSize=16 rc=TRUE, errorCode=0  bytesWritten=16"));
}

/// The printer's user interface library is asked for, and what is no text is refused.
TEST_F(PrintStory, TheMonitorAnswersCommands) {
  HANDLE monitor;
  std::u16string object = u",XcvMonitor Vorn X100 Series Port";
  PRINTER_DEFAULTSW administer = {nullptr, nullptr, SERVER_ACCESS_ADMINISTER};
  ASSERT_TRUE(OpenPrinterW(object.data(), &monitor, &administer)) << GetLastError() << spool("monitors");
  std::u16string answer(13, u'?');
  DWORD needed = 0, status = 1;
  auto ask = [&](const char16_t* command, std::string input, DWORD size) {
    EXPECT_TRUE(XcvDataW(monitor, command, reinterpret_cast<LPBYTE>(input.data()),
                         static_cast<DWORD>(input.size()), reinterpret_cast<LPBYTE>(answer.data()), size,
                         &needed, &status));
    return status;
  };
  EXPECT_EQ(ask(u"MonitorUI", "", 2), 122u);
  EXPECT_EQ(needed, 26u);
  EXPECT_EQ(ask(u"MonitorUI", "", 26), 0u);
  EXPECT_EQ(answer, std::u16string(u"vr__ruzi.dll", 13));
  EXPECT_EQ(ask(u"monitorui", "", 26), 87u);
  EXPECT_EQ(ask(u"AddPort", std::string("a\0<\0b\0\0\0", 8), 0), 87u);
  EXPECT_EQ(ask(u"AddPort", std::string(145, 'A'), 0), 87u);
  EXPECT_EQ(ask(u"AddPort", std::string(400, 'A'), 0), 87u);
  EXPECT_EQ(ask(u"ValidatePortName",
                std::string("L\0P\0T\0"
                            "9\0\0\0",
                            10),
                0),
            0u);
  ClosePrinter(monitor);
}

/// Documents are kept in the queue until the printer says that their last page is out.
TEST_F(WireStory, TheQueueWaitsForTheLastPage) {
  for (const char* category : {"PrintMonitor", "ComClient", "COMServer"}) log(category, 10);
  set("Settings", "TeojInterval", 10);
  spooler_->kill();
  spooler_.emplace(startSpooler());
  askForTrueEnd();
  device_->order("linger 3");

  spool("print Office " + write("first.prn", kLetter));
  EXPECT_THAT(spool("print Office " + write("second.prn", kLetter) + " --wait"), EndsWith("printed\n"));
  waitForLine("KivSystem::monitor() unloading system module");  // so nothing is open
  EXPECT_THAT(spool("jobs"), Not(HasSubstr("sent"))) << "both are done";

  std::vector<std::string> sent = getSent(), expected, lines = readLog();
  std::erase(sent, kReadBreak);
  for (const char* end : {"A5 00 06 50 05 01 00 00 07", "A5 00 06 50 05 01 00 00 08"})
    expected.insert(expected.end(),
                    {kStart, kLetterBytes, end, kCompleted, kCompleted, kCompleted, kCompleted});
  EXPECT_EQ(sent, expected);
  EXPECT_THAT(lines, Contains(EndsWith("category=1 id=8 notification=\"0100\"")));
  EXPECT_EQ(
      std::ranges::count(lines, "::teojNotificationCallback() ::SetJob(LAST_PAGE_EJECTED) was successful"),
      2);
  EXPECT_THAT(lines, Not(Contains(HasSubstr("endDocPort() ::SetJob"))));
}

/// In a large photo there are blocks that begin as the printer's packets do, and long runs of zeros.
TEST_F(PrintStory, AnyBytesAreADocument) {
  plugIn("--bytes no");
  std::string document;
  for (const char* begin : {"\xA5\1\2\x50\5", "\xA5\x0F\xFD\x50\1", "", "", "", "", ""})
    document += std::string(begin) + std::string(4096 - strlen(begin), '\0');
  document += "the end";
  EXPECT_THAT(spool("print Office " + write("photo.jpg", document) + " --wait"), EndsWith("printed\n"));
  EXPECT_TRUE(getDocument(1) == document) << device_->output();
}

/// Before the computer sleeps or is switched off, its printers are; those of the network are others' as well.
TEST_F(PrintStory, PrintersSleepWithTheComputer) {
  spooler_->kill();
  set("Settings", "EnablePowerManagement", 1);
  spooler_.emplace(startSpooler());
  plugIn();
  spool("print Office " + write("letter.prn", kLetter) + " --wait");
  auto countSwitchedOff = [] { return std::ranges::count(getSent(), "A5 00 05 40 E0 83 00 02"); };
  run("spool power suspend");
  EXPECT_EQ(countSwitchedOff(), 1);
  EXPECT_EQ(getSent().back(), kReadBreak);
  HWND window = FindWindowA(nullptr, "Power Management Window vr__");
  SendMessageA(window, WM_ENDSESSION, TRUE, static_cast<LPARAM>(ENDSESSION_LOGOFF));
  EXPECT_EQ(countSwitchedOff(), 1) << "the user logs off, the computer stays";
  SendMessageA(window, WM_ENDSESSION, TRUE, 0);
  EXPECT_EQ(countSwitchedOff(), 2);
}

TEST_F(PrintStory, PrintersOnTheNetworkStayAwake) {
  spooler_->kill();
  set("Settings", "EnablePowerManagement", 1);
  spooler_.emplace(startSpooler());
  connectToNetwork();
  EXPECT_THAT(spool("print Office " + write("letter.prn", kLetter) + " --wait"), EndsWith("printed\n"));
  HWND window = FindWindowA(nullptr, "Power Management Window vr__");
  ASSERT_TRUE(window);
  SendMessageA(window, WM_POWERBROADCAST, PBT_APMSUSPEND, 0);
  // The printer would have told of it before it has the next document.
  EXPECT_THAT(spool("print Office " + write("letter.prn", kLetter) + " --wait"), EndsWith("printed\n"));
  EXPECT_THAT(device_->output(), Not(HasSubstr("power off")));
}

TEST_F(PrintStory, LongDocumentsNeedNoMemory) {
  const int megabytes = getenv("TEST_LONG") ? 1024 : 24;
  plugIn("--bytes no");
  auto print = [&](int count) {
    std::string path = write("long.prn", "");
    std::ofstream file(path, std::ios::binary);
    std::string block(1 << 20, '\0');
    for (int i = 0; i < count; ++i) {
      for (size_t at = 0; at < block.size(); ++at) block[at] = static_cast<char>(at * at % 251 + i);
      file << block;
    }
    file << kLetter;
    file.close();
    EXPECT_THAT(spool("print Office " + path + " --wait", std::chrono::minutes(30)), EndsWith("printed\n"));
    return path;
  };
  auto getMost = [&] { return getMemory(spooler_->id(), "VmHWM") + getMemory(getHost(), "VmHWM"); };
  print(2);
  long before = getMost();
  std::string path = print(megabytes);
  [[maybe_unused]] long growth = getMost() - before;
#ifndef HOUSE_SANITIZED  // they keep what was freed
  EXPECT_LT(growth, 16 * 1024) << "KB for the spooler and the host";
#endif

  std::ifstream sent(path, std::ios::binary),
      received(computer().file("C:\\allinone\\AB12\\document-2.prn"), std::ios::binary);
  EXPECT_TRUE(std::equal(std::istreambuf_iterator<char>(sent), {}, std::istreambuf_iterator<char>(received),
                         std::istreambuf_iterator<char>()));
}

#ifndef HOUSE_SANITIZED  // they keep what was freed
/// What is printed on many days leaves nothing behind in the programs that never end.
TEST_F(PrintStory, ManyDocumentsNeedNoMemory) {
  if (!getenv("TEST_LONG")) GTEST_SKIP() << "takes minutes";
  constexpr int kAtOnce = 50;  // fewer than the spooler lists
  plugIn("--bytes no");
  askForTrueEnd();
  const std::string printing =
      "print Office " + write("letter.prn", std::string(1000 - kLetter.size(), 'x') + kLetter);
  auto print = [&](int documents) {
    for (int number = 1; number <= documents; ++number)
      if (number % kAtOnce > 0)
        spool(printing);
      else
        EXPECT_THAT(spool(printing + " --wait"), EndsWith("printed\n"));
  };
  auto getMemory = [](DWORD process) {
    std::ifstream pages("/proc/" + std::to_string(process) + "/statm");
    long all = 0, present = 0, shared = 0;  // those of its program's file are no growth
    pages >> all >> present >> shared;
    return (present - shared) * 4;
  };
  print(200);
  const long host = getMemory(getHost()), spooler = getMemory(spooler_->id());
  print(1200);
  EXPECT_LT(getMemory(getHost()) - host, 150);
  EXPECT_LT(getMemory(spooler_->id()) - spooler, 150);
}
#endif

/// Until the device is known, what is printed on its port belongs to the monitor that has such a port.
TEST_F(PrintStory, AForeignPortBecomesOurs) {
  log("PrintMonitor", 10);
  run("spool port add \"Local Port\" USB001");
  auto print = [](const std::string& name, const std::string& text) {
    EXPECT_THAT(spool("print Office " + write(name, text) + " --wait"), EndsWith("printed\n"));
  };
  auto readFile = [] { return computer().read("C:\\USB001"); };
  print("first.prn", "Dear " + kLetter);
  EXPECT_THAT(readLog(), Contains("Not our Port Monitor"));
  EXPECT_EQ(readFile(), "Dear " + kLetter);
  plugIn();
  print("second.prn", kLetter);
  EXPECT_THAT(readLog(), Contains("It's now our Port"));
  EXPECT_EQ(getDocument(1), kLetter);
  EXPECT_EQ(readFile(), "Dear " + kLetter);
}

}  // namespace
}  // namespace kiv
