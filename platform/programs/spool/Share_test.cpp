// A printer that one computer shares and another prints on, while either of them may be away.

#include <gmock/gmock.h>
#include <signal.h>

#include <algorithm>

#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/programs/spool/ToySpooler.h"
#include "platform/spooler/Spooler.h"

using testing::HasSubstr;

namespace platform {
namespace {

/// The office shares its P1 as "Ink"; the annex has the printer Far on that.
class SharedPrinter : public testing::Test {
protected:
  SharedPrinter() {
    create_directory_symlink(office_.computer_.root(), annex_.computer_.root() / "hosts/OFFICE");
    EXPECT_EQ(office_.spool("printer add P1 --port TOY1 --share Ink"), "");
    putFarOn(R"(\\office\INK)");
  }

  void putFarOn(const std::string& port) {
    EXPECT_EQ(annex_.spool("port add \"Local Port\" " + port), "");
    EXPECT_EQ(annex_.spool("printer add Far --port " + port), "");
  }
  /// A document has come from the annex, and the printer does not take it.
  void getStuck(const std::string& content) {
    office_.trouble("Start TOY1", ERROR_NOT_READY);
    EXPECT_EQ(annex_.print("Far", content), "job 1\n");
    annex_.waitFor("jobs", "printing: The device is not ready");
  }
  static long countJobs(ToySpooler& spooler) { return std::ranges::count(spooler.spool("jobs"), '\n'); }

  ToySpooler office_, annex_;
};

}  // namespace

TEST_F(SharedPrinter, GetsDocumentsWholeAndInTheirOrder) {
  const std::string document = pages(300'000);
  annex_.print("Far", document);
  annex_.print("Far", "");
  EXPECT_THAT(annex_.print("Far", "last", " --wait"), testing::EndsWith("printed\n"));
  EXPECT_TRUE(office_.port("TOY1") == "[1 letter.prn|" + document + "][2 letter.prn|][3 letter.prn|last]");
  EXPECT_THAT(annex_.spool("ports"), testing::ContainsRegex("office.INK +Local Port +Shared printer"));
}

// Otherwise the printer would get it as it is.
TEST_F(SharedPrinter, LearnsOfWhatTypeADocumentIs) {
  EXPECT_EQ(annex_.print("Far", "page x\n", " --type TOY"), "job 1\n");
  annex_.waitFor("jobs", "The printer cannot print documents of that type");
  office_.addToyDriver("P1", " --share Ink");
  annex_.waitFor("jobs", "7 of 7                   printed");
  EXPECT_EQ(office_.port("TOY1"), "[1 letter.prn|x]");
  EXPECT_THAT(annex_.print("Far", "fail 13\n", " --type TOY --wait"), HasSubstr("cannot be made ready"));

  // The annex' administrator is a stranger here.
  if (!mayBecomeOrdinaryUser()) return;
  const auto secret = office_.computer_.file("C:\\secret");
  std::ofstream(secret) << "the office's";
  std::filesystem::permissions(secret, std::filesystem::perms(0600));
  annex_.print("Far", "copy C:\\secret\n", " --type TOY --wait");
  EXPECT_THAT(office_.port("TOY1"), testing::EndsWith("|5]"));
}

TEST_F(SharedPrinter, ReachesOnlyWhatIsSharedAndSaysWhyNot) {
  for (const char* name : {R"(\\office)", R"(\\office\)", R"(\\\Ink)", R"(\\office\Ink\..\a.prn)"})
    EXPECT_EQ(annex_.spool("port add \"Local Port\" " + std::string(name)), "exit 1") << name;
  EXPECT_EQ(office_.spool("printer add P2 --port TOY2 --share INK"), "exit 1") << "the name is taken";
  EXPECT_EQ(office_.spool(R"(printer add Loop --port \\annex\Far --share Loop)"), "");

  annex_.spool(R"(printer add Far --port \\office\NeverAdded)");
  annex_.print("Far", "patient");
  annex_.waitFor("jobs", "The port is unknown");
  for (auto [port, reason] : {std::pair{R"(\\office\P2)", "no printer of that name"},
                              {R"(\\..\Ink)", "The network has nothing of that name"},
                              {R"(\\office\Loop)", "no printer of that name"}}) {
    putFarOn(port);
    annex_.waitFor("jobs", reason);
  }
  EXPECT_EQ(countJobs(office_), 0);
  annex_.spool(R"(printer add Far --port \\office\Ink)");
  annex_.waitFor("jobs", "printed");
  EXPECT_EQ(office_.port("TOY1"), "[1 letter.prn|patient]");
}

TEST_F(SharedPrinter, WaitsForAComputerThatIsOffOrFrozen) {
  office_.kill();
  annex_.print("Far", "never");
  annex_.print("Far", "patient");
  annex_.waitFor("jobs", "The server cannot be reached");
  EXPECT_EQ(annex_.spool("cancel 1"), "");
  annex_.waitFor("jobs", "cancelled");
  EXPECT_EQ(annex_.spool("hold 2"), "");
  office_.start();
  ::kill(static_cast<pid_t>(office_.spoolsv_->id()), SIGSTOP);
  EXPECT_EQ(annex_.spool("release 2"), "");
  annex_.waitFor("jobs", "broke off");
  ::kill(static_cast<pid_t>(office_.spoolsv_->id()), SIGCONT);
  annex_.waitFor("jobs", "printed");
  EXPECT_THAT(office_.port("TOY1"), testing::MatchesRegex(".[0-9]+ letter.prn.patient."));
}

TEST_PROGRAM(printsMoreThanAreListed) {
  for (int count = 0; count < 101; ++count) {
    SpoolerCall call(SpoolerRequest::kPrint, std::string_view("P2"), std::string_view(), std::string_view());
    if (DWORD code = call.say(Message())) return code;
  }
  return 0;
}

TEST_F(SharedPrinter, PrintsOnceWhatWasPrintedWhileItsSenderWasAway) {
  getStuck("once");
  annex_.kill();
  office_.trouble("Start TOY1", 0);
  office_.waitFor("jobs", "printed");
  EXPECT_EQ(office_.computer_.start("printsMoreThanAreListed").wait(), 0u);
  office_.print("P2", "", " --wait");
  office_.kill();
  office_.start();
  annex_.spool("printer add Far --port TOY1");
  annex_.start();
  annex_.waitFor("jobs", "4 of 4                   printed");
  EXPECT_EQ(office_.port("TOY1"), "[1 letter.prn|once]");
  EXPECT_EQ(annex_.port("TOY1"), "") << "nor where its printer is now";
  for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60); countJobs(office_) > 100;)
    ASSERT_LT(std::chrono::steady_clock::now(), end) << "it is remembered for ever";
}

