// The installation, as people go through it.

#include "framework/base/Handle.h"
#include "ui/status/wizard/InstallFixture.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr char kRegistrationDay[] = "registrationinstalltime_keyname";
constexpr char kHelper[] = "C:\\WINDOWS\\system32\\VR__ihlp.exe|/sharing";

class Installation : public InstallFixture {
protected:
  using InstallFixture::InstallFixture;

  /// At its end.
  void expectClosed(const std::string& codes) {
    desk.until([&] { return asked().ends_with('6'); });
    EXPECT_EQ(asked(), codes);
    EXPECT_FALSE(desk.has(kWizard));
  }
};

TEST_F(Installation, CanBeLeftAtOnce) {
  preload("[plc_section_name]\r\npreload_key_launchthelaunchpad=0\r\n");
  CDataRetriever().SetParticipationLevel(1);
  EXPECT_EQ(init(400).get(), 1);
  DeskWindow wizard = desk.window(kWizard);
  keepPicture(wizard, "install-start");
  wizard.key("Escape").key("Alt+F4");
  EXPECT_FALSE(wizard.isGone()) << "only its pages end it";
  wizard.click(IDC_EXIT);
  expectClosed("8 6");
  EXPECT_THAT(installed(1), ElementsAre(std::string(kPrograms) + "vrkaaio.exe"));
  EXPECT_TRUE(exists(std::string(kDesktop) + "Vorn Launch Pad.lnk"));
  EXPECT_TRUE(exists("C:\\Program Files\\Vorn X100 Series\\guide.chm")) << "from the disc";
  EXPECT_THAT(remembered(kRegistrationDay), today());
  EXPECT_THAT(remembered("zunoinstalltime_keyname"), today());
  EXPECT_EQ(CDataRetriever().GetParticipationLevel(), 3) << "nobody has agreed to be counted";

  TestKey("Software\\VornInkJet\\IJPrtSettings\\OFN1")
      .set("showregistrationreminder_keyname", std::string(4, '\0'), REG_DWORD);
  EXPECT_EQ(init(400).get(), 1);
  desk.window(kWizard).click(IDC_EXIT);
  expectClosed("8 6 8 6");
  EXPECT_EQ(remembered(kRegistrationDay), "") << "he does not want to be reminded";
}

TEST_F(Installation, LeavesNothingBehind) {
  preload("[plc_section_name]\r\npreload_key_launchthelaunchpad=0\r\npreload_key_launchaio=0\r\n");
  auto openAndLeave = [this] {
    init(400).get();
    desk.window(kWizard).click(IDC_EXIT);
    rest();
  };
  openAndLeave();
  const platform::Usage before = platform::measureUsage();
  expectNothingLeft(openAndLeave);
  const platform::Usage after = platform::measureUsage();
  constexpr int kFewestRounds = 10;  // each would leave one; a single file may be the computer's own
  EXPECT_LT(after.files, before.files + kFewestRounds);
  EXPECT_LT(after.namedObjects, before.namedObjects + kFewestRounds);
}

TEST_F(Installation, LeadsFromTheFirstToTheLastPage) {
  constexpr int kPlace = 100;
  init(400).get();
  DeskWindow wizard = desk.window(kWizard);
  wizard.click(IDC_CONTINUE).click(IDC_CONTINUE);
  desk.until([&] { return wizard.has(IDC_APP1_LANGUAGE); });  // after the install helper
  for (int list : {IDC_APP1_LANGUAGE, IDC_APP2_LANGUAGE, IDC_APP3_LANGUAGE})
    EXPECT_THAT(wizard.rows(list), ElementsAre("English", "French", "German")) << list;
  EXPECT_THAT(wizard.rows(IDC_APP4_LANGUAGE), IsEmpty());
  EXPECT_TRUE(wizard.isChecked(IDC_USE_APP1));
  keepPicture(wizard, "install-programs");
  wizard.choose(IDC_APP3_LANGUAGE, "French").clickNow(IDC_CONTINUE);
  DeskWindow question = desk.window("Insert Disc");
  insertDisc(2, 'd');
  question.type(kPlace, "D:").key("Enter");
  waitForPage(desk, wizard, "Help is near");
  wizard.click(IDC_CONTINUE).click(IDC_TAKE_PART).click(IDC_CONTINUE);
  expectClosed("8 6");
  std::vector<std::string> lines = installed(9);
  std::sort(lines.end() - 2, lines.end());  // nobody waits for these
  EXPECT_THAT(
      lines,
      ElementsAre(kHelper, "D:\\app0\\setup.exe|/L:1033", "D:\\app1\\setup.exe|-s|-a|/L:1033",
                  "D:\\app2\\setup.exe|D:\\app2\\|/qn TRANSFORMS=1033.mst ABBYYUILANG=0 INSTALLLEVEL=100",
                  "D:\\app3\\setup.exe|/L:", "D:\\app5\\setup.exe|/L:", "D:\\app4\\setup.exe|/L:",
                  std::string(kPrograms) + "vrkaaio.exe", std::string(kPrograms) + "vrkapad.exe"));
  EXPECT_TRUE(exists(std::string(kDesktop) + "Vorn Launch Pad.lnk"));
  EXPECT_TRUE(
      exists("C:\\Documents and Settings\\All Users\\Start Menu\\Programs\\Vorn X100 Series\\Vorn X100 "
             "Series Guide.lnk"));
}

