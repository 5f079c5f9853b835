#include "core/calls/SystemLifetime.h"

#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

/// The fixture has started the library once.
using SystemLifetimeTest = CoreFixture;

TEST_F(SystemLifetimeTest, EndsWithItsLastUserAndStartsAgain) {
  addDevice();
  EXPECT_EQ(SystemLifetime::start(module_), 0);
  EXPECT_EQ(SystemLifetime::end(), 0);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(SystemLifetime::end(), 0);
  EXPECT_EQ(SystemLifetime::end(), 0);
  EXPECT_EQ(SystemLifetime::start(module_), 0);
  EXPECT_EQ(open(7, 8193), 6);  // the families of a test do not come back by themselves
  registerFamilies<PlainPrinter>();
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

}  // namespace
}  // namespace kiv
