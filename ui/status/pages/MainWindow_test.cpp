#include <algorithm>
#include <regex>

#include "platform/computer/TestKey.h"
#include "ui/status/PlayedHost.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

/// On from the very first object.
struct GuiLog {
  GuiLog() {
    const DWORD toFile = 1;
    TestKey("SOFTWARE\\QUENLOR")
        .set("GUILOG", {reinterpret_cast<const char*>(&toFile), sizeof toFile}, REG_DWORD);
  }
  static std::string read() { return platform::Computer::own().read("C:\\vrkagui.log"); }
};

struct MainWindow : GuiLog, PlayedHost {
  explicit MainWindow(const PlayedOptions& product = PlayedOptions()) : PlayedHost(product) {}

  platform::DeskWindow open(int topic = 100) {
    EXPECT_EQ(init(topic).get(), 1);
    return desk.window(kMainWindow);
  }
  void update(int state, std::vector<BYTE> bytes) {
    alertBytes = std::move(bytes);
    status.iStatus = state;
    alert = {alertBytes.data(), static_cast<int>(alertBytes.size())};
    PlayedHost::update();
  }

  static std::string textOf(UINT id) {
    char text[256] = "";
    LoadStringA(GetModuleHandleA("vrkatsar.dll"), id, text, sizeof text);
    return text;
  }
  /// The picture that a tank got last, counted from the end.
  static int tankPicture(int fromEnd) {
    const std::string log = read();
    std::vector<int> pictures;
    const std::regex kEntry("m_iCurrentBmpID: (\\d+)");
    for (std::sregex_iterator found(log.begin(), log.end(), kEntry), end; found != end; ++found)
      pictures.push_back(std::stoi((*found)[1]));
    return pictures.at(pictures.size() - static_cast<size_t>(fromEnd));
  }

  std::vector<BYTE> alertBytes;
};

struct MainWindowOfOffice : MainWindow {
  MainWindowOfOffice() : MainWindow(PlayedOptions(PlayedOptions::kOffice)) {}
};

TEST_F(MainWindow, ShowsItsPages) {
  platform::DeskWindow window = open();
  for (int tab = IDC_HOME_TAB; tab <= IDC_ADVANCED_TAB; ++tab) {
    window.click(tab);
    EXPECT_EQ(window.flaws(), "") << tab;
    keepPicture(window, "status-" + std::to_string(tab - IDC_HOME_TAB));
  }
}

TEST_F(MainWindow, ExplainsItsTabs) {
  platform::DeskWindow window = open();
  window.hover(IDC_TROUBLE_TAB);
  EXPECT_EQ(window.flaws(), "");
  desk.picture(platform::Computer::built("pictures/status-tip.png").string());
}

TEST_F(MainWindow, SaysWhatThePrinterNeeds) {
  platform::DeskWindow window = open();
  EXPECT_EQ(window.text(IDC_STATUS), "Ready");
  EXPECT_EQ(window.text(IDC_NEED), "");
  const struct {
    std::vector<BYTE> bytes;
    UINT need;
  } kAlerts[] = {{{0x80, 1}, IDS_OUT_OF_PAPER},
                 {{0x80, 2}, IDS_PAPER_JAM},
                 {{0x80, 3, 0}, IDS_COVER_OPEN},
                 {{0x80, 3, 7}, IDS_LOOK_AT_PRINTER},
                 {{0x20, 0x77}, IDS_CHECK_CARTRIDGES},
                 {{0x20, 0x51, 7}, IDS_CHECK_CARTRIDGES},
                 {{0x20, 0x50, 7}, IDS_LOOK_AT_PRINTER},
                 {{0x80}, IDS_LOOK_AT_PRINTER},
                 {{}, IDS_LOOK_AT_PRINTER}};
  for (const auto& [bytes, need] : kAlerts) {
    update(4, bytes);
    EXPECT_EQ(window.text(IDC_STATUS), textOf(IDS_NEEDS_YOU));
    EXPECT_EQ(window.text(IDC_NEED), textOf(need)) << testing::PrintToString(bytes);
  }
  keepPicture(window, "status-needs-you");
  update(STATUSINFO::kSilent, {});
  EXPECT_EQ(window.text(IDC_NEED), textOf(IDS_IS_IT_ON)) << "one without paper may not answer";
  keepPicture(window, "status-silent");
  update(STATUSINFO::kAsked, {});
  EXPECT_EQ(window.text(IDC_STATUS), "Asking the printer ...");
  window.click(IDC_TROUBLE_TAB);
  keepPicture(window, "status-asked");
  update(STATUSINFO::kReplaced, {});
  EXPECT_EQ(window.text(IDC_NEED), textOf(IDS_IS_IT_NEW));
  keepPicture(window, "status-replaced");
  window.click(IDC_HOME_TAB);
  update(2, {});
  EXPECT_EQ(window.text(IDC_STATUS), textOf(IDS_PRINTING));
  EXPECT_EQ(window.text(IDC_NEED), "");
}

