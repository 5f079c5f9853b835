// The ways in which printing fails people. A second printer goes on undisturbed each time.

#include <winspool.h>

#include <algorithm>

#include "platform/computer/TestProgram.h"
#include "tests/kit/Caller.h"
#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

/// Pages that end as a document does.
std::string makeDocument(size_t size) {
  std::string text(size, '\0');
  for (size_t i = 0; i < size; ++i) text[i] = static_cast<char>('a' + i * i / 7 % 26);
  return text + "\x1B*\x82" + std::string(4, '\0') + "\xAC";
}

/// How the printers are connected, and what their simulation is told.
struct Kind {
  const char* name;
  bool isOnNetwork;
  const char *pullCable, *switchOff, *comeBack;
  const char *office, *store;  // the folders of their documents
};
constexpr Kind kUsb = {"Usb", false, "unplug", "unplug", "plug", "allinone\\AB12", "allinone\\CD34"};
constexpr Kind kNetwork = {
    "Network", true, "off silent", "off", "on", "netdev\\0200001A2B3C", "netdev\\0200001A2B3D"};

void PrintTo(const Kind& kind, std::ostream* out) {
  *out << kind.name;
}

class TroubleStory : public PrintStory, public testing::WithParamInterface<Kind> {
protected:
  TroubleStory() {
    if (GetParam().isOnNetwork) {
      connectToNetwork();
      return;
    }
    addPrinter("Store", "USB002");
    plugIn();
    store_.emplace(computer().start("allinone --port 2 --serial CD34"));
    store_->waitForOutput("plugged into port");
  }
  static std::string getDocument(size_t number, const std::string& folder = GetParam().office) {
    return computer().read("C:\\" + folder + "\\document-" + std::to_string(number) + ".prn");
  }
  /// The printer gets a third of the long document, and takes no more until it is told "jam 0".
  void printToTheMiddle(const std::string& name) {
    device_->order("jam 1000000");
    spool("print Office " + write(name, document_));
    device_->waitForOutput("printer: jammed");
  }
  /// The other printer has printed a document meanwhile, and only that.
  void expectStorePrints() {
    EXPECT_THAT(spool("print Store " + write("other.prn", kOther) + " --wait"), EndsWith("printed\n"));
    EXPECT_EQ(getDocument(++others_, GetParam().store), kOther);
  }
  void waitFor(const std::string& text) { waitForJobs(text, std::chrono::seconds(1)); }
  /// The documents that the device has received, whole or not, by their sizes; -1 for one that is not what was sent.
  std::vector<int> getReceived(const std::vector<std::string>& sent) {
    std::vector<int> sizes;
    for (std::string document; !(document = getDocument(sizes.size() + 1)).empty();) {
      bool isPart = false;
      for (const std::string& whole : sent) isPart = isPart || whole.starts_with(document);
      sizes.push_back(isPart ? static_cast<int>(document.size()) : -1);
    }
    return sizes;
  }

