// What the status program knows of a printer. Without the library that has the windows it prints that.

#include "tests/status/StatusStory.h"

namespace kiv {
namespace {

class PrintedStatus : public StatusStory {
protected:
  PrintedStatus() { std::filesystem::remove(computer().file(kFolder + std::string("vrkatsa.dll"))); }

  /// The last value of that name: "(int)1".
  std::string last(const std::string& name) {
    const std::string said = program_->output();
    const size_t at = said.rfind('\t' + name + '(');
    if (at == said.npos) return "";
    const size_t begin = at + 1 + name.size();
    return said.substr(begin, said.find('\n', begin) - begin);
  }
  void start() { program_.emplace(startStatus()); }
  void expect(const std::string& name, const std::string& value) {
    for (int look = 0; look < 3000; ++look, Sleep(20))
      if (last(name) == value) return;
    ADD_FAILURE() << name << " is " << last(name) << ", not " << value << '\n' << device_->output();
  }
  void expectStatus(const std::string& status, const std::string& alert = "") {
    expect("iStatus", "(int)" + status);
    expect("lpStatusError->lpAlertStatusBytes", "(LPBYTE)" + alert);
  }

  std::optional<platform::Program> program_;
};

TEST_F(PrintedStatus, TellsWhatIsWrongAndHowMuchInkIsLeft) {
  plugIn();
  start();
  expectStatus("1");
  expect("SerialNumber[32]", "(char)AB12");
  EXPECT_EQ(last("iPortType"), "(DWORD)3");
  device_->order("ink 70 40 30 35");
  expect("InkPercent4", "(long)35");
  device_->order("paper out");
  expectStatus("4", "80  1  ");
  device_->order("paper in");
  expectStatus("1");
  device_->order("unplug");
  expectStatus("0");
  EXPECT_EQ(last("InkPercent1"), "(long)70") << "the ink has not gone with the cable";
  device_->order("plug");
  expectStatus("1");

  // Others read there what the driver has to know.
  RegistryKey settings("Software\\VornInkJet\\IJPrtSettings\\OFN1");
  DWORD value = 0;
  std::string serialNumber;
  for (auto [name, expected] :
       {std::pair{"PortType", 3u}, {"InkStyle", 2u}, {"CartID1", 80u}, {"CartID2", 48u}})
    EXPECT_TRUE(settings.getValue(name, value) && value == expected) << name << value;
  EXPECT_TRUE(settings.getValue("SerialNumber", serialNumber) && serialNumber == "AB12");
}

/// Nobody listened when it became empty, and the system does not ask again that soon.
TEST_F(PrintedStatus, NeverTakesAnEmptyTrayForReady) {
  log("Server", 255);
  auto countQuestions = [] { return countLines("-KivExchangeNpaPrinter("); };
  plugIn();
  start();
  expectStatus("1");
  program_->kill();
  while (countLines("-KivClosePrinter(") == 0) Sleep(20);
  device_->order("paper out");
  start();
  expectStatus("4", "1  2  ");
  for (const long enough = countQuestions() + 2; countQuestions() < enough;) Sleep(20);
  EXPECT_EQ(program_->output().find("iStatus(int)1\n"), std::string::npos) << program_->output();
  device_->order("paper in");
  expectStatus("1");
}

TEST_F(PrintedStatus, DoesNotBelieveASystemThatHangs) {
  plugIn();
  platform::Program host = computer().start("VR__duze.exe -embedding");
  start();
  expectStatus("1");
  host.halt();
  computer().setClockSpeed(10);
  expectStatus("0");
  program_->kill();
  start();
  expectStatus("11");
  expectStatus("0");
  computer().setClockSpeed(1);
  host.goOn();
  expectStatus("1");
}

TEST_F(PrintedStatus, KnowsOfADocumentThatStandsStill) {
  plugIn();
  device_->order("jam 1000000");
  print(5'000'000);
  device_->waitForOutput("printer: jammed");
  start();
  expectStatus("4", "1  2  ");
  device_->order("unplug");
  expectStatus("0");
  device_->order("jam 0");
  device_->order("plug");
  expectStatus("1");
  expect("InkPercent1", "(long)95");
  EXPECT_EQ(getDocuments().back().size(), 5'000'000u);
}

TEST_F(PrintedStatus, LeavesPrintersOnTheNetworkToOthers) {
  connectToNetwork();
  start();
  expectStatus("1");
  expect("iPortType", "(DWORD)5");
  device_->order("paper out");
  print(5'000'000);
  expectStatus("4", "1  2  ");
  device_->order("paper in");
  expectStatus("1");
}

/// A router gives addresses anew, and people look at the ink before they print.
TEST_F(PrintedStatus, FollowsAPrinterOnTheNetworkToAnotherAddress) {
  connectToNetwork();
  device_->order("move " + computer().address(25));
  start();
  expectStatus("1");
}

/// A new one has replaced it, or a router has given its address away while it was off.
TEST_F(PrintedStatus, TellsThatAnotherPrinterHasTheAddress) {
  connectToNetwork();
  replaceDevice("netdev " + computer().address(20) + ",0200001A2B3D,1,12AB3456");
  start();
  expectStatus("12");
}

TEST_F(PrintedStatus, TellsThatAnotherPrinterHasTheAddressOfAnOlderOne) {
  connectToOlderNetwork("Office");
  replaceDevice("zez1dev " + computer().address(50) + ",0200001A2B3D,OTHER,12AB3456");
  start();
  expectStatus("12");
}

TEST_F(PrintedStatus, NeverTakesAPrinterWithTwoHardwareAddressesForAnother) {
  connectToNetwork();
  device_->order("alias 02 00 00 00 00 01");
  killHost();  // it has just found the printer
  start();
  expectStatus("1");
  EXPECT_THAT(program_->output(), testing::Not(testing::HasSubstr("iStatus(int)12")));
}

/// All devices of a network hear a search, and the window may be open for days.
TEST_F(PrintedStatus, SearchesEverMoreSeldomForAPrinterThatIsOff) {
  log("Server", 255);
  connectToNetwork();
  device_->order("1: off");
  const long before = countLines("-KivDiscovery(");
  start();
  // Eight questions, and one more behind each search.
  while (countLines("-KivGetCachePrinter(") < 12) letPass(std::chrono::seconds(5));
  EXPECT_EQ(countLines("-KivDiscovery(") - before, 4);
}

TEST_F(PrintedStatus, ListensAgainWhenSomebodyWasAway) {
  plugIn();
  start();
  expectStatus("1");
  device_->order("power on");  // it has forgotten who listens
  killHost();
  expectStatus("0");
  expectStatus("1");
  device_->order("drop 100000");
  expectStatus("0");
  device_->order("drop 0");
  expectStatus("1");
  device_->order("trouble 80 03");
  expectStatus("4", "80  3  ");
}

}  // namespace
}  // namespace kiv
