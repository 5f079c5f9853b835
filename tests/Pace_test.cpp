// Printers rest while their head moves: they take some hundred kilobytes, then nothing for seconds, then more. A head
// that has to wait for the computer leaves a stripe.

#include "tests/kit/PrintStory.h"

namespace kiv {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

class PaceStory : public PrintStory, public testing::WithParamInterface<const char*> {
protected:
  PaceStory() {
    const std::string kind = GetParam();
    if (kind == "Usb") plugIn("--bytes no");
    if (kind == "Network") connectToNetwork();
    if (kind == "OlderNetwork") connectToOlderNetwork("Office");
  }
  ~PaceStory() override { computer().setClockSpeed(1); }

  const std::string document_ =
      write("photo.prn", std::string(4'000'000, 'x') + "\x1B*\x82" + std::string(4, '\0') + "\xAC");
};
INSTANTIATE_TEST_SUITE_P(, PaceStory, testing::Values("Usb", "Network", "OlderNetwork"),
                         [](auto& info) { return std::string(info.param); });

/// On the computer's slow clock a rest takes no time, and much work little. What is left is who sleeps on the way.
TEST_P(PaceStory, ThePrinterGetsMoreAsSoonAsItIsReady) {
  device_->order("pace 900000 500");
  computer().setClockSpeed(0.05);
  const DWORD start = GetTickCount();
  EXPECT_THAT(spool("print Office " + document_ + " --wait"), EndsWith("printed\n"));
  EXPECT_LT(GetTickCount() - start, 1900u) << device_->output();
}

TEST_P(PaceStory, PeopleAreToldOfALongRestAndThePrinterGoesOnAtOnce) {
  device_->order("jam 2000000");
  spool("print Office " + document_);
  device_->waitForOutput("printer: jammed");
  computer().setClockSpeed(0.05);
  for (int step : {0, 500, 2000}) {  // until all are full on the way, and the spooler hears of it
    computer().jumpClock(std::chrono::milliseconds(step));
    Sleep(25);
  }
  EXPECT_THAT(spool("jobs"), Not(HasSubstr("cable")));
  computer().setClockSpeed(1);
  waitForJobs("is it out of paper, or its cable pulled?", std::chrono::milliseconds(500));
  computer().setClockSpeed(0.05);
  const DWORD start = GetTickCount();
  device_->order("jam 0");
  device_->waitForOutput("printer: job 1: 4000008 bytes");
  EXPECT_LT(GetTickCount() - start, 1900u);
}

}  // namespace
}  // namespace kiv
