#include "driver/settings/CounterFile.h"

#include <gtest/gtest.h>

#include <vector>

#include "platform/computer/TestProgram.h"

namespace kiv {
namespace {

constexpr char kFile[] = "counts.ini", kSection[] = "Vorn X100 Series, USB001";

TEST_PROGRAM(countsPages) {
  for (int page = 0; page < 50; ++page) CounterFile(kFile).add(kSection, "TP", 1);
  return 0;
}

TEST(CounterFile, LosesNothingWhenPrintersFinishAtOnce) {
  std::vector<platform::Program> printers;
  for (int i = 0; i < 4; ++i) printers.push_back(platform::Computer::own().start("countsPages"));
  for (platform::Program& printer : printers) EXPECT_EQ(printer.wait(), 0u);
  EXPECT_EQ(CounterFile(kFile).get(kSection, "TP"), "200");
}

}  // namespace
}  // namespace kiv
