// A program is killed in its scan, and another one waits for the scanner.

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

/// The scanner stands still meanwhile, for longer than the system waits for the end of the first scan.
TEST_F(ClientStory, GetTheirOwnPictureBehindAKilledScan) {
  static Guarded<std::string> scanned;
  static Event isOver;
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD size) {
    const bool isPicture = data[2] == 'd';
    if (isPicture) scanned.change([&](std::string& all) { all.append(data + 8, data + size); });
    if (!isPicture) isOver.set();
    return 0;
  };
  std::string picture(3'000'000, '\0');
  for (size_t i = 0; i < picture.size(); ++i) picture[i] = static_cast<char>(i * i / 1000);
  std::ofstream(computer().file("C:\\page.raw"), std::ios::binary) << picture;
  start();
  device_.order("scan C:\\page.raw");
  ASSERT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
  platform::Program victim = computer().start("victim");
  victim.waitForOutput("scans");
  device_.order("delay 4000");
  victim.kill();

  LONG code = 5;
  for (int tries = 0; code == 5 && tries < 600; ++tries) {
    computer().jumpClock(std::chrono::milliseconds(200));
    Sleep(10);
    code = call_(api::KivStartJobScanner(), id_, 8593, "");
  }
  EXPECT_EQ(code, 1460) << "it still stands still";
  ASSERT_EQ(call_(api::KivRegisterForAsyncDataScanner(), id_, 8593, 1, onData), 0);
  for (int tries = 0; code != 0 && tries < 60; ++tries)
    code = call_(api::KivStartJobScanner(), id_, 8593, "");
  ASSERT_EQ(code, 0);
  EXPECT_TRUE(isOver.wait(60'000));
  EXPECT_TRUE(scanned.get() == picture) << scanned.get().size();
  EXPECT_EQ(call_(api::KivEndJobScanner(), id_, 8593), 0);
  EXPECT_EQ(call_(api::KivCloseScanner(), id_, 8593), 0);
  EXPECT_THAT(device_.output(), testing::Not(testing::HasSubstr("FAILURE")));
  end();
}

}  // namespace
}  // namespace kiv