/// While all records are logged.
TEST_F(MainWindow, TakesAStatusWithoutItsRecords) {
  status.lpStatusError = nullptr;
  status.lpAlign = nullptr;
  platform::DeskWindow window = open();
  status.iStatus = STATUSINFO::kNeedsHelp;
  PlayedHost::update();
  EXPECT_EQ(window.text(IDC_NEED), textOf(IDS_LOOK_AT_PRINTER));
}

TEST_F(MainWindow, ShowsCartridgesAndTheirInk) {
  platform::DeskWindow window = open();
  EXPECT_EQ(tankPicture(2), 225);
  EXPECT_EQ(tankPicture(1), 200);
  ink.iLogCartID1 = 0x81;
  ink.InkPercent2 = 90;
  update(1, {});
  EXPECT_EQ(window.text(IDC_CARTRIDGE_NAME_1), textOf(IDS_ALTERNATE_CARTRIDGE));
  EXPECT_EQ(window.text(IDC_LEVEL_1), "30 % full");
  EXPECT_EQ(tankPicture(2), 225);
  EXPECT_EQ(read().find("invalid"), std::string::npos);
  ink.iLogCartID2 = 0x20;
  update(1, {});
  EXPECT_EQ(window.text(IDC_CARTRIDGE_NAME_2), textOf(IDS_NO_CARTRIDGE));
  EXPECT_EQ(window.text(IDC_LEVEL_2), "");
  keepPicture(window, "status-missing");
  ink.iLogCartID2 = 0x33;
  update(1, {});
  EXPECT_EQ(window.text(IDC_CARTRIDGE_NAME_2), textOf(IDS_WRONG_CARTRIDGE));
  EXPECT_NE(read().find("invalid for LogCartID2:  33"), std::string::npos);
}

TEST_F(MainWindow, HasNoCartridgesForAPrinterWithTanks) {
  ink.InkStyle = 1;
  platform::DeskWindow window = open();
  EXPECT_FALSE(window.isVisible(IDC_CARTRIDGES_HEADING));
  keepPicture(window, "status-tanks");
  EXPECT_EQ(display(103).get(), 1);
  EXPECT_TRUE(window.isVisible(IDC_VERIFY));
  keepPicture(window, "status-tanks-ink");
  // The host has learnt better; the window stays as it was made.
  ink.InkStyle = 2;
  update(1, {});
  display(100).get();
  EXPECT_FALSE(window.isVisible(IDC_CARTRIDGES_HEADING));
}

TEST_F(MainWindow, KeepsThePaperThatItKnew) {
  platform::DeskWindow window = open();
  for (const auto& [media, text] : {std::pair(0, IDS_PLAIN), {7, IDS_PLAIN}, {255, IDS_EMPTY}}) {
    status.iMedia = media;
    update(1, {});
    EXPECT_EQ(window.text(IDC_LOWER_PAPER), textOf(UINT(text)));
  }
}

TEST_F(MainWindowOfOffice, TakesNoBlackCartridgeInTheFirstPlace) {
  platform::DeskWindow window = open();
  keepPicture(window, "status-office");
  ink.iChangedCartCount1 = 1;
  ink.iPhysCartID1 = 0x32;
  update(4, {0x80, 1});
  EXPECT_EQ(window.text(IDC_CARTRIDGE_NAME_1), textOf(IDS_WRONG_CARTRIDGE));
  EXPECT_EQ(ink.iLogCartID1, 16u);
  EXPECT_EQ(read().find("invalid"), std::string::npos);
  EXPECT_EQ(window.text(IDC_NEED), textOf(IDS_TRAY_EMPTY));
}

// ---- with other windows -------------------------------------------------------------------------------------

// Its tips belong to it, but come up alone. Else the wizard would have the keys where nobody sees it: Enter would clean
// the cartridges.
TEST_F(MainWindow, CoversAWizardOnlyWhenItIsClicked) {
  platform::DeskWindow window = open();
  window.click(IDC_INK_TAB).click(IDC_CLEAN_INK);
  platform::DeskWindow wizard = desk.window("Clean Cartridges");
  window.hover(IDC_HOME_TAB);
  wizard.hover(IDOK);  // it is in sight
  EXPECT_TRUE(wizard.isActive());
  window.click(IDC_HOME_TAB);
  EXPECT_TRUE(window.isActive());
  window.click(IDC_INK_TAB).click(IDC_CLEAN_INK).hover(IDC_HOME_TAB);
  wizard.key("Escape");
  EXPECT_TRUE(window.isActive()) << "and not the tip";
}

