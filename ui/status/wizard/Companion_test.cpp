// The programs that come with the printer: which there are, and how their installers are called.

#include <gmock/gmock.h>

#include <fstream>

#include "platform/computer/Desk.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/Disc.h"
#include "ui/status/wizard/CompanionInstaller.h"
#include "ui/status/wizard/Languages.h"
#include "ui/util/dialogs/CallersResources.h"

namespace kiv {
namespace {

using platform::Computer;
using testing::ElementsAre;

constexpr char kPreload[] = "C:\\WINDOWS\\system32\\vrkaplc.ini";

void write(const std::string& file, const std::string& text = "") {
  const auto path = Computer::own().file(file);
  create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << text;
}

class Companions : public testing::Test {
protected:
  Companions() {
    Computer::own().set("disc", "d");
    Computer::own().add("disc", "e");
    insertDisc(1, 'd');
    TestKey("msfaxinstall_reg_path").set("msfaxinstall_reg_key", std::string(4, '\0'), REG_DWORD);
  }

  /// Installs all of them with that choice; has its result when the last installer has ended.
  std::future<void> install(CompanionInstaller::Choice choice = {}) {
    return desk_.run([this, choice] {
      CompanionInstaller installer(centre_, *apps_, nullptr, choice);
      installer.InstallBundledApplications();
      areInstalled_ = installer.AreAppsInstalled();
    });
  }
  /// A line for each installer that has run.
  static std::vector<std::string> installed() {
    std::istringstream text(Computer::own().read("C:\\installed.txt"));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line, '\r'); text.ignore()) lines.push_back(line);
    return lines;
  }
  void look() { apps_.emplace(centre_); }

  platform::Desk desk_;
  const OutsideLibrary options_ = PlayedOptions().load();
  const CallersResources texts_{"tsar.dll"};
  CTSATabDlg centre_;
  std::optional<CompanionApps> apps_;
  bool areInstalled_ = false;
};

}  // namespace

// ---- languages ----------------------------------------------------------------------------------------------

TEST_F(Companions, LieInFoldersOfTheirLanguages) {
  const struct {
    const char* name;
    bool ocrFlag;
    const char *folder, *number, *transform, *ocrLanguage;
  } kCases[] = {
      {"English", false, "english", "1033", "1033", "0"},
      {"hungarian", false, "hungaran", "1038", "1038", "17"},
      {"Portuguese", false, "portugal", "1046", "1033", "0"},
      {"Portuguese", true, "portbrzl", "1046", "2070", "13"},
      {"Portuguese (Brazil)", false, "portbrzl", "1046", "2070", "13"},
      {"Chinese (Simplified)", false, "chi_simp", "2052", "1033", "0"},
      {"Chinese (Simplified)", true, "chinese", "1049", "1033", "0"},
      {"Turkish", false, "turkish", "", "1033", "0"},
      {"french", false, "french", "1036", "1036", "3"},
      {"klingon", false, "klingon", "", "1033", "0"},
  };
  for (const auto& [name, ocrFlag, folder, number, transform, ocrLanguage] : kCases) {
    SCOPED_TRACE(name);
    const CString found = DisplayNameToFolder(name, ocrFlag);
    EXPECT_EQ(found, folder);
    EXPECT_EQ(GetLangID(found), number);
    EXPECT_EQ(GetTransformLangID(found), transform);
    EXPECT_EQ(GetOcrUiLanguage(found), ocrLanguage);
  }
  EXPECT_THAT(getLanguageNames("PORTBRZL", true), ElementsAre("Portuguese"));
  EXPECT_THAT(getLanguageNames("chi_trad", true), testing::IsEmpty());
  EXPECT_THAT(getLanguageNames("pictures", false), testing::IsEmpty());
}

// ---- what there is ------------------------------------------------------------------------------------------

TEST_F(Companions, AreNotTakenFromWhereEverybodyPutsFiles) {
  ejectDisc('d');
  write("C:\\vrkacd1.id");
  write("C:\\bundled_app1_dirname\\x");
  write("C:\\app1\\english\\x");
  write("bundled_app1_dirname\\x");
  look();
  EXPECT_EQ(apps_->cdRootPath, "");
  EXPECT_THAT(apps_->isOffered, testing::Each(false));
  EXPECT_TRUE(apps_->skipDialog);

  insertDisc(1, 'e');
  look();
  EXPECT_EQ(apps_->cdRootPath, "E:\\");
  EXPECT_THAT(apps_->isOffered, testing::Each(true));
  EXPECT_FALSE(apps_->skipDialog);
}

