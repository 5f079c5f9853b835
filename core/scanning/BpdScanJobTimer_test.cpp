/*
 * Measures how long the watchdog waits after its last sign of life, on a clock that is sped up.
 * Each row of the table is played by time on a thread of its own, and the result comes back as
 * that thread's exit code. The second test checks which steps are taken after a stop and a
 * repeated start.
 */
#include "core/scanning/BpdScanJobTimer.h"

#include <gtest/gtest.h>

#include <vector>

#include "platform/computer/Computer.h"

namespace kiv {
namespace {

using Timer = BpdScanJobTimer;

constexpr double kSpeed = 10;
constexpr DWORD kSlack = 4000;  // a busy machine is late

struct Scan {
  std::vector<DWORD> signs;  // one every 3 s
  DWORD patience;            // after the last one
  DWORD multiplier = 1;
};

/// How long the watchdog waited after the last sign of life.
DWORD time(const Scan& scan) {
  Timer timer;
  Event isOver;
  DWORD end = 0;
  timer.setMultiplier(scan.multiplier);
  DWORD last = GetTickCount();
  timer.start([&] {
    end = GetTickCount();
    isOver.set();
  });
  for (DWORD sign : scan.signs) {
    Sleep(3000);
    // Read before the sign is given, so the measured wait does not come out too short.
    last = GetTickCount();
    timer.setPhase(sign);
  }
  isOver.wait(INFINITE);
  timer.finish();
  return end - last;
}

class BpdScanJobTimerTest : public testing::Test {
protected:
  ~BpdScanJobTimerTest() override { platform::Computer::own().setClockSpeed(1); }
};

TEST_F(BpdScanJobTimerTest, WaitsAsLongAsTheLastSignOfLifeAllows) {
  platform::Computer::own().setClockSpeed(kSpeed);
  // The wait counts from the last sign, and signs are 3 s apart: after two READ_ERRORs the 6000 of
  // the first has 3000 left.
  const std::vector<Scan> scans = {
      {{}, 25000},
      {{}, 50000, 2},
      {{Timer::WARMING}, 90000},
      {{Timer::SCAN_DATA}, 15000},
      {{Timer::SCAN_DATA, Timer::SCAN_DATA}, 6000},
      {{Timer::SCAN_DATA, Timer::SCAN_DATA, Timer::PAGE_START, Timer::SCAN_DATA}, 15000},
      {{Timer::PAGE_START}, 6000},
      {{Timer::PAGE_END}, 15000},
      {{Timer::CANCELING}, 10000},
      {{Timer::READ_ERROR}, 6000},
      {{Timer::READ_ERROR, Timer::READ_ERROR}, 3000},  // the second one is no sign
      {{Timer::READ_ERROR, Timer::SCAN_DATA}, 15000},
  };
  // The rows run side by side, so the test takes as long as the slowest: 3000 + 90000 ms on the
  // fast clock.
  std::vector<std::unique_ptr<Thread>> threads;
  for (const Scan& scan : scans) {
    threads.push_back(std::make_unique<Thread>([&scan](ThreadRun&) { return time(scan); }));
    threads.back()->launch();
  }
  for (size_t i = 0; i < scans.size(); ++i) {
    threads[i]->join(INFINITE);
    DWORD waited = 0;
    EXPECT_TRUE(threads[i]->getExitCode(waited));
    // A patience of 6000 accepts 5900 to 9999.
    EXPECT_GE(waited + 100, scans[i].patience) << i;
    EXPECT_LT(waited, scans[i].patience + kSlack) << i;
  }
}

TEST_F(BpdScanJobTimerTest, SaysNothingAfterItsEnd) {
  platform::Computer::own().setClockSpeed(1000);
  Timer timer;
  std::atomic<int> expired = 0;
  timer.start([&] { expired += 1; });
  timer.stop();
  timer.start([&] { expired += 10; });
  timer.start([&] { expired += 100; });  // it runs already
  while (expired == 0) Sleep(1000);
  timer.finish();
  // Each step adds its own digit: 11 would mean that the stopped one ran too, 110 that the third
  // start was not ignored.
  EXPECT_EQ(expired, 10);
}

}  // namespace
}  // namespace kiv