TEST_F(MainWindow, BringsUpTheWizardThatIsCalledAgain) {
  platform::DeskWindow window = open();
  for (auto [button, title] : {std::pair(IDC_INSTALL, "Office (USB)"),
                               {IDC_ALIGN_INK, "Align Cartridges"},
                               {IDC_CLEAN_INK, "Clean Cartridges"}}) {
    window.click(IDC_INK_TAB).click(button);
    platform::DeskWindow wizard = desk.window(title);
    window.click(IDC_HOME_TAB).click(IDC_INK_TAB);
    EXPECT_FALSE(wizard.isActive());
    update(STATUSINFO::kPrinting, {});  // what the wizard has begun, perhaps
    window.click(button);
    EXPECT_TRUE(wizard.isActive()) << title;
    on([=] { ShowWindow(FindWindowA(nullptr, title), SW_MINIMIZE); }).get();
    window.click(button);
    wizard.hover(IDOK);
    EXPECT_TRUE(wizard.isActive()) << title;
    wizard.close();
    update(1, {});
  }
}

// Who has no mouse could never answer it.
TEST_F(MainWindow, GivesTheKeysToTheQuestionOfAWizardThatIsCalledAgain) {
  platform::DeskWindow window = open();
  window.click(IDC_INK_TAB).click(IDC_ALIGN_INK);
  desk.window("Align Cartridges").key("Alt+A");
  platform::DeskWindow question = desk.window("Align Cartridges");
  EXPECT_EQ(question.message(), "Type a number from 0 to 30.");
  window.click(IDC_HOME_TAB).click(IDC_INK_TAB).click(IDC_ALIGN_INK);
  EXPECT_TRUE(question.isActive());
  question.key("Enter");
  desk.window("Align Cartridges").close();
}

TEST_F(MainWindow, StaysMinimizedUnlessItIsWanted) {
  platform::DeskWindow window = open();
  display(100).get();
  on([] { ShowWindow(FindWindowA(nullptr, kMainWindow), SW_MINIMIZE); }).get();
  auto isMinimized = [this] { return on([] { return IsIconic(FindWindowA(nullptr, kMainWindow)); }).get(); };
  for (int i = 0; i < 10; ++i) update(1 + i % 2, {});
  EXPECT_TRUE(isMinimized());
  display(100).get();
  EXPECT_FALSE(isMinimized());
}

TEST_F(MainWindow, LeavesTheFocusToWhatATopicOpens) {
  open();
  display(651).get();
  platform::DeskWindow wizard = desk.window("Help Us Build Better Printers");
  EXPECT_TRUE(wizard.isActive());
  wizard.close();
}

/// Somebody asks for the status while the cartridges' wizard is open, which has turned to the ink.
TEST_F(MainWindow, HasTheFocusOnTheTabOfItsPage) {
  platform::DeskWindow window = open();
  std::future<int> change = display(405);
  platform::DeskWindow wizard = desk.window("Office (USB)");
  display(100).get();
  wizard.close();
  change.get();
  EXPECT_TRUE(window.hasFocus(IDC_HOME_TAB));

  window.click(IDC_INK_TAB).key("Tab");
  EXPECT_FALSE(window.hasFocus(IDC_INK_TAB));
  display(100).get();
  EXPECT_TRUE(window.hasFocus(IDC_HOME_TAB));
}

TEST_F(MainWindow, OpensAListOfFeaturesByItself) {
  platform::DeskWindow window = open(107);
  desk.until([&] { return on([] { return GetFocus() && GetDlgCtrlID(GetFocus()) == IDC_LIST_2; }).get(); });
  window.key("Escape");
}

TEST_F(MainWindow, ExplainsAFeatureOnlyWhenItIsChosenInAnOpenList) {
  platform::Computer::own().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  platform::DeskWindow window = open();
  window.click(IDC_FEATURES_TAB).key("Tab").key("Down").key("Down");
  EXPECT_EQ(window.text(IDC_LIST_1), textOf(IDS_LIST_1 + 1));
  window.key("F4").key("Escape").key("Up").key("F4").key("Down").key("Enter");
  const std::string help = waitForHelp();
  EXPECT_EQ(std::ranges::count(help, '\n'), 1) << help;
  EXPECT_TRUE(help.starts_with("1 " + std::to_string(IDS_LIST_1 + 1) + " ")) << help;
  EXPECT_EQ(window.text(IDC_LIST_1), textOf(IDS_LIST_1 + 1));
}

// ---- the keyboard -------------------------------------------------------------------------------------------

TEST_F(MainWindow, ObeysTheKeyboard) {
  platform::DeskWindow window = open();
  EXPECT_TRUE(window.hasFocus(IDC_HOME_TAB));
  window.key("Right").key("Enter");
  EXPECT_TRUE(window.hasFocus(IDC_FEATURES_TAB));
  EXPECT_TRUE(window.isVisible(IDC_LIST_1));
  window.key("Tab");
  EXPECT_TRUE(window.hasFocus(IDC_LIST_1));
  window.key("Ctrl+Tab");
  EXPECT_TRUE(window.isVisible(IDC_LIST_1));
  window.key("Escape");
  EXPECT_EQ(asked(), "6");
}

}  // namespace
}  // namespace kiv
