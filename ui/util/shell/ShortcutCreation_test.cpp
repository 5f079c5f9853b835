#include "ui/util/shell/ShortcutCreation.h"

#include <gtest/gtest.h>
#include <shlobj.h>

#include "platform/computer/Computer.h"
#include "platform/computer/Desk.h"

using kiv::ShortcutCreation;
using platform::Computer;

namespace {

constexpr char kDesktop[] = "C:\\Documents and Settings\\All Users\\Desktop\\";
constexpr char kTarget[] = "C:\\Program Files\\X\\status.exe";

/// To the target, without an icon of its own.
HRESULT link(const char* name, int location = ShortcutCreation::kDesktop, const char* subFolder = "") {
  return ShortcutCreation().CreateShortcut(kTarget, "", name, "", 0, false, false, location, subFolder);
}
bool exists(const std::string& path) {
  return std::filesystem::exists(Computer::own().file(path));
}

}  // namespace

TEST(ShortcutCreation, SaysWhatToStartWhereAndWithWhichIcon) {
  EXPECT_EQ(ShortcutCreation().CreateShortcut(kTarget, "/T=100", "Status Monitor", kTarget, 1, true, false,
                                              ShortcutCreation::kDesktop),
            0);
  const std::string file = Computer::own().read(std::string(kDesktop) + "Status Monitor.lnk");
  ASSERT_EQ(file.size(), 215u);
  EXPECT_EQ(file[20], 0x72);
  EXPECT_EQ(file[56], 1);
  // Each text has its length before it.
  const std::string texts("\x12\0C:\\Program Files\\X\x06\0/T=100\x1D\0C:\\Program Files\\X\\status.exe", 59);
  EXPECT_EQ(file.substr(152, texts.size()), texts);
}

TEST(ShortcutCreation, FindsThePlaceOfEachName) {
  EXPECT_EQ(link("A.LNK of mine"), 0);
  EXPECT_TRUE(exists(std::string(kDesktop) + "A.LNK of mine")) << "it has an extension";
  EXPECT_EQ(link("Root", 4), 0);
  EXPECT_TRUE(exists("C:\\Root.lnk"));

  constexpr char kPrograms[] = "C:\\Documents and Settings\\All Users\\Start Menu\\Programs\\";
  EXPECT_EQ(link("Status", ShortcutCreation::kPrograms, "Vorn"), HRESULT_FROM_WIN32(ERROR_PATH_NOT_FOUND));
  auto makeFolder = [] {
    return ShortcutCreation().CreateShortcut("", "", "Vorn", "", 0, false, true, ShortcutCreation::kPrograms);
  };
  EXPECT_EQ(makeFolder(), 0);
  EXPECT_EQ(makeFolder(), -1) << "it is there already";
  EXPECT_EQ(link("Status", ShortcutCreation::kPrograms, "Vorn"), 0);
  EXPECT_TRUE(exists(std::string(kPrograms) + "Vorn\\Status.lnk"));
}

TEST(ShortcutCreation, WorksInEveryApartment) {
  platform::Desk desk;
  auto other = desk.run([] {
    CoInitializeEx(nullptr, COINIT_MULTITHREADED);
    HRESULT code = link("Other");
    CoUninitialize();
    return code;
  });
  EXPECT_EQ(other.get(), 0);
  EXPECT_TRUE(exists(std::string(kDesktop) + "Other.lnk"));
}

TEST(ShortcutCreation, GoesBelowWindowsWhenNobodyKnowsTheFolder) {
  Computer::own().importRegistry(
      "REGEDIT4\n[-HKEY_LOCAL_MACHINE\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\Shell "
      "Folders]\n");
  std::filesystem::create_directories(Computer::own().file("C:\\WINDOWS\\All Users\\Start Menu"));
  ShortcutCreation creation;
  auto create = [&](const char* name) {
    return creation.CreateShortcut(kTarget, "", name, "", 0, false, false, ShortcutCreation::kStartMenu);
  };
  EXPECT_EQ(create("Status"), 0);
  EXPECT_TRUE(exists("C:\\WINDOWS\\All Users\\Start Menu\\Status.lnk"));
  EXPECT_EQ(create("Again"), 0);
  char own[MAX_PATH];
  SHGetSpecialFolderPathA(nullptr, own, CSIDL_STARTMENU, FALSE);
  EXPECT_TRUE(exists(std::string(own) + "\\Again.lnk"))
      << "after a failure the user's own folder is asked for, too";
}

TEST(ShortcutCreationOn98, GoesToTheUsersOwnDesktop) {
  EXPECT_EQ(link("Status"), 0);
  EXPECT_TRUE(exists("C:\\WINDOWS\\Desktop\\Status.lnk"));
}