TEST_F(Installation, NeedsNoMouse) {
  init(400).get();
  DeskWindow wizard = desk.window(kWizard);
  wizard.key("Alt+C").key("Enter");
  desk.until([&] { return wizard.has(IDC_APP3_LANGUAGE); });
  wizard.key("Alt+M").key("Down");
  EXPECT_EQ(wizard.chosen(IDC_APP3_LANGUAGE), "French");
  wizard.key("Alt+C");
  DeskWindow question = desk.window("Insert Disc");
  insertDisc(2, 'd');
  question.key("Enter");
  waitForPage(desk, wizard, "Help is near");
  wizard.key("Enter").key("Alt+T").key("Alt+S");
  EXPECT_FALSE(wizard.isChecked(IDC_START_PROGRAM));
  wizard.key("Alt+C");
  expectClosed("8 6");
  EXPECT_EQ(installed(7).back(), "D:\\app4\\setup.exe|/L:") << "and the printer's program is not started";
}

TEST_F(Installation, TellsOthersThatItRuns) {
  auto isAnnounced = [this] {
    return on([] {
             const Handle mutex(CreateMutexA(nullptr, FALSE, "install_mutex"));
             return GetLastError() == ERROR_ALREADY_EXISTS;
           })
        .get();
  };
  auto isRunning = [] {
    return TestKey("Software\\VornInkJet\\IJPrtSettings\\OFN1\\GUI\\TSA").get("Install Running")[0] == 1;
  };
  init(400).get();
  EXPECT_TRUE(isAnnounced());
  EXPECT_TRUE(isRunning());
  desk.window(kWizard).click(IDC_EXIT);
  expectClosed("8 6");
  EXPECT_FALSE(isAnnounced());
  EXPECT_FALSE(isRunning());
}

TEST_F(Installation, OpensOnThePageOfItsTopic) {
  const std::pair<int, const char*> pages[] = {{413, "Help is near"},
                                               {415, "Help us to build better printers"},
                                               {416, "The printer aligns its cartridges"}};
  for (const auto& [topic, title] : pages) {
    EXPECT_EQ(init(topic).get(), 1);
    EXPECT_EQ(desk.window(kWizard).text(IDC_INSTALL_TITLE), title) << topic;
    on([this] { call<centre::TerminateNow>("TSATerminateNow"); }).get();
  }
}

/// Another program leads through the installation, and wants one page after the other.
TEST_F(Installation, TurnsToThePageThatIsWanted) {
  EXPECT_EQ(init(413).get(), 1);
  EXPECT_EQ(desk.window(kWizard).text(IDC_INSTALL_TITLE), "Help is near");
  EXPECT_EQ(display(415).get(), 1);
  EXPECT_EQ(desk.window(kWizard).text(IDC_INSTALL_TITLE), "Help us to build better printers");
  EXPECT_EQ(asked(), "") << "the centre goes on";
}

TEST_F(Installation, SaysForSomeSecondsWhatAnotherInstallerDoes) {
  platform::Computer::own().setClockSpeed(0);  // until it has been seen
  EXPECT_EQ(init(417).get(), 1);
  DeskWindow note = desk.window("Installing");
  EXPECT_EQ(note.text(IDC_INSTALL_TEXT), "The card maker is being installed.");
  platform::Computer::own().setClockSpeed(100);
  desk.until([&] { return note.isGone(); });
  EXPECT_FALSE(desk.window(kMainWindow).isGone());
}