TEST_F(SharedPrinter, IsCancelledOnlyWhenTheOtherComputerKnows) {
  getStuck("never");
  for (const char* command : {"hold 1", "restart 1"}) EXPECT_EQ(annex_.spool(command), "exit 1");
  office_.kill();
  EXPECT_EQ(annex_.spool("cancel 1"), "");
  annex_.kill();
  annex_.start();
  annex_.waitFor("jobs", "deleting: ");
  office_.start();
  annex_.waitFor("jobs", "cancelled");
  EXPECT_THAT(office_.spool("jobs"), HasSubstr("cancelled"));
}

TEST_F(SharedPrinter, CanBeGivenUpWhenTheOtherComputerNeverComesBack) {
  getStuck("lost");
  office_.kill();
  EXPECT_EQ(annex_.spool("cancel 1"), "");
  annex_.waitFor("jobs", "deleting: ");
  EXPECT_EQ(annex_.spool("cancel 1"), "");
  annex_.waitFor("jobs", "cancelled");
}

TEST_F(SharedPrinter, EndsAsItHasEndedThere) {
  getStuck("unwanted");
  EXPECT_EQ(office_.spool("cancel 1"), "");
  annex_.waitFor("jobs", "cancelled");

  office_.trouble("Start TOY1", 0);
  office_.trouble("Marks TOY1", 0);
  EXPECT_THAT(annex_.print("Far", "doubtful", " --wait"), HasSubstr("error: not marked as printed"));
  office_.waitFor("jobs", "8 of 8                   cancelled");
  office_.trouble("Marks TOY1", 1);
  EXPECT_EQ(annex_.spool("restart 2"), "");
  annex_.waitFor("jobs", "8 of 8                   printed");
  EXPECT_EQ(office_.port("TOY1"), "[2 letter.prn|doubtful][3 letter.prn|doubtful]");
}

TEST_F(SharedPrinter, EitherSideMayBeKilledAtAnyMoment) {
  const int kills = getenv("TEST_LONG") ? 80 : 8;
  const std::string content = pages(4'000'000);
  const auto arrivals = office_.computer_.root() / "spool";
  EXPECT_EQ(office_.spool("port add \"Local Port\" /dev/null"), "");
  EXPECT_EQ(office_.spool("printer add P1 --port /dev/null --share Ink"), "");
  auto countFiles = [&] { return std::distance(std::filesystem::directory_iterator(arrivals), {}); };
  // A spooler that is killed between the monitor's two marks never learns more than the first.
  auto isThrough = [](ToySpooler& spooler) {
    std::string jobs = spooler.spool("jobs");
    return jobs.ends_with("printed\n") || jobs.ends_with("its end was not heard\n");
  };
  for (int job = 1; job <= kills; ++job) {
    auto before = countFiles();
    Program print = annex_.computer_.start("spool print Far " + annex_.file("letter.prn", content));
    // From the moment in which the document begins to arrive.
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60); countFiles() == before;)
      ASSERT_LT(std::chrono::steady_clock::now(), end);
    Sleep(static_cast<DWORD>(job / 2 % 4 * 3));
    ToySpooler& victim = job % 2 ? office_ : annex_;
    victim.kill();
    victim.start();
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60); !isThrough(annex_);
         annex_.computer_.jumpClock(std::chrono::seconds(2)))
      ASSERT_LT(std::chrono::steady_clock::now(), end) << annex_.spool("jobs");
    ASSERT_EQ(countJobs(office_), job);
    ASSERT_TRUE(isThrough(office_));
  }
  std::istringstream jobs(office_.spool("jobs"));
  for (std::string line; std::getline(jobs, line);) EXPECT_THAT(line, HasSubstr(" of 4000000 "));
}

}  // namespace platform
