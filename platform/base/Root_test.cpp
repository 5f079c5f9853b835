#include "platform/base/Root.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestUser.h"

namespace {

/// An earlier version let everybody do everything there, and own what he had made first.
TEST(Root, AnAdministratorsProgramTakesTheOpenFoldersBack) {
  const std::string computer = platform::Computer::own().root();
  const uid_t stranger = mayBecomeOrdinaryUser() ? kOrdinaryUser : geteuid();
  const std::string kOpen[] = {computer + "/drives/c", computer + "/run", computer + "/run/obj"};
  for (auto& folder : kOpen) ASSERT_EQ(chmod(folder.c_str(), 0777), 0);
  ASSERT_EQ(chown(kOpen[2].c_str(), stranger, static_cast<gid_t>(-1)), 0);
  platform::makeComputer(computer);
  for (auto& folder : kOpen) {
    struct stat found;
    ASSERT_EQ(stat(folder.c_str(), &found), 0);
    EXPECT_EQ(found.st_mode & 07777, 01777u) << folder;
    EXPECT_EQ(found.st_uid, geteuid()) << folder;
  }
}

}  // namespace
