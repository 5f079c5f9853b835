#include "framework/base/OsVersion.h"

#include <gtest/gtest.h>

#include "framework/settings/SecurityEveryone.h"

namespace kiv {
namespace {

TEST(OsVersion, TellsXpAndItsServicePack) {
  const OsVersion& version = OsVersion::getInstance();
  EXPECT_TRUE(version.isNT() && version.isWin2000OrLater() && version.isWinXPOrLater());
  EXPECT_EQ(version.getVersion(), 6);
  EXPECT_EQ(version.getServicePackMajor(), 2);
}

TEST(OsVersionOnNt4, HidesTheServicePack) {
  const OsVersion& version = OsVersion::getInstance();
  EXPECT_TRUE(version.isNT() && !version.isWin2000OrLater());
  EXPECT_EQ(version.getVersion(), 4);
  EXPECT_EQ(version.getServicePackMajor(), 0);
}

TEST(OsVersionOn98, HasNoSecurity) {
  EXPECT_TRUE(OsVersion::getInstance().isWin9x());
  EXPECT_EQ(OsVersion::getInstance().getVersion(), 2);
  SecurityEveryone everyone(true);
  EXPECT_EQ(everyone.getSecurityAttributes()->lpSecurityDescriptor, nullptr);
  EXPECT_NO_THROW(everyone.doApply(HANDLE{}));
}

}  // namespace
}  // namespace kiv
