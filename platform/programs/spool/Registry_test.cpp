// What the spooler knows of its printers stands in the registry.

#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/Computer.h"

using platform::Computer;
using platform::Program;

namespace {

class SpoolerAndRegistry : public testing::Test {
protected:
  void SetUp() override {
    ASSERT_EQ(computer_.start("spool printer add Office --port C:\\out.prn").wait(), 0u);
  }
  void damage(const std::string& file) {
    for (const char* suffix : {"", "-wal", "-shm"})
      std::ofstream(computer_.root() / "registry" / (file + suffix)) << "no registry";
  }
  Computer computer_;
};

TEST_F(SpoolerAndRegistry, SayThatThePrintersCannotBeRead) {
  damage("machine");
  EXPECT_EQ(computer_.start("spoolsv").wait(), 1u);
  EXPECT_EQ(computer_.start("spool printers").wait(), 1u);
}

/// Every user can do that.
TEST_F(SpoolerAndRegistry, DoWithoutThePartThatIsOpenToEverybody) {
  damage("open/open");
  Program spooler = computer_.start("spoolsv"), printers = computer_.start("spool printers");
  spooler.waitForOutput("ready");
  EXPECT_EQ(printers.wait(), 0u);
  EXPECT_EQ(printers.output().find("Office"), 0u);
}

}  // namespace