TEST_F(Companions, AreThoseOfACustomInstallation) {
  TestKey key("Software\\VornInkJet\\CustomInstall\\vrkb");
  key.set("InstallSoftwareFlag", std::string("\x24\0\0\0", 4), REG_BINARY);
  look();
  apps_->ResetInstallAppFlags();
  EXPECT_THAT(apps_->isOffered, ElementsAre(true, true, true, false, false, true));
  EXPECT_TRUE(CompanionApps::docInstall);
  EXPECT_EQ(key.get("InstallSoftwareFlag"), "");
  apps_->ResetInstallAppFlags();
  EXPECT_TRUE(apps_->isOffered[2]) << "nothing has been chosen since";
}

// ---- installers ---------------------------------------------------------------------------------------------

TEST_F(Companions, AreInstalledFromBothDiscs) {
  constexpr int kPlace = 100;
  look();
  insertDisc(2, 'e');
  CompanionInstaller::Choice choice;
  choice.languages[3] = "French";
  auto end = install(choice);
  desk_.window("Insert Disc").type(kPlace, "E:").key("Enter");
  end.get();
  EXPECT_TRUE(areInstalled_);
  EXPECT_THAT(
      installed(),
      ElementsAre("D:\\app0\\setup.exe|/L:1033", "D:\\app1\\setup.exe|-s|-a|/L:1033",
                  "D:\\app2\\setup.exe|D:\\app2\\|/qn TRANSFORMS=1033.mst ABBYYUILANG=0 INSTALLLEVEL=100",
                  "D:\\app3\\setup.exe|/L:", "E:\\app5\\setup.exe|/L:", "E:\\app4\\setup.exe|/L:"));
  const TestKey record("Software\\VornInkJet\\product_prefix\\registry_install_keyname");
  EXPECT_EQ(record.get("bundled_app3_dirname"), "1036");
  for (const char* value : {"bundled_apps_keyname", "OCR", "bundled_app1_dirname", "bundled_app4_dirname"})
    EXPECT_EQ(record.get(value), "1033") << value;
}

/// Looks what there is, and installs it when it is told to. Only programs that start later have the disc drives.
TEST_PROGRAM(installsFromDrives) {
  const OutsideLibrary options = PlayedOptions().load();
  const CallersResources texts("tsar.dll");
  CTSATabDlg centre;
  CompanionApps apps(centre);
  puts("ready");
  getchar();
  CompanionInstaller(centre, apps, nullptr).InstallBundledApplications();
  return 0;
}

TEST_F(Companions, AreLeftOutWithoutTheirDisc) {
  constexpr int kDiscIsIn = 6036;
  platform::Program program = Computer::own().start("installsFromDrives");
  program.waitForOutput("ready");
  insertDisc(2, 'd');
  program.tell("");
  desk_.window("Installation Disc").click(kDiscIsIn);
  desk_.window("Installation Disc").key("Escape");
  EXPECT_EQ(program.wait(), 0u);
  EXPECT_THAT(installed(), ElementsAre("D:\\app5\\setup.exe|/L:", "D:\\app4\\setup.exe|/L:"));
}

TEST_F(Companions, AreStartedWhereAMakerOfComputersHasPutThem) {
  ejectDisc('d');
  write(kPreload, "[sectionname]\r\napp1keyname=C:\\My Preload\\setup.exe\r\napp3keyname=0\r\n");
  const auto folder = Computer::own().file("C:\\My Preload");
  create_directory(folder);
  copy_file(Computer::built("programs/setup.exe"), folder / "setup.exe");
  look();
  EXPECT_THAT(apps_->isOffered, ElementsAre(false, true, false, false, false, false));
  install().get();
  EXPECT_THAT(installed(), ElementsAre("C:\\My Preload\\setup.exe"));
  EXPECT_TRUE(areInstalled_);
}

TEST_F(Companions, HaveTextRecognitionOfTheirOwnInTheEast) {
  look();
  CompanionInstaller::Choice choice;
  for (const char* language : {"Chinese (Traditional)", "Korean", "German"}) {
    choice.languages[2] = language;
    desk_.run([&] { CompanionInstaller(centre_, *apps_, nullptr, choice).InstallApp(2); }).get();
  }
  EXPECT_THAT(
      installed(),
      ElementsAre(
          "D:\\app2\\bundled_app2_directory_for_chinese\\setup.exe|/L:",
          "D:\\app2\\bundled_app2_directory_for_korean\\setup.exe|/T:C:\\Program Files\\Vorn X100 Series",
          "C:\\Program Files\\Vorn X100 Series\\setup.bat|C:|C:\\Program Files\\Vorn X100 Series",
          "D:\\app2\\setup.exe|D:\\app2\\|/qn TRANSFORMS=1031.mst ABBYYUILANG=2 INSTALLLEVEL=100"));
}

}  // namespace kiv
