// A program or the host is killed in a scan, and somebody else wants the scanner.

#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/ClientStory.h"

namespace kiv {
namespace {

TEST_PROGRAM(victim) {
  const Caller call;
  LONG id = 0;
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE*, DWORD) {
    static std::atomic<bool> isTold = false;
    return isTold.exchange(true) ? 0 : puts("scans");
  };
  if (call.start(id) || call(api::KivOpenScanner(), id, 8593) ||
      call(api::KivRegisterForAsyncDataScanner(), id, 8593, 1, onData) ||
      call(api::KivStartJobScanner(), id, 8593, ""))
    return 1;
  Sleep(INFINITE);
  return 0;
}

class GivenUpScans : public ClientStory {
protected:
  GivenUpScans() {
    for (size_t i = 0; i < picture_.size(); ++i) picture_[i] = static_cast<char>(i * i / 1000);
    std::ofstream(computer().file("C:\\page.raw"), std::ios::binary) << picture_;
    start();
    device_.order("scan C:\\page.raw");
    victim_.emplace(computer().start("victim"));
    victim_->waitForOutput("scans");
  }

  void listen() { ASSERT_EQ(call_(api::KivRegisterForAsyncDataScanner(), id_, 8593, 1, take), 0); }
  LONG scan() { return call_(api::KivStartJobScanner(), id_, 8593, ""); }
  void expectOwnPicture() {
    EXPECT_TRUE(isOver_.wait(60'000));
    EXPECT_TRUE(scanned_.get() == picture_) << scanned_.get().size();
    EXPECT_EQ(call_(api::KivEndJobScanner(), id_, 8593), 0);
    EXPECT_EQ(call_(api::KivCloseScanner(), id_, 8593), 0);
    EXPECT_THAT(device_.output(), testing::Not(testing::HasSubstr("FAILURE")));
    end();
  }

  std::optional<platform::Program> victim_;

private:
  static int take(LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD size) {
    const bool isPicture = data[2] == 'd';
    if (isPicture) scanned_.change([&](std::string& all) { all.append(data + 8, data + size); });
    if (!isPicture) isOver_.set();
    return 0;
  }

  std::string picture_ = std::string(3'000'000, '\0');
  static inline Guarded<std::string> scanned_;
  static inline Event isOver_{true};
};

/// The scanner stands still meanwhile, for longer than the system waits for the end of the first scan.
TEST_F(GivenUpScans, LeaveNothingToTheNextProgram) {
  ASSERT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
  device_.order("delay 4000");
  victim_->kill();
  LONG code = 5;
  for (int tries = 0; code == 5 && tries < 600; ++tries) {
    computer().jumpClock(std::chrono::milliseconds(200));
    Sleep(10);
    code = scan();
  }
  EXPECT_EQ(code, 1460) << "it still stands still";
  listen();
  for (int tries = 0; code != 0 && tries < 60; ++tries) code = scan();
  ASSERT_EQ(code, 0);
  expectOwnPicture();
}

TEST_F(GivenUpScans, LeaveNothingToTheNextHost) {
  killHost();
  victim_->kill();
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
  ASSERT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
  listen();
  ASSERT_EQ(scan(), 0);
  expectOwnPicture();
}

}  // namespace
}  // namespace kiv