class InstallationOfPreloadedPrograms : public Installation {
protected:
  InstallationOfPreloadedPrograms()
      : Installation(PlayedOptions().set("IDO_BUNDLED_APPS_DIALOGS_FOR_PRELOAD", DWORD(0))) {}
};

TEST_F(InstallationOfPreloadedPrograms, NeedsNoWindow) {
  ejectDisc('d');
  preload(
      "[sectionname]\r\napp1keyname=C:\\Preload\\1.exe\r\napp2keyname=C:\\Preload\\2.exe\r\n"
      "app3keyname=C:\\Preload\\3.exe\r\n");
  for (const char* program : {"1.exe", "2.exe", "3.exe"})
    platform::Computer::own().deliver("programs/setup.exe", std::string("../../Preload/") + program);
  TestKey("install_root_dir").set("install_root_dir_keyname", "C:\\Inst");
  write("C:\\Inst\\pubs\\english\\guide.chm");
  TestKey choice("Software\\VornInkJet\\CustomInstall\\vrkb");
  choice.set("InstallSoftwareFlag", std::string("\x24\0\0\0", 4), REG_BINARY);
  EXPECT_EQ(init(420).get(), 1);
  EXPECT_EQ(asked(), "6");
  EXPECT_THAT(installed(2), ElementsAre("C:\\Preload\\1.exe", "C:\\Preload\\2.exe"));
  EXPECT_TRUE(exists(std::string(kFolder) + "guide.chm"));
  EXPECT_EQ(choice.get("InstallSoftwareFlag"), "");
}

class InstallationWithoutQuestions : public Installation {
protected:
  InstallationWithoutQuestions() : Installation(getProduct()) {}

private:
  static PlayedOptions getProduct() {
    PlayedOptions product;
    for (const char* option :
         {"SUPPORT_AUTOALIGNMENT", "ZUNO_GUI_SUPPORTED", "APP4", "APP5", "APP1_COMBO_SHOW_ALL_TIME",
          "APP2_COMBO_SHOW_ALL_TIME", "APP3_COMBO_SHOW_ALL_TIME", "APP4_COMBO_SHOW_ALL_TIME"})
      product.set(std::string("IDO_") + option, DWORD(0));
    return product;
  }
};

TEST_F(InstallationWithoutQuestions, GoesOnWhateverPeopleDoMeanwhile) {
  init(400).get();
  DeskWindow wizard = desk.window(kWizard);
  wizard.click(IDC_CONTINUE);
  write(kHold);
  wizard.clickNow(IDC_CONTINUE);
  EXPECT_THAT(installed(1), ElementsAre("D:\\app0\\setup.exe|/L:1033"));
  for (int button : {IDC_CONTINUE, IDC_EXIT}) {
    const platform::Area area = wizard.area(button);
    desk.until([&] {  // the program may be faster than who starts it
      const HWND window = WindowFromPoint({wizard.left() + area.x + 5, wizard.top() + area.y + 5});
      return !IsWindowEnabled(GetParent(GetParent(window)));
    });
  }
  wizard.click(IDC_CONTINUE).click(IDC_EXIT).key("Alt+F4");
  display(100).get();
  desk.window(kMainWindow).close();
  on([] { PostQuitMessage(0); }).get();
  EXPECT_EQ(timesEnded(), 0);
  std::filesystem::remove(platform::Computer::own().file(kHold));
  desk.until([&] { return timesEnded() > 0; });
  EXPECT_THAT(
      installed(5),
      ElementsAre("D:\\app0\\setup.exe|/L:1033", "D:\\app1\\setup.exe|-s|-a|/L:1033",
                  "D:\\app2\\setup.exe|D:\\app2\\|/qn TRANSFORMS=1033.mst ABBYYUILANG=0 INSTALLLEVEL=100",
                  "D:\\app3\\setup.exe|/L:", kHelper));
  EXPECT_EQ(wizard.text(IDC_INSTALL_TITLE), "Help is near");
  EXPECT_EQ(asked(), "1 4") << "sent once, and the wizard keeps the centre";
}

