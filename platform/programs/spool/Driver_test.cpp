// Printers with drivers: documents that a print processor makes ready, and what programs see of the driver.

#include <winddiui.h>
#include <windows.h>
#include <winspool.h>

#include <sys/resource.h>

#include <gmock/gmock.h>

#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/programs/spool/ToySpooler.h"

using namespace std::chrono_literals;
using platform::Computer;
using platform::contentOf;
using platform::pages;
using platform::Program;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

constexpr char kProcessor[] =
    "REGEDIT4\n\n[HKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Print\\Environments\\Windows NT "
    "x86\\"
    "Print Processors\\Toy Processor]\n\"Driver\"=\"toydriver.dll\"\n\n"
    "[HKEY_LOCAL_MACHINE\\SYSTEM\\CurrentControlSet\\Control\\Print\\Printers\\P1]\n"
    "\"Print Processor\"=\"Toy Processor\"\n";

class ToyDriver : public testing::Test, protected platform::ToySpooler {
protected:
  ToyDriver() {
    computer_.deliver("modules/toydriver.dll", "spool/drivers/w32x86/3/toydriver.dll");
    EXPECT_EQ(spool("driver add \"Toy Driver\" toydriver.dll toydriver.dll"), "");
    EXPECT_EQ(spool("printer add P1 --port TOY1 --driver \"Toy Driver\""), "");
    computer_.importRegistry(kProcessor);
  }
  std::string told() { return contentOf(computer_.file("C:\\driver.out")); }
};

}  // namespace

TEST_F(ToyDriver, MakesDocumentsReadyWhileTheyPrint) {
  const std::string letter = "page one\npage two\n";
  EXPECT_THAT(print("P1", letter, " --type TOY --wait"), EndsWith("18 of 18 bytes, printed\n"));
  print("P1", "QEMF" + letter, " --wait");  // as "print to file" leaves them
  print("P1", "ready data", " --wait");
  print("P2", "QEMF" + letter, " --wait");  // without a driver
  EXPECT_EQ(port("TOY1"), "[1 letter.prn|onetwo][2 letter.prn|onetwo][3 letter.prn|ready data]");
  EXPECT_EQ(port("TOY2"), "[4 letter.prn|QEMFpage one\npage two\n]");
  EXPECT_EQ(print("P2", letter, " --type TOY"), "exit 1") << "nobody there knows that type";
}

TEST_F(ToyDriver, LosesOneDocumentByTroubleAndPrintsTheNextWhole) {
  struct Trouble {
    const char* document;
    const char* type;
    const char* reason;
    const char* printed;
  };
  const Trouble kTroubles[] = {
      {"page half\ncrash\n", "TOY", "its print processor has ended in the middle", "[1 letter.prn|half]"},
      {"page half\nfail 112\n", "TOY", "The disk is full", "[3 letter.prn|half]"},
      {"page none\n", "NT EMF 1.008", "The printer cannot print documents of that type", ""},
  };
  std::string expected;
  int job = 0;
  for (auto& trouble : kTroubles) {
    std::string said = print("P1", trouble.document, std::string(" --type \"") + trouble.type + "\" --wait");
    EXPECT_THAT(said,
                HasSubstr(std::string("error: it cannot be made ready for the printer (") + trouble.reason));
    EXPECT_THAT(said, EndsWith("exit 1"));
    print("P1", "page next\n", " --type TOY --wait");
    job += 2;
    expected += trouble.printed + ("[" + std::to_string(job) + " letter.prn|next]");
    EXPECT_EQ(port("TOY1"), expected);
  }
  // A person decides: it is kept, also over the spooler's end.
  kill();
  start();
  EXPECT_THAT(spool("jobs"), HasSubstr("The disk is full"));
  EXPECT_EQ(spool("restart 3"), "");
  waitFor("jobs", "The disk is full");
  EXPECT_EQ(port("TOY1"), expected + "[3 letter.prn|half]");
}

TEST_F(ToyDriver, StopsWhenTheDocumentIsCancelled) {
  print("P1", "page begin\nendless\n", " --type TOY");
  while (port("TOY1").find("begin.") == std::string::npos) Sleep(1);
  EXPECT_EQ(spool("cancel 1"), "");
  print("P1", "page next\n", " --type TOY --wait");
  EXPECT_THAT(port("TOY1"), EndsWith(".][2 letter.prn|next]"));
  EXPECT_THAT(told(), EndsWith("refused 63\n"));
  EXPECT_THAT(spool("jobs"), HasSubstr("cancelled"));
}

TEST_F(ToyDriver, BeginsAgainWhenThePortIsLost) {
  trouble("Write TOY1", RPC_S_CALL_FAILED);
  print("P1", "page one\npage two\n", " --type TOY");
  waitFor("jobs", "The call to the server broke off");
  trouble("Write TOY1", 0);
  waitFor("jobs", "18 of 18                 printed");
  EXPECT_THAT(port("TOY1"), EndsWith("][1 letter.prn|onetwo]"));
}
