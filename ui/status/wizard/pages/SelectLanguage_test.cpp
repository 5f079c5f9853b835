// The page that asks for programs and their languages, alone in a wizard.

#include <gmock/gmock.h>

#include "platform/computer/Desk.h"
#include "platform/computer/TestKey.h"
#include "tests/kit/Disc.h"
#include "tests/kit/keepPicture.h"
#include "ui/status/resources/installation.h"
#include "ui/status/wizard/WizardEnd.h"
#include "ui/status/wizard/pages/CSelectLanguage.h"
#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;
using testing::ElementsAre;

constexpr char kTitle[] = "Programs";

class PageAlone : public InstallWizard {
public:
  PageAlone(CTSATabDlg& centre, CompanionApps& apps, bool hasFixedLists)
      : InstallWizard(centre), page_(apps, hasFixedLists) {
    SetWizardTitle(kTitle);
    AddPage(&page_);
  }
  void exit(const WizardEnd&) override { close(); }
  void LaunchInstallHelperSharing() override { close(); }

private:
  /// The test asks it to end.
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message != WM_APP) return InstallWizard::WindowProc(message, wParam, lParam);
    close();
    return 0;
  }
  bool AreAppsInstalled() override { return false; }
  void InstallBundledApplications() override {}

  CSelectLanguage page_;
};

class LanguagePage : public testing::Test {
protected:
  LanguagePage() {
    for (auto [built, name] : {std::pair("tsar.dll", "vrkatsar.dll"), {"tsab.dll", "vrkatsab.dll"}})
      copy_file(Computer::built(std::string("modules/") + built),
                Computer::own().file(std::string(getOwnFolder()) + name),
                std::filesystem::copy_options::overwrite_existing);
    TestKey("msfaxinstall_reg_path").set("msfaxinstall_reg_key", std::string(4, '\0'), REG_DWORD);
    insertDisc(1, 'd');
    insertDisc(2, 'e');
  }

  DeskWindow open(const CString& language = "english", bool hasFixedLists = false) {
    end_ = desk_.run([=, this] {
      CTSATabDlg centre;
      centre.port.iPortType = port;
      CompanionApps apps(centre);
      apps.languageName = language;
      centre.run(std::make_unique<PageAlone>(centre, apps, hasFixedLists));
    });
    return desk_.window(kTitle);
  }
  void close() {
    PostMessageA(FindWindowA(nullptr, kTitle), WM_APP, 0, 0);
    end_.get();
  }

  DWORD port = 3;
  platform::Desk desk_;
  std::future<void> end_;

private:
  const OutsideLibrary options_ = PlayedOptions().load();
};

}  // namespace

TEST_F(LanguagePage, InstallsWhatIsChosen) {
  constexpr int kPlace = 100;
  DeskWindow wizard = open();
  keepPicture(wizard, "install-languages");
  EXPECT_EQ(wizard.flaws(), "0 \"\" lies beyond the edge\n");
  for (int box : {IDC_APP1_LANGUAGE, IDC_APP2_LANGUAGE, IDC_APP3_LANGUAGE}) {
    EXPECT_THAT(wizard.rows(box), ElementsAre("English", "French", "German")) << box;
    EXPECT_EQ(wizard.chosen(box), "English") << box;
  }
  EXPECT_FALSE(wizard.isVisible(IDC_APP4_LANGUAGE)) << "it lies on the second disc";
  EXPECT_TRUE(wizard.isChecked(IDC_USE_APP1));
  EXPECT_TRUE(wizard.isEnabled(IDC_CONTINUE));
  wizard.choose(IDC_APP3_LANGUAGE, "French").click(IDC_USE_APP1).clickNow(IDC_CONTINUE);
  desk_.window("Insert Disc").type(kPlace, "E:").key("Enter");
  end_.get();
  EXPECT_EQ(Computer::own().read("C:\\installed.txt"),
            "D:\\app0\\setup.exe|/L:1033\r\n"
            "D:\\app2\\setup.exe|D:\\app2\\|/qn TRANSFORMS=1033.mst ABBYYUILANG=0 INSTALLLEVEL=100\r\n"
            "D:\\app3\\setup.exe|/L:\r\n"
            "E:\\app5\\setup.exe|/L:\r\n"
            "E:\\app4\\setup.exe|/L:\r\n");
  EXPECT_EQ(
      TestKey("Software\\VornInkJet\\product_prefix\\registry_install_keyname").get("bundled_app3_dirname"),
      "1036");
}

TEST_F(LanguagePage, WaitsForAnAnswerWhereTheDiscLacksTheLanguage) {
  insertDisc(1, 'd', {"chi_trad", "czech", "english"});
  DeskWindow wizard = open("chi_trad");
  EXPECT_THAT(wizard.rows(IDC_APP2_LANGUAGE), ElementsAre("Czech", "English"));
  EXPECT_EQ(wizard.chosen(IDC_APP2_LANGUAGE), "");
  EXPECT_EQ(wizard.chosen(IDC_APP3_LANGUAGE), "Chinese (Traditional)");
  EXPECT_FALSE(wizard.isEnabled(IDC_CONTINUE));
  wizard.choose(IDC_APP2_LANGUAGE, "English");
  EXPECT_TRUE(wizard.isEnabled(IDC_CONTINUE));
  close();

  create_directory(Computer::own().root() / "drives/d/app2/chinese");
  EXPECT_TRUE(open("chi_trad").isEnabled(IDC_CONTINUE)) << "text recognition has one Chinese for all";
  close();
}

/// As on a real disc.
TEST_F(LanguagePage, TakesFoldersThatNobodyMayWrite) {
  const std::filesystem::path folder = Computer::own().root() / "drives/d/app3/czech";
  create_directory(folder);
  permissions(folder, std::filesystem::perms{0555});
  EXPECT_THAT(open().rows(IDC_APP3_LANGUAGE), testing::Contains("Czech"));
  close();
}

TEST_F(LanguagePage, LeavesOutWhatHasNoChoice) {
  port = 6;
  DeskWindow wizard = open();
  EXPECT_FALSE(wizard.isVisible(IDC_APP2_LANGUAGE)) << "text recognition needs a cable";
  close();
  wizard = open("german", true);
  EXPECT_EQ(wizard.rows(IDC_APP4_LANGUAGE).size(), 24u);
  EXPECT_EQ(wizard.chosen(IDC_APP4_LANGUAGE), "German");
  close();
}

}  // namespace kiv
