// Trouble that comes when the printer has a part of the document already, and the rest is on its way: what becomes of
// the document, and what the queue says of it. "Printed" means that the printer has it all.

#include <winspool.h>

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::HasSubstr;
using testing::Not;

const std::string kLetter = "\x1B@Hello\f\x1B*\x82" + std::string(4, '\0') + "\xAC";

class HalfPrintedStory : public PrintStory {
protected:
  /// The buffers on the way take a short one whole, so the spooler is at its end already. For a long one it still
  /// writes.
  static constexpr size_t kShort = 100'000, kLong = 4'000'000;

  HalfPrintedStory() { plugIn("--bytes no"); }

  void printUntilJam(size_t size) {
    for (int line = 0; document_.size() < size; ++line) document_ += "line " + std::to_string(line) + "\n";
    document_ += std::string("\x1B*\x82\0\0\0\0\xAC", 8);
    device_->order("jam 20000");
    spool("print Office " + write("half.prn", document_));
    device_->waitForOutput("printer: jammed");
  }
  void waitFor(const std::string& text) { waitForJobs(text, std::chrono::milliseconds(500)); }
  /// It is the last one that the printer got, and no other is whole.
  void expectPrintedOnce() {
    device_->order("jam 0");
    waitFor(" printed\n");
    std::vector<std::string> received = getDocuments();
    EXPECT_TRUE(received.back() == document_) << device_->output();
    EXPECT_EQ(std::ranges::count(received, document_), 1) << device_->output();
  }

  std::string document_;
};

TEST_F(HalfPrintedStory, TheCableIsPulled) {
  printUntilJam(kLong);
  device_->order("unplug");
  device_->order("jam 0");
  waitFor("is it out of paper, or its cable pulled?");
  device_->order("plug");
  expectPrintedOnce();
}

TEST_F(HalfPrintedStory, ThePrinterForgetsItWhileTheCableIsOut) {
  printUntilJam(kLong);
  for (const char* order : {"unplug", "power on", "jam 0", "plug"}) device_->order(order);
  waitFor("not marked as printed");
  EXPECT_EQ(spool("restart 1"), "");
  expectPrintedOnce();
}

TEST_F(HalfPrintedStory, ItIsCancelled) {
  printUntilJam(kLong);
  EXPECT_EQ(spool("cancel 1"), "");
  device_->order("jam 0");
  waitFor("cancelled");
  EXPECT_LT(getDocument(1).size(), kLong);
  spool("print Office " + write("again.prn", document_ = document_.substr(kLong - kShort)));
  expectPrintedOnce();
}

TEST_F(HalfPrintedStory, TheSpoolerIsKilled) {
  printUntilJam(kLong);
  spooler_->kill();
  spooler_.emplace(startSpooler());
  expectPrintedOnce();
}

struct Loss {
  const char* name;
  bool isLong, showsErrors, awaitsTrueEnd;
};
void PrintTo(const Loss& loss, std::ostream* out) {
  *out << loss.name;
}

class LostHostStory : public HalfPrintedStory, public testing::WithParamInterface<Loss> {};
INSTANTIATE_TEST_SUITE_P(, LostHostStory,
                         testing::Values(Loss{"UnderAWrite", true, true, false},
                                         Loss{"UnderAWriteThatHidesErrors", true, false, false},
                                         Loss{"UnderTheEnd", false, true, false},
                                         Loss{"UnderTheTrueEnd", false, true, true}));

TEST_P(LostHostStory, TheDocumentBeginsAgain) {
  set("Settings", "ShowErrors", GetParam().showsErrors);
  if (GetParam().awaitsTrueEnd) askForTrueEnd();
  printUntilJam(GetParam().isLong ? kLong : kShort);
  killHost();
  EXPECT_THAT(spool("jobs"), Not(HasSubstr(" printed\n")));
  expectPrintedOnce();
}

/// The printer is asked to report the end of each job, or not.
class TrueEndStory : public HalfPrintedStory, public testing::WithParamInterface<bool> {
protected:
  TrueEndStory() {
    if (GetParam()) askForTrueEnd();
  }
};
INSTANTIATE_TEST_SUITE_P(, TrueEndStory, testing::Bool(),
                         [](auto& info) { return std::string(info.param ? "Reported" : "Unreported"); });

TEST_P(TrueEndStory, TheCableIsOutForTenMinutes) {
  printUntilJam(kShort);
  device_->order("unplug");
  device_->order("jam 0");
  expectToWait(10);
  device_->order("plug");
  expectPrintedOnce();
}

/// It has the first part no more, and takes the rest for a document without a job.
TEST_P(TrueEndStory, ThePrinterIsSwitchedOffAndOnAndIsGoneThen) {
  printUntilJam(kShort);
  device_->order("power on");
  device_->order("jam 0");
  device_->waitForOutput("is not the last one");
  device_->order("unplug");
  waitFor("error: not marked as printed");
}

/// The printer has it all, and has not said so yet when somebody dies who waits for that.
class FinishingStory : public HalfPrintedStory, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, FinishingStory, testing::Values("Host", "Spooler"),
                         [](auto& info) { return std::string(info.param); });

