// Trouble that comes when the printer has a part of the document already, and the rest is on its way.

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::HasSubstr;
using testing::Not;

class HalfPrintedStory : public PrintStory {
protected:
  /// The buffers on the way take a short one whole, so the spooler is at its end already. For a long one it still writes.
  static constexpr size_t kShort = 100'000, kLong = 4'000'000;

  HalfPrintedStory() { plugIn("--bytes no"); }

  void printUntilJam(size_t size) {
    for (int line = 0; document_.size() < size; ++line) document_ += "line " + std::to_string(line) + "\n";
    document_ += std::string("\x1B*\x82\0\0\0\0\xAC", 8);
    device_->order("jam 20000");
    spool("print Office " + write("half.prn", document_));
    device_->waitForOutput("printer: jammed");
  }
  /// Until `spool jobs` says so; time flies meanwhile.
  void waitFor(const std::string& text) {
    for (int look = 0; spool("jobs").find(text) == std::string::npos; ++look) {
      ASSERT_LT(look, 1200) << text << " does not appear in:\n" << spool("jobs") << device_->output();
      computer().jumpClock(std::chrono::milliseconds(500));
      Sleep(50);
    }
  }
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

}  // namespace
}  // namespace kiv
