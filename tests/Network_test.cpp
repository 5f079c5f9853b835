// People print to a printer on the network as they do to one of their own.

#include "framework/libraries/Firewall.h"
#include "platform/computer/DeafConnections.h"
#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;

class NetworkStory : public PrintStory {
protected:
  NetworkStory() { connectToNetwork(); }

  static std::string getDocument(const std::string& device, int number = 1) {
    return computer().read("C:\\netdev\\" + device + "\\document-" + std::to_string(number) + ".prn");
  }
  static std::string makeDocument(size_t size) {
    std::string text(size, '\0');
    for (size_t i = 0; i < size; ++i) text[i] = static_cast<char>('a' + i * i / 7 % 26);
    return text + "\x1B*\x82" + std::string(4, '\0') + "\xAC";
  }
  void expectStorePrints() {
    const std::string other = makeDocument(50'000);
    EXPECT_THAT(spool("print Store " + write("other.prn", other) + " --wait"), EndsWith("printed\n"));
    EXPECT_EQ(getDocument("0200001A2B3D"), other);
  }
};

TEST_F(NetworkStory, ADocumentReachesThePrinterInTheHall) {
  const std::string letter = makeDocument(200'000);
  EXPECT_THAT(spool("print Office " + write("letter.prn", letter) + " --wait"), EndsWith("printed\n"))
      << device_->output();
  EXPECT_EQ(getDocument("0200001A2B3C"), letter);
  expectStorePrints();
}

TEST_F(NetworkStory, TheCableIsPulledInTheMiddle) {
  const std::string document = makeDocument(3'000'000);
  device_->order("paper out");
  spool("print Office " + write("long.prn", document));
  Sleep(500);
  device_->order("off silent");
  expectStorePrints();
  device_->order("paper in");
  device_->order("on");
  waitForJobs("3000008 of 3000008       printed");
  EXPECT_TRUE(getDocument("0200001A2B3C") == document) << device_->output();
}

// When it goes, the printer has taken more than it could still tell.
TEST_F(NetworkStory, TheCableIsOutForFiveMinutes) {
  const std::string document = makeDocument(3'000'000);
  device_->order("pace 20000 20");
  spool("print Office " + write("long.prn", document));
  device_->waitForOutput("start of a job");
  Sleep(500);
  {
    const platform::DeafConnections cable(getHost());
    Sleep(200);
    device_->order("off silent");
    computer().setClockSpeed(100);
    Sleep(5 * 60'000);
    computer().setClockSpeed(1);
    device_->order("on");
  }
  waitForJobs(" printed\n");
  EXPECT_TRUE(getDocument("0200001A2B3C") == document) << device_->output();
}

/// What it has left half on one printer still waits for that one. The others are free.
TEST_F(NetworkStory, TheSpoolerIsKilledWhileACableIsOut) {
  const std::string document = makeDocument(1'000'000), file = write("long.prn", document);
  for (const char* order : {"1: jam 20000", "2: jam 20000"}) device_->order(order);
  for (const char* printer : {"Office", "Store"}) {
    const size_t earlier = device_->output().size();
    spool(std::string("print ") + printer + " " + file);
    while (device_->output().find("jammed", earlier) == std::string::npos) Sleep(20);
  }
  device_->order("off silent");
  spooler_->kill();
  spooler_.emplace(startSpooler());
  device_->order("2: jam 0");
  waitForJobs(" printed\n");
}

// Behind each sleep the printer has been silent for too long, and the rest goes over a new connection. But it is there,
// and still takes what is on its way over the old one.
TEST_F(NetworkStory, TheComputerSleepsInTheMiddle) {
  const std::string document = makeDocument(50'000'000);
  device_->order("tickles off");
  spool("print Office " + write("half.prn", document));
  device_->waitForOutput("start of a job");
  for (int sleeps = 0; sleeps < 5; ++sleeps) {
    Sleep(50);
    computer().jumpClock(std::chrono::minutes(1));
  }
  waitForJobs(" printed\n");
  EXPECT_TRUE(getDocument("0200001A2B3C") == document) << device_->output();
}

// A status window keeps the connection open, on which the printer answers at last whatever it was asked.
TEST_F(NetworkStory, ADocumentComesBeforeThePaper) {
  constexpr DWORD kOffice = 18433;
  LONG window = 0;
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  ASSERT_EQ(call<api::KivGetClientId>(&window, nullptr), 0);
  ASSERT_EQ(call<api::KivOpenPrinter>(window, kOffice), 0);
  device_->order("paper out");
  const std::string letter = makeDocument(50'000);
  spool("print Office " + write("letter.prn", letter));
  expectToWait(2);
  device_->order("paper in");
  waitForJobs(" printed\n", std::chrono::milliseconds(500));
  EXPECT_EQ(getDocument("0200001A2B3C"), letter);
  EXPECT_EQ(call<api::KivClosePrinter>(window, kOffice), 0);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
}

/// After a power cut a router gives addresses anew. What is for the office is for nobody in the store.
class OtherAddressStory : public NetworkStory {
protected:
  /// The last one has the address that Office had.
  void powerCut(const std::vector<std::string>& devices) {
    std::string command = "netdev";
    for (int last = 20 + static_cast<int>(devices.size()); const std::string& device : devices)
      command += ' ' + computer().address(--last) + ',' + device + ",1,12AB3456";
    replaceDevice(command);
    device_->waitForOutput("on, at " + computer().address(20));
  }
  const std::string letter_ = makeDocument(1000), file_ = write("letter.prn", letter_);
};

TEST_F(OtherAddressStory, TwoPrintersHaveEachOthers) {
  powerCut({"0200001A2B3C", "0200001A2B3D"});
  EXPECT_THAT(spool("print Office " + file_ + " --wait"), EndsWith("printed\n"));
  EXPECT_EQ(getDocument("0200001A2B3C"), letter_) << device_->output();
}

/// A search has just found each where the other one is now.
TEST_F(OtherAddressStory, TwoPrintersSwapTwiceWithinAMinute) {
  powerCut({"0200001A2B3C", "0200001A2B3D"});
  EXPECT_THAT(spool("print Office " + file_ + " --wait"), EndsWith("printed\n"));
  powerCut({"0200001A2B3D", "0200001A2B3C"});
  EXPECT_THAT(spool("print Office " + file_ + " --wait"), EndsWith("printed\n"));
  EXPECT_EQ(getDocument("0200001A2B3D"), "") << device_->output();
}

TEST_F(OtherAddressStory, AnotherOneHasThatOfAPrinterThatIsOff) {
  powerCut({"0200001A2B3D"});
  spool("print Office " + file_);
  expectToWait(2);
  EXPECT_THAT(spool("jobs"), HasSubstr(kReplaced));
  powerCut({"0200001A2B3C", "0200001A2B3D"});
  waitForJobs(" printed\n", std::chrono::milliseconds(500));
  EXPECT_EQ(getDocument("0200001A2B3C"), letter_) << device_->output();
}

/// It is broken, and a new one gets its place on the desk and its address.
TEST_F(OtherAddressStory, AnotherOneReplacesItInTheMiddleOfADocument) {
  device_->order("jam 20000");
  spool("print Office " + write("long.prn", makeDocument(3'000'000)));
  device_->waitForOutput("printer: jammed");
  powerCut({"0200001A2B3D"});
  waitForJobs(kReplaced, std::chrono::milliseconds(500));
  EXPECT_EQ(getDocument("0200001A2B3D"), "") << device_->output();
}

/// What it says there must not keep anybody from printing, when the search finds it by the right address.
TEST_F(OtherAddressStory, APrinterHasTwoHardwareAddresses) {
  device_->order("alias 02 00 00 00 00 01");
  EXPECT_THAT(spool("print Office " + file_ + " --wait"), EndsWith("printed\n"));
  computer().jumpClock(std::chrono::hours(1));
  EXPECT_THAT(spool("print Office " + file_ + " --wait"), EndsWith("printed\n"));
}

/// Somebody on the network poses as ever more devices.
class CrowdStory : public PrintStory {
protected:
  CrowdStory() {
    device_.emplace(computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456 " +
                                     computer().address(21) + ",0200001A2B3D,1,12AB3456 " +
                                     computer().address(22) + ",0200001A2B3E,1,12AB3456"));
    device_->waitForOutput("3: on");
    device_->order("3: off");
    EXPECT_EQ(call<api::KivInitialize>(), 0);
    EXPECT_EQ(call<api::KivGetClientId>(&client_, nullptr), 0);
    find();
  }
  ~CrowdStory() override { EXPECT_EQ(call<api::KivUninitialize>(), 0); }

  /// Answers how long the search took.
  DWORD find() {
    const DWORD start = GetTickCount();
    EXPECT_EQ(call<api::KivDiscovery>(client_, "VUD3", ""), 0);
    return GetTickCount() - start;
  }
  static std::map<std::string, DWORD> getHandles() {
    RegistryKey table("Software\\VornInkJet\\Kiv\\Shared\\VUD3");
    std::vector<std::string> devices;
    table.getValueNames(devices);
    std::map<std::string, DWORD> handles;
    for (const std::string& device : devices) table.getValue(device, handles[device]);
    return handles;
  }

  LONG client_ = 0;
};

TEST_F(CrowdStory, NewPrintersAreFoundAndKnownOnesKeepTheirPlace) {
  constexpr size_t kHandles = 2048;
  constexpr DWORD kLongest = 5000;
  const DWORD known = getHandles().at("0200001A2B3C_9100");
  device_->order("1: off");
  computer().setClockSpeed(0.25);  // a busy machine gets four times as long for the same work
  for (int search = 1; search <= 3 || getHandles().size() < kHandles; ++search) {
    ASSERT_LE(search, 10) << "too few of the crowd's answers arrive";
    device_->order("2: crowd 1000");
    EXPECT_LE(find(), kLongest);
  }
  computer().setClockSpeed(1);
  device_->order("3: on");
  find();
  EXPECT_EQ(getHandles().size(), kHandles);
  EXPECT_EQ(getHandles().at("0200001A2B3C_9100"), known);
  addPrinter("New", "Vorn_X100_Series_1A2B3E_P1");
  const std::string letter = "HELLO\x1B*\x82" + std::string(4, '\0') + "\xAC";
  EXPECT_THAT(spool("print New " + write("letter.prn", letter) + " --wait"), EndsWith("printed\n"));
  EXPECT_EQ(computer().read("C:\\netdev\\0200001A2B3E\\document-1.prn"), letter);
}

/// Devices call the host unasked when somebody presses a button. It has to be the product's own program, by the very
/// letters that it was started with.
TEST_F(SystemStory, TheInstallationLetsTheHostThroughTheFirewall) {
  const std::u16string host = u"C:\\WINDOWS\\system32\\vr__duze.exe";
  auto install = [&](const std::string& program) {
    run(program + " -install");
    bool isEnabled = false, isPresent = false;
    EXPECT_EQ(Firewall::getApplicationStatus(host, isEnabled, isPresent), 0);
    return isEnabled ? "enabled" : isPresent ? "disabled" : "missing";
  };
  EXPECT_STREQ(install("vr__duze.exe"), "missing") << "nobody has asked for it";
  set("Settings", "ProgramFirewallExceptionsEnabled", 1);
  EXPECT_STREQ(install("VR__duze.exe"), "missing");
  EXPECT_STREQ(install("vr__duze.exe"), "enabled");
  ASSERT_EQ(Firewall::authorizeApplication(host, u"shut out", false), 0);
  EXPECT_STREQ(install("vr__duze.exe"), "enabled");
}

}  // namespace
}  // namespace kiv