TEST_P(FinishingStory, TheDocumentComesTwice) {
  device_->order("linger 1000");
  spool("print Office " + write("short.prn", document_ = kLetter));
  device_->waitForOutput("is all printed?");
  if (GetParam() == std::string("Host")) {
    killHost();
  } else {
    spooler_->kill();
    spooler_.emplace(startSpooler());
  }
  device_->order("linger 0");
  waitFor(" printed\n");
  EXPECT_THAT(getDocuments(), testing::ElementsAre(kLetter, kLetter));
}

TEST_F(HalfPrintedStory, ThePrinterRefusesADocument) {
  spool("print Office " + write("first.prn", kLetter) + " --wait");
  device_->order("reject 1");
  spool("print Office " + write("second.prn", kLetter));
  waitFor("The printer refuses the document");
  waitFor("second.prn               " + std::to_string(kLetter.size()) + " of " +
          std::to_string(kLetter.size()) + "                 printed\n");
  EXPECT_THAT(getDocuments(), testing::ElementsAre(kLetter, kLetter));
}

/// Any program may cancel any job, as status windows do.
class CancelStory : public HalfPrintedStory {
protected:
  CancelStory() {
    EXPECT_EQ(call<api::KivInitialize>(), 0);
    for (LONG* id : {&owner_, &other_}) EXPECT_EQ(call<api::KivGetClientId>(id, nullptr), 0);
  }
  ~CancelStory() override { EXPECT_EQ(call<api::KivUninitialize>(), 0); }

  void print(const std::string& document) {
    EXPECT_EQ(call<api::KivStartJobPrinter>(owner_, 8193, 1, "Office", "PC", "doc", "ann"), 0);
    const auto size = static_cast<LONG>(document.size());
    LONG written = 0;
    EXPECT_EQ(call<api::KivWritePrinter>(owner_, 8193, reinterpret_cast<const BYTE*>(document.data()), size,
                                         &written),
              0);
    EXPECT_EQ(written, size);
  }
  /// Answers what the end of the job says when somebody has canceled it. The printer gets the first block at most.
  LONG printCanceled(LONG canceller) {
    device_->order("jam 1000");
    print(std::string(600'000, 'x'));
    EXPECT_EQ(call<api::KivCancelJobPrinter>(canceller, 8193), 0);
    device_->order("jam 0");
    return call<api::KivEndJobPrinter>(owner_, 8193);
  }

  LONG owner_ = 0, other_ = 0;
};

TEST_F(CancelStory, ADocumentOfTheSpooler) {
  document_ = std::string(3'000'000, 'x') + kLetter;
  device_->order("jam 131072");
  spool("print Office " + write("long.prn", document_));
  device_->waitForOutput("printer: jammed");
  EXPECT_EQ(call<api::KivCancelJobPrinter>(other_, 8193), 0);
  device_->order("jam 0");
  waitFor("cancelled\n");
  document_ = kLetter;
  spool("print Office " + write("next.prn", kLetter));
  expectPrintedOnce();
}

TEST_F(CancelStory, AJobOfAProgram) {
  EXPECT_EQ(call<api::KivDiscovery>(owner_, "USB1", ""), 0);
  EXPECT_EQ(call<api::KivOpenPrinter>(owner_, 8193), 0);
  print(kLetter);  // a printer's first block of all goes past its queue
  EXPECT_EQ(call<api::KivEndJobPrinter>(owner_, 8193), 0);
  EXPECT_EQ(printCanceled(other_), static_cast<LONG>(ERROR_CANCELLED));
  EXPECT_EQ(printCanceled(owner_), 0);
  EXPECT_EQ(call<api::KivClosePrinter>(owner_, 8193), 0);
}

/// What programs read of the queue's first document.
std::string readStatus() {
  char name[] = "Office";
  HANDLE printer;
  EXPECT_TRUE(OpenPrinterA(name, &printer, nullptr));
  std::vector<BYTE> jobs(4096);
  DWORD needed, count = 0;
  EXPECT_TRUE(EnumJobsA(printer, 0, 1, 1, jobs.data(), static_cast<DWORD>(jobs.size()), &needed, &count));
  ClosePrinter(printer);
  const char* status = count ? reinterpret_cast<JOB_INFO_1A*>(jobs.data())->pStatus : nullptr;
  return status ? status : "";
}

TEST_F(HalfPrintedStory, TheQueueSaysWhyItStandsStill) {
  printUntilJam(kShort);
  platform::Program print = computer().start("spool print Office " + write("next.prn", kLetter) + " --wait");
  const std::string waiting = "Waiting for the printer: is it busy, out of paper or its cover open?",
                    away = "The printer is away: is it plugged in and switched on?";
  waitFor("printing: " + waiting);
  EXPECT_EQ(readStatus(), waiting);
  device_->order("unplug");
  waitFor("printing: " + away);
  EXPECT_EQ(readStatus(), away);
}

}  // namespace
}  // namespace kiv
