// Documents of any size: what they may need, and what happens where there is no room for them.

#include "platform/computer/FullDisk.h"
#include "platform/computer/TestProgram.h"
#include "tests/driver/DriverStory.h"
#include "tests/driver/drawings.h"

namespace kiv {
namespace {

/// Until a page or the document is refused; says how.
TEST_PROGRAM(drawsWithoutEnd) {
  constexpr int kMostPages = 100;
  const Noise noise(600, 300);
  Drawing drawing;
  bool isDone = drawing.start();
  for (int page = 0; isDone && page < kMostPages; ++page)
    isDone = drawing.page([&] { noise.draw(drawing, 100, 100); });
  if (isDone) isDone = drawing.end();
  printf("%s %u", isDone ? "printed" : "refused", GetLastError());
  return 0;
}

TEST_F(DriverStory, AFullDiskIsSaidToWhoDraws) {
  {
    const platform::FullDisk disk(spooler_->id(), 4'000'000);
    EXPECT_EQ(draw("drawsWithoutEnd"), "refused 112");
    EXPECT_EQ(spool("jobs"), "");
  }
  draw("drawsTwoPages");
  EXPECT_EQ(getSpooled(2).size(), 3252u);
}

/// Of any process: the most that it has had, in bytes. 0 when it is gone.
long getMostMemory(DWORD process) {
  std::ifstream status("/proc/" + std::to_string(process) + "/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with("VmHWM:")) return std::stol(line.substr(6)) * 1024;
  return 0;
}

#ifndef HOUSE_SANITIZED  // they need memory of their own
TEST_F(DriverStory, APageNeedsOneBandOfMemory) {
  constexpr long kBand = 4799L * 6260 * 3, kPhoto = 600 * 300 * 3, kRest = 32 << 20;
  setMemory("268435456");
  plugIn("--bytes no");
  draw("drawsPhotos 3");
  long most = 0;
  const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(4);
  while (stateOf(1).find("printed") == std::string::npos) {
    ASSERT_LT(std::chrono::steady_clock::now(), end) << spool("jobs") << device_->output();
    for (const auto& [process, program] : computer().getProcesses())
      if (program == "prochost.exe") most = std::max(most, getMostMemory(process));
  }
  EXPECT_GT(most, kBand);
  EXPECT_LT(most, kBand + kPhoto + kRest);
}
#endif

}  // namespace
}  // namespace kiv