  const std::string document_ = makeDocument(3'000'000);
  std::optional<platform::Program> store_;

private:
  inline static const std::string kOther = makeDocument(50'000);
  int others_ = 0;
};
INSTANTIATE_TEST_SUITE_P(, TroubleStory, testing::Values(kUsb, kNetwork));

TEST_P(TroubleStory, TheCableIsPulledInTheMiddle) {
  printToTheMiddle("long.prn");
  device_->order(GetParam().pullCable);
  expectStorePrints();
  device_->order("jam 0");
  for (int i = 0; i < 30; ++i) {  // a minute, in which a silent printer is given up
    computer().jumpClock(std::chrono::seconds(2));
    EXPECT_THAT(spool("jobs"), Not(HasSubstr("3000008       printed")));
  }
  device_->tell(GetParam().comeBack);
  waitFor("long.prn                 3000008 of 3000008       printed");
  EXPECT_EQ(getReceived({document_}).back(), 3000008) << device_->output();
}

TEST_P(TroubleStory, ADocumentIsCancelledInTheMiddle) {
  printToTheMiddle("wrong.prn");
  EXPECT_EQ(spool("cancel 1"), "");
  expectStorePrints();
  device_->order("jam 0");
  spool("print Office " + write("right.prn", makeDocument(100'000)));
  waitFor("right.prn                100008 of 100008         printed");
  const std::string right = makeDocument(100'000);
  EXPECT_EQ(getReceived({document_, right}).back(), 100008) << device_->output();
}

TEST_P(TroubleStory, ThePrinterIsOffAndEveryCommandAnswers) {
  device_->order(GetParam().switchOff);
  for (const char* name : {"one.prn", "two.prn"}) spool("print Office " + write(name, makeDocument(1000)));
  // None waits for the spooler's next attempt, 10 seconds on.
  for (const char* command : {"jobs", "ports", "monitors", "hold 1", "release 1"})
    EXPECT_THAT(spool(command, std::chrono::seconds(9)), Not(HasSubstr("exit "))) << command;
  expectStorePrints();
  if (GetParam().isOnNetwork) waitFor("is it plugged in and switched on");
  device_->tell(GetParam().comeBack);
  waitFor("two.prn                  1008 of 1008             printed");
  EXPECT_THAT(getReceived({makeDocument(1000)}), testing::ElementsAre(1008, 1008));
}

/// As after a boot, when the spooler is quicker.
TEST_F(PrintStory, ThePrinterComesLaterThanItsDocument) {
  plugIn();
  spool("print Office " + write("first.prn", makeDocument(1000)) + " --wait");
  device_->order("unplug");
  spool("print Office " + write("letter.prn", makeDocument(1000)));
  waitForJobs("is it plugged in and switched on");
  const DWORD start = GetTickCount();
  device_->order("plug");
  waitForJobs("letter.prn               1008 of 1008             printed", std::chrono::seconds(1));
  EXPECT_LT(GetTickCount() - start, 60'000u);
}

TEST_F(PrintStory, TheCableGoesIntoAnotherSocket) {
  plugIn();
  spool("print Office " + write("first.prn", makeDocument(1000)) + " --wait");
  device_->order("unplug");
  for (const char* name : {"one.prn", "two.prn"}) spool("print Office " + write(name, makeDocument(1000)));
  waitForJobs("is it plugged in and switched on");
  device_->order("move port 2");
  addPrinter("Office", "USB002");
  waitForJobs("one.prn                  1008 of 1008             printed", std::chrono::seconds(1));
  waitForJobs("two.prn                  1008 of 1008             printed", std::chrono::seconds(1));
  EXPECT_EQ(getDocuments(), std::vector<std::string>(3, makeDocument(1000)));
}

TEST_P(TroubleStory, TheSpoolerIsKilledInTheMiddle) {
  EXPECT_THAT(spool("print Office " + write("done.prn", makeDocument(1000)) + " --wait"),
              EndsWith("printed\n"));
  printToTheMiddle("long.prn");
  spooler_->kill();
  device_->order("jam 0");
  spooler_.emplace(startSpooler());
  waitFor("long.prn                 3000008 of 3000008       printed");
  expectStorePrints();
  std::vector<int> received = getReceived({document_, makeDocument(1000)});
  EXPECT_EQ(received.back(), 3000008) << device_->output();
  EXPECT_EQ(std::count(received.begin(), received.end(), 1008), 1) << "what was done is not printed again";
}

/// The host program has the document's data when it dies.
TEST_P(TroubleStory, TheHostIsKilledInTheMiddle) {
  spool("print Office " + write("first.prn", makeDocument(1000)) + " --wait");
  printToTheMiddle("long.prn");
  ASSERT_NE(getHost(), 0u);
  killHost();
  device_->order("jam 0");
  waitFor("long.prn                 3000008 of 3000008       printed");
  EXPECT_EQ(getReceived({document_}).back(), 3000008) << device_->output();
  expectStorePrints();
}

/// Opens the printer, begins a job and goes no further.
TEST_PROGRAM(holder) {
  const Caller call;
  const DWORD printer = std::stoul(words[1]);
  LONG id = 0, written = 0;
  std::string data(200000, 'x');
  if (call(api::KivInitialize()) || call(api::KivGetClientId(), &id, nullptr) ||
      call(api::KivOpenPrinter(), id, printer) ||
      call(api::KivStartJobPrinter(), id, printer, 1, "Office", "PC", "held", "ann") ||
      call(api::KivWritePrinter(), id, printer, reinterpret_cast<const BYTE*>(data.data()), 200000, &written))
    return 1;
  puts("has it");
  Sleep(INFINITE);
  return 0;
}

TEST_P(TroubleStory, AProgramDiesWhileItHoldsThePrinter) {
  spool("print Office " + write("first.prn", makeDocument(1000)) + " --wait");
  platform::Program holder = computer().start(GetParam().isOnNetwork ? "holder 18433" : "holder 8193");
  holder.waitForOutput("has it");
  spool("print Office " + write("next.prn", makeDocument(100'000)));
  expectStorePrints();
  EXPECT_THAT(spool("jobs"), Not(HasSubstr("next.prn                 100008 of 100008")));
  holder.kill();
  waitFor("next.prn                 100008 of 100008         printed");
  EXPECT_EQ(getReceived({makeDocument(100'000), std::string(200000, 'x')}).back(), 100008)
      << device_->output();
}

/// After a power cut, a printer on the network may be given another address.
class MovingStory : public TroubleStory {
protected:
  void move() { device_->order("move " + computer().address(30)); }
};
INSTANTIATE_TEST_SUITE_P(, MovingStory, testing::Values(kNetwork));

TEST_P(MovingStory, ThePrinterMovesInTheMiddle) {
  printToTheMiddle("long.prn");
  move();
  device_->order("jam 0");
  waitFor("long.prn                 3000008 of 3000008       printed");
  EXPECT_EQ(getReceived({document_}).back(), 3000008) << device_->output();
  expectStorePrints();
}

/// As one that shows the printer's status does; so the spooler's open succeeds, wherever the printer is.
TEST_P(MovingStory, ThePrinterMovesWhileAProgramHasItOpen) {
  LONG client = 0;
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  ASSERT_EQ(call<api::KivGetClientId>(&client, nullptr), 0);
  ASSERT_EQ(call<api::KivOpenPrinter>(client, 18433), 0);
  device_->order("off");
  spool("print Office " + write("waiting.prn", makeDocument(1000)));
  expectStorePrints();
  move();
  waitFor("waiting.prn              1008 of 1008             printed");
  EXPECT_THAT(getReceived({makeDocument(1000)}), testing::ElementsAre(1008));
  EXPECT_EQ(call<api::KivClosePrinter>(client, 18433), 0);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
}

}  // namespace
}  // namespace kiv
