#include "core/handles/ScannerHandle.h"

#include <gtest/gtest.h>

#include <functional>

namespace kiv {
namespace {

/// Answers what the test wants, and writes down what it is asked.
class ScriptedScanner : public Scanner {
public:
  int doOpen() override { return 0; }
  int doClose() override { return calls += "close ", 0; }

  std::string calls;
  int endCode = 0, cancelCode = 0;
  bool isInJobAfterEnd = false;
  std::function<void()> beforeStart = [] {};

protected:
  int doStartJob(LONG, const char*) override { return beforeStart(), calls += "start ", 0; }
  int doEndJob(LONG clientId) override { return calls += "end" + std::to_string(clientId) + " ", endCode; }
  int doCancelJob(LONG) override { return calls += "cancel ", cancelCode; }
  bool doIsInJob() override { return isInJobAfterEnd; }
  void doAbandonJob() override { calls += "abandon "; }
};

class ScannerHandleTest : public testing::Test {
protected:
  ScannerHandleTest() {
    for (LONG client : {7, 9}) EXPECT_EQ(handle_.open(client), 0);
    EXPECT_EQ(handle_.startJob(7, nullptr), 0);
    scanner_->calls.clear();
  }
  std::string close(LONG clientId) {
    bool hadOpen = false;
    EXPECT_EQ(handle_.close(clientId, hadOpen), 0);
    EXPECT_TRUE(hadOpen);
    return std::exchange(scanner_->calls, "");
  }

  const std::shared_ptr<ScriptedScanner> scanner_ = std::make_shared<ScriptedScanner>();
  ScannerHandle handle_{scanner_};
};

TEST_F(ScannerHandleTest, LetsItsOwnerTryAgainToEndAJob) {
  EXPECT_EQ(handle_.endJob(9), 5);
  scanner_->endCode = 1;
  scanner_->isInJobAfterEnd = true;
  EXPECT_EQ(handle_.endJob(7), 1);
  EXPECT_EQ(handle_.startJob(9, nullptr), 5);
  scanner_->isInJobAfterEnd = false;
  EXPECT_EQ(handle_.endJob(7), 1);
  EXPECT_EQ(handle_.startJob(9, nullptr), 0);
}

TEST_F(ScannerHandleTest, IsFreeWhenTheJobsOwnerHasLeft) {
  EXPECT_EQ(close(7), "cancel end7 close ");
  EXPECT_EQ(handle_.startJob(9, nullptr), 0);
  EXPECT_EQ(handle_.cancelJob(7), 0);
  scanner_->calls.clear();
  scanner_->endCode = 87;
  scanner_->isInJobAfterEnd = true;
  EXPECT_EQ(close(9), "end9 abandon close ");
}

TEST_F(ScannerHandleTest, EndsAJobThatBeginsJustWhenItsOwnerHasLeft) {
  EXPECT_EQ(handle_.endJob(7), 0);
  scanner_->calls.clear();
  scanner_->cancelCode = 1;  // there is nothing to cancel yet
  scanner_->beforeStart = [this] { EXPECT_EQ(close(7), "cancel end7 "); };
  EXPECT_EQ(handle_.startJob(7, nullptr), 0);
  EXPECT_EQ(scanner_->calls, "start cancel end7 close ");
  scanner_->beforeStart = [] {};
  EXPECT_EQ(handle_.startJob(9, nullptr), 0);
}

}  // namespace
}  // namespace kiv
