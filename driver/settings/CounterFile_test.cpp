/*
 * Checks that counts from several programs add up, and that another user's mutex of the same name
 * does not hold them up. Two small programs, started as processes, do the counting and the
 * blocking.
 */
#include "driver/settings/CounterFile.h"

#include <gtest/gtest.h>

#include <vector>

#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"

namespace kiv {
namespace {

constexpr char kFile[] = "counts.ini", kSection[] = "Vorn X100 Series, USB001";

TEST_PROGRAM(countsPages) {
  // A new object for each count takes and frees the lock 50 times, so that the programs can take
  // turns.
  for (int page = 0; page < 50; ++page) CounterFile(kFile).add(kSection, "TP", 1);
  return 0;
}

TEST_PROGRAM(keepsCountersBusy) {
  becomeOrdinaryUser();
  Mutex lock(false, "VornCounterFile", true);
  lock.acquire(INFINITE);
  puts("keeps it");
  Sleep(INFINITE);
  return 0;
}

TEST(CounterFile, IsNotForStrangersToKeep) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  platform::Program stranger = platform::Computer::own().start("keepsCountersBusy");
  stranger.waitForOutput("keeps it");
  constexpr DWORD kPages = 10, kPatience = 2000;
  const DWORD start = GetTickCount();
  for (DWORD page = 0; page < kPages; ++page) CounterFile("kept.ini").add(kSection, "TP", 1);
  // If each count waited its full 2000 ms for the stranger, ten of them would take 20 seconds.
  EXPECT_LT(GetTickCount() - start, kPages * kPatience);
  EXPECT_EQ(CounterFile("kept.ini").get(kSection, "TP"), "10");
}

TEST(CounterFile, LosesNothingWhenPrintersFinishAtOnce) {
  std::vector<platform::Program> printers;
  for (int i = 0; i < 4; ++i) printers.push_back(platform::Computer::own().start("countsPages"));
  for (platform::Program& printer : printers) EXPECT_EQ(printer.wait(), 0u);
  EXPECT_EQ(CounterFile(kFile).get(kSection, "TP"), "200");
}

}  // namespace
}  // namespace kiv
