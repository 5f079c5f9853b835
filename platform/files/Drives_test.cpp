/*
 * Checks how drives look to a program while a disc comes and goes, and who may write to the common
 * folders. The program plays both sides: it asks through the Windows calls, and puts the disc in
 * by making the folder of drive D.
 */
#include <fileapi.h>
#include <gtest/gtest.h>
#include <windows.h>

#include "platform/computer/Computer.h"
#include "platform/computer/TestProgram.h"

using platform::Computer;

namespace {

// D: is a disc drive, and this program the one who puts discs in.
TEST_PROGRAM(usesDiscs) {
  const auto disc = Computer::own().root() / "drives/d";
  char drives[32] = "", fileSystem[8] = "";
  // Two entries of three characters, each with its null; the null that ends the list is not
  // counted. The second one therefore starts at 4.
  EXPECT_EQ(GetLogicalDriveStringsA(sizeof drives, drives), 8u);
  EXPECT_STREQ(drives + 4, "D:\\");
  EXPECT_EQ(GetDriveTypeA("C:\\"), DRIVE_FIXED);
  EXPECT_EQ(GetDriveTypeA("d:\\"), DRIVE_CDROM);
  EXPECT_EQ(GetDriveTypeA("E:\\"), DRIVE_NO_ROOT_DIR);
  auto look = [&] {
    // Cleared first, so that a code seen afterwards comes from this call.
    SetLastError(0);
    return GetVolumeInformationA("D:\\", nullptr, 0, nullptr, nullptr, nullptr, fileSystem,
                                 sizeof fileSystem);
  };
  WIN32_FIND_DATAA found;
  EXPECT_FALSE(look());
  EXPECT_EQ(GetLastError(), ERROR_NOT_READY);
  // Both the top and a path deep in the drive must blame the missing disc, not a missing file or
  // folder.
  for (const char* path : {"D:\\", "D:\\app1\\setup.exe"}) {
    EXPECT_EQ(GetFileAttributesA(path), INVALID_FILE_ATTRIBUTES);
    EXPECT_EQ(GetLastError(), ERROR_NOT_READY) << path;
  }
  EXPECT_EQ(FindFirstFileA("D:\\*", &found), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_NOT_READY);

  create_directory(disc);
  EXPECT_TRUE(look());
  EXPECT_STREQ(fileSystem, "CDFS");
  for (const char* name : {"french", "czech", "English"}) create_directory(disc / name);
  std::string names;
  const HANDLE search = FindFirstFileA("D:\\*", &found);
  do names += found.cFileName + std::string(" ");
  while (FindNextFileA(search, &found));
  FindClose(search);
  // Sorted without regard to case, and not in the order of creation: by bytes "English" would come
  // first.
  EXPECT_EQ(names, "czech English french ");
  remove_all(disc);
  EXPECT_FALSE(look());
  // The checks fail in another process than the test's own, which learns of it only by this exit
  // code.
  return testing::Test::HasFailure();
}

TEST(Drives, HaveDiscsThatComeAndGo) {
  EXPECT_EQ(Computer::own().start("usesDiscs", "disc=d").wait(), 0u);
}

TEST(Drives, KeepProgramsAndMenusInAdministratorsFolders) {
  namespace fs = std::filesystem;
  Computer computer;
  for (const char* path : {"C:\\Program Files", "C:\\Documents and Settings\\All Users"})
    EXPECT_EQ(status(computer.file(path)).permissions() & fs::perms::others_write, fs::perms::none) << path;
  // The folder above "All Users" must stay open to others, so the check is made for each folder by
  // itself.
  EXPECT_NE(status(computer.file("C:\\Documents and Settings")).permissions() & fs::perms::others_write,
            fs::perms::none);
}

}  // namespace
