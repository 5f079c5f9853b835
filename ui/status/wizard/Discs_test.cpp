// An installation from discs: the wrong one, none, and one that lacks the computer's language.

#include "platform/computer/TestProgram.h"
#include "ui/status/wizard/InstallFixture.h"

namespace kiv {
namespace {

using platform::Computer;
using platform::DeskWindow;
using testing::ElementsAre;

constexpr char kHelper[] = "C:\\WINDOWS\\system32\\VR__ihlp.exe|/sharing";

// ---- the wrong disc -----------------------------------------------------------------------------------------

class Installing : public InstallFixture {
public:
  void openWizard() { init(400).get(); }

private:
  void TestBody() override {}
};

/// Only a program that starts later than the drive was built in knows that it is one for discs.
TEST_PROGRAM(installsFromDisc) {
  Installing host;
  host.openWizard();
  puts("open");
  getchar();
  return 0;
}

class WrongDisc : public testing::Test {
protected:
  WrongDisc() {
    Computer::own().set("disc", "d");
    program_.emplace(Computer::own().start("installsFromDisc"));
    program_->waitForOutput("open");
    wizard.emplace(desk.window("Install Your Printer"));
    wizard->click(IDC_CONTINUE).click(IDC_CONTINUE);
    waitForPage(desk, *wizard, "Choose the programs");
    ejectDisc('d');
    wizard->clickNow(IDC_CONTINUE);
  }
  ~WrongDisc() override {
    program_->tell("");
    EXPECT_EQ(program_->wait(), 0u);
  }

  platform::Desk desk;
  std::optional<DeskWindow> wizard;

private:
  std::optional<platform::Program> program_;
};

TEST_F(WrongDisc, IsAskedForAgainAndGivesWhatItHas) {
  DeskWindow question = desk.window("Installation Disc");
  insertDisc(2, 'd');
  question.click(IDC_DISC_IS_IN);
  desk.window("Installation Disc").key("Escape");
  waitForPage(desk, *wizard, "Help is near");
  EXPECT_EQ(Computer::own().read("C:\\installed.txt"),
            std::string(kHelper) + "\r\nD:\\app5\\setup.exe|/L:\r\nD:\\app4\\setup.exe|/L:\r\n");
}

TEST_F(WrongDisc, MayBeNoneAtAll) {
  desk.window("Installation Disc").key("Escape");
  desk.window("Insert Disc").click("Cancel");
  waitForPage(desk, *wizard, "Help is near");
  EXPECT_EQ(Computer::own().read("C:\\installed.txt"), std::string(kHelper) + "\r\n");
  wizard->click(IDC_CONTINUE).click(IDC_TAKE_PART);
  EXPECT_EQ(wizard->text(IDC_INSTALL_TITLE), "The printer is installed");
  EXPECT_EQ(wizard->text(IDC_END_TEXT),
            "Not installed this time: printer's program, fax program, text recognition, card maker, photo "
            "program, web tool. The installation disc has them.");
  keepPicture(*wizard, "install-without-programs");
}

class NoDisc : public InstallFixture {};

TEST_F(NoDisc, IsAskedForWhenProgramsAreWanted) {
  ejectDisc('d');
  auto isOpen = init(410);
  DeskWindow question = desk.window("Installation Disc");
  question.click(IDC_DISC_IS_IN);
  question = desk.window("Installation Disc");
  insertDisc(1, 'd');
  question.click(IDC_DISC_IS_IN);
  EXPECT_EQ(isOpen.get(), 1);
  EXPECT_EQ(desk.window(kWizard).text(IDC_INSTALL_TITLE), "Choose the programs");
}

// ---- languages ----------------------------------------------------------------------------------------------

class ChineseInstallation : public InstallFixture {
protected:
  ChineseInstallation() {
    Computer::own().deliver("modules/tsar_chinese.dll", "spool/drivers/w32x86/3/vrkatsar.dll");
    insertDisc(1, 'd', {"chi_trad", "czech", "english"});
  }

  DeskWindow openLanguagePage() {
    init(400).get();
    DeskWindow wizard = desk.window(kWizard);
    wizard.click(IDC_CONTINUE).click(IDC_CONTINUE);
    waitForPage(desk, wizard, "Choose the programs");
    return wizard;
  }
};

TEST_F(ChineseInstallation, WaitsForAnAnswerWhereTheDiscLacksTheLanguage) {
  DeskWindow wizard = openLanguagePage();
  EXPECT_THAT(wizard.rows(IDC_APP2_LANGUAGE), ElementsAre("Czech", "English"));
  EXPECT_EQ(wizard.chosen(IDC_APP2_LANGUAGE), "");
  EXPECT_FALSE(wizard.isEnabled(IDC_CONTINUE));
  wizard.choose(IDC_APP2_LANGUAGE, "English");
  EXPECT_TRUE(wizard.isEnabled(IDC_CONTINUE));
}

TEST_F(ChineseInstallation, HasOneTextRecognitionForAllChinese) {
  create_directory(Computer::own().root() / "drives/d/app2/chinese");
  DeskWindow wizard = openLanguagePage();
  EXPECT_TRUE(wizard.isEnabled(IDC_CONTINUE));
  wizard.clickNow(IDC_CONTINUE);
  desk.window("Insert Disc").click("Cancel");
  waitForPage(desk, wizard, "Help is near");
  EXPECT_THAT(installed(5), testing::Contains("D:\\app2\\bundled_app2_directory_for_chinese\\setup.exe|/L:"));
  EXPECT_EQ(TestKey("Software\\VornInkJet\\product_prefix\\registry_install_keyname").get("OCR"), "1049");
}

}  // namespace
}  // namespace kiv