TEST_F(InstallationWithoutQuestions, IsNotLeftForAnotherPage) {
  init(400).get();
  DeskWindow wizard = desk.window(kWizard);
  wizard.click(IDC_CONTINUE);
  write(kHold);
  wizard.clickNow(IDC_CONTINUE);
  installed(1);
  EXPECT_EQ(display(412).get(), 1);
  std::filesystem::remove(platform::Computer::own().file(kHold));
  waitForPage(desk, wizard, "Help is near");
  EXPECT_EQ(installed(5).back(), kHelper);
}

TEST_F(InstallationWithoutQuestions, IsNotDisturbedWhereNobodySeesIt) {
  write(kHold);
  auto result = init(420);
  installed(1);
  EXPECT_EQ(display(413).get(), 1);
  std::filesystem::remove(platform::Computer::own().file(kHold));
  EXPECT_EQ(result.get(), 1);
  EXPECT_EQ(installed(4).size(), 4u);
  expectClosed("6");
}

class InstallationWithoutCounting : public Installation {
protected:
  InstallationWithoutCounting() : Installation(PlayedOptions().set("IDO_ZUNO_GUI_SUPPORTED", DWORD(0))) {}
};

TEST_F(InstallationWithoutCounting, BeginsAnewWithEachTopic) {
  init(600).get();
  DeskWindow registration = desk.window(kWizard);
  EXPECT_EQ(registration.text(IDC_INSTALL_TITLE), "Register your printer");
  registration.click(IDC_BACK).click(IDC_CONTINUE);
  expectClosed("8 6");
  EXPECT_TRUE(exists(std::string(kDesktop) + "Vorn Launch Pad.lnk"));

  init(400).get();
  DeskWindow installation = desk.window(kWizard);
  EXPECT_EQ(installation.text(IDC_INSTALL_TITLE), "Your printer is connected");
  installation.click(IDC_EXIT);
  expectClosed("8 6 8 6");
  EXPECT_THAT(installed(2), testing::UnorderedElementsAre(std::string(kPrograms) + "vrkaaio.exe",
                                                          std::string(kPrograms) + "vrkapad.exe"))
      << "the registration starts nothing";

  init(410).get();
  DeskWindow programs = desk.window(kWizard);
  for (int list : {IDC_APP1_LANGUAGE, IDC_APP2_LANGUAGE, IDC_APP3_LANGUAGE}) {
    EXPECT_EQ(programs.rows(list).size(), 24U) << list;
    EXPECT_EQ(programs.chosen(list), "English") << list;
  }
}

class InstallationInTwoSteps : public Installation {
protected:
  InstallationInTwoSteps() : Installation(PlayedOptions(PlayedOptions::kOffice)) {
    port.iPortType = PORTINFO::kNetwork;
  }
};

TEST_F(InstallationInTwoSteps, GoesThroughThreePages) {
  write(kHold);
  init(400).get();
  DeskWindow wizard = desk.window(kWizard);
  wizard.click(IDC_CONTINUE).click(IDC_CONTINUE);
  wizard.clickNow(IDC_CONTINUE);
  EXPECT_THAT(installed(1), ElementsAre(std::string(kPrograms) + "vrkaaio.exe|/search"));
  EXPECT_EQ(asked(), "1 4 8") << "it ends with the program";
  std::filesystem::remove(platform::Computer::own().file(kHold));
  expectClosed("1 4 8 6");
  EXPECT_TRUE(exists(std::string(kFolder) + "vrkatele.ini"));
  EXPECT_TRUE(exists("C:\\Program Files\\zuno_xmlfile_destfolder\\zuno_xml_file_name"));
  const std::string shortcut =
      platform::Computer::own().read(std::string(kDesktop) + "Vorn Printer Status.lnk");
  for (const char* text : {"vr__rlqx.exe", "/M=Vorn X100 Series /T=700 /L=a", "vrkatsar.dll"})
    EXPECT_THAT(shortcut, testing::HasSubstr(text));

  init(401).get();
  EXPECT_TRUE(desk.window(kWizard).has(IDC_CONTINUE));
  EXPECT_FALSE(desk.window(kWizard).isVisible(IDC_EXIT)) << "the last page";
}

}  // namespace
}  // namespace kiv
