#include "ui/util/shell/CFileName.h"

#include <gtest/gtest.h>

#include <fstream>

#include "platform/computer/Computer.h"

using kiv::CFileName;
using platform::Computer;

TEST(FileName, HasItsParts) {
  struct {
    const char *name, *drive, *root, *file, *title, *extension;
  } const kCases[] = {
      {"C:\\Temp\\report.txt", "C:\\", "C:\\Temp\\", "report.txt", "report", ".txt"},
      {"C:\\My.Files\\report", "C:\\", "C:\\My.Files\\", "report", "report", ""},
      {"archive.tar.gz", "\\", "", "archive.tar.gz", "archive.tar", ".gz"},
      {"C:report.txt", "C:\\", "C:", "report.txt", "report", ".txt"},
      {"", "\\", "", "", "", ""},
  };
  for (auto& [name, drive, root, file, title, extension] : kCases) {
    const CFileName parts(name);
    EXPECT_EQ(parts.GetDrive(), drive) << name;
    EXPECT_EQ(parts.GetRoot(), root) << name;
    EXPECT_EQ(parts.GetFileName(), file) << name;
    EXPECT_EQ(parts.GetFileTitle(), title) << name;
    EXPECT_EQ(parts.GetFileExtension(), extension) << name;
  }
}

TEST(FileName, KnowsWhichCharactersNoNameHas) {
  EXPECT_FALSE(CFileName("C:\\a\\b?.txt").IsFilenameValid());
  EXPECT_TRUE(CFileName("C:\\a\\b?.txt").IsFilepathValid());
  EXPECT_FALSE(CFileName("C:\\a|\\b.txt").IsFilepathValid());
  EXPECT_FALSE(CFileName("b.t<t").IsFilextnValid());
  EXPECT_TRUE(CFileName("b.t<t").IsFilenameValid());
}

TEST(FileName, FindsWhatIsThere) {
  std::filesystem::create_directories(Computer::own().file("C:\\Scans"));
  std::ofstream(Computer::own().file("C:\\Scans\\page.txt")) << "1";
  struct {
    const char* name;
    bool isThere, isFolder;
    const char* kind;
  } const kCases[] = {
      {"C:\\", true, true, "Local Disk"},
      {"Q:\\", false, false, ""},
      {"C:\\Scans", true, true, "File Folder"},
      {"C:\\Scans\\", true, true, "File Folder"},
      {"C:\\Scans\\page.txt", true, false, "TXT File"},
      {"C:\\Scans\\other.txt", false, false, ""},
      {"", false, false, ""},
  };
  for (auto& [name, isThere, isFolder, kind] : kCases) {
    EXPECT_EQ(CFileName(name).Exist(), isThere) << name;
    EXPECT_EQ(CFileName(name).IsFolder() != FALSE, isFolder) << name;
    EXPECT_EQ(CFileName(name).GetDescription(), kind) << name;
  }
}

TEST(FileName, LosesItsFolder) {
  CString name = "C:\\Temp\\";
  EXPECT_FALSE(CFileName::RemoveDirectoryA(name));
  EXPECT_EQ(name, "C:\\Temp\\");
  name = "C:\\Temp\\report.txt";
  EXPECT_EQ(CFileName::ConvertToUserTempPath(name), 16);
  EXPECT_EQ(name, "C:\\WINDOWS\\TEMP\\report.txt");
  EXPECT_TRUE(CFileName::RemoveDirectoryA(name));
  EXPECT_EQ(name, "report.txt");
  EXPECT_FALSE(CFileName::RemoveDirectoryA(name));
}
