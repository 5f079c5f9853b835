// The status program with its windows: what happens at the printer shows by itself, and a window looks after it.

#include <winuser.h>

#include "platform/computer/Desk.h"
#include "platform/computer/ForAll.h"
#include "platform/computer/TestDisplay.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "setup/Product.h"
#include "tests/kit/keepPicture.h"
#include "tests/status/StatusStory.h"
#include "ui/status/resources/maintenance.h"
#include "ui/status/resources/pages.h"
#include "ui/util/dialogs/resource.h"

namespace kiv {
namespace {

class StatusWindows : public StatusStory {
protected:
  static constexpr char kMain[] = "Vorn Printer Status - Office";
  static constexpr char kNeedsYou[] = "The printer needs you", kSilent[] = "The printer does not answer";

  StatusWindows() {
    RegistryKey("SOFTWARE\\QUENLOR", true).setValue("GUILOG", DWORD{1});
    plugIn();
  }

  platform::DeskWindow open() {
    program_.emplace(startStatus());
    return desk_.window(kMain);
  }
  void expect(const platform::DeskWindow& window, const std::string& status, const std::string& need = "") {
    desk_.until(
        [&] { return window.text(IDC_STATUS) == status && (need.empty() || window.text(IDC_NEED) == need); });
  }
  /// Which picture the tanks of the colour cartridge and of the other one show; the log tells.
  void expectTanks(const std::string& colour, const std::string& other) {
    const std::string name = "m_iCurrentBmpID: ", wanted = colour + ' ' + other;
    desk_.until([&] {
      const std::string log = computer().read("C:\\vrkagui.log");
      const size_t second = log.rfind(name), first = log.rfind(name, second - 1);
      return first < second &&
             log.substr(first + name.size(), 3) + ' ' + log.substr(second + name.size(), 3) == wanted;
    });
  }
  /// What the windows have asked of the program, but for its status.
  static std::string asked() {
    std::istringstream lines(computer().read("C:\\vrkagui.log"));
    std::string all;
    for (std::string line; std::getline(lines, line);)
      if (size_t name = line.find("(char)CB"); name != line.npos && !line.ends_with("CBGetStatus"))
        all += line.substr(name + 8) + ' ';
    return all;
  }
  /// What the driver learns of the printer.
  static DWORD getNumber(const char* name) {
    DWORD value = 0;
    RegistryKey("Software\\VornInkJet\\IJPrtSettings\\OFN1").getValue(name, value);
    return value;
  }
  /// Nothing waits while the clock stands still: whoever tries waits for ever.
  void expectToAct(platform::DeskWindow window) {
    computer().setClockSpeed(0);
    window.click(IDC_INK_TAB);
    EXPECT_TRUE(window.isVisible(IDC_SUPPLIES));
    window.click(IDC_HOME_TAB);
    EXPECT_TRUE(window.isVisible(IDC_NEED) || window.isVisible(IDC_STATUS));
    computer().setClockSpeed(1);
  }

  platform::Desk desk_;
  std::optional<platform::Program> program_;
};

TEST_F(StatusWindows, ShowHowThePrinterRunsDry) {
  platform::DeskWindow window = open();
  device_->order("ink 70 40 30 35");
  expectTanks("225", "200");
  EXPECT_EQ(window.text(IDC_CARTRIDGE_NAME_1) + ", " + window.text(IDC_CARTRIDGE_NAME_2),
            "Colour cartridge, Black cartridge");
  EXPECT_EQ(window.text(IDC_LOWER_PAPER), "Plain paper");
  device_->order("paper out");
  expect(window, kNeedsYou, "Out of paper");
  keepPicture(window, "status-out-of-paper");
  device_->order("paper in");
  expect(window, "Ready");

  device_->order("jam 3000000");
  print(5'000'000);
  expect(window, "Printing");
  device_->order("trouble 80 02");
  expect(window, kNeedsYou, "Paper jam");
  expectToAct(window);
  device_->order("trouble 00 00");
  device_->order("jam 0");
  expect(window, "Ready");
  expectTanks("224", "199");

  device_->order("unplug");
  expect(window, kSilent);
  expectToAct(window);
  device_->order("plug");
  expect(window, "Ready");
  device_->order("drop 100000");
  expect(window, kSilent);
  expectToAct(window);
  window.close();
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(StatusWindows, LeadThroughAnotherCartridge) {
  platform::DeskWindow window = open();
  device_->order("cartridge 2 71");
  platform::DeskWindow wizard = desk_.window("Office (USB)");
  wizard.click(IDOK);  // the cartridge is seen
  desk_.until([&] { return wizard.has(IDC_ALIGNMENT_VALUE); });
  wizard.click(IDOK);  // prints the lines
  device_->waitForOutput("printer: job 1");
  wizard.type(IDC_ALIGNMENT_VALUE, "12").click(IDC_ALIGN);
  desk_.until([&] { return wizard.isGone(); });
  EXPECT_EQ(asked(), "OpenSession InstallCarts ResetChangeCount SendFile SendAlignment CloseSession ");
  device_->waitForOutput("changed cartridges have been seen");
  EXPECT_EQ(getDocument(1), computer().read(kFolder + std::string("vrkaalgn.out")));
  EXPECT_EQ(getNumber("CartID2"), 113u);
  EXPECT_EQ(getNumber("AlignG"), 12u);
  expectTanks("233", "283");
  EXPECT_EQ(window.text(IDC_CARTRIDGE_NAME_2), "Photo cartridge");
}

/// Who has closed the wizard for the wrong one is led through the right one.
TEST_F(StatusWindows, LeadThroughTheRightCartridgeAfterAWrongOne) {
  platform::DeskWindow window = open();
  device_->order("cartridge 2 40");
  platform::DeskWindow wizard = desk_.window("Office (USB)");
  wizard.click(IDCANCEL);
  desk_.until([&] { return wizard.isGone(); });
  device_->order("cartridge 2 71");
  wizard = desk_.window("Office (USB)");
  EXPECT_EQ(wizard.text(IDC_CARTRIDGE_NAME_2), "Photo cartridge");
  wizard.click(IDOK);
  desk_.until([&] { return getNumber("CartID2") == 0x71u; });
}

/// People change both, and do not wait for a wizard in between.
TEST_F(StatusWindows, LeadThroughBothCartridges) {
  platform::DeskWindow window = open();
  device_->order("cartridge 2 71");
  platform::DeskWindow wizard = desk_.window("Office (USB)");
  device_->order("cartridge 1 81");
  desk_.until([&] { return wizard.text(IDC_CARTRIDGE_NAME_1) == "Second colour cartridge"; });
  keepPicture(wizard, "status-both-cartridges");
  wizard.click(IDOK);
  desk_.until([&] { return wizard.has(IDC_ALIGNMENT_VALUE); });
  EXPECT_EQ(getNumber("CartID1"), 0x81u);
  EXPECT_EQ(getNumber("CartID2"), 0x71u);
  device_->waitForOutput("changed cartridges have been seen");

  device_->order("cartridge 2 31");
  desk_.until([&] { return window.text(IDC_CARTRIDGE_NAME_2) == "Black cartridge"; });
  wizard.click(IDCANCEL);
  desk_.until([&] { return wizard.has(IDC_CARTRIDGES_ADVICE); });
  EXPECT_THAT(wizard.text(IDC_CARTRIDGES_ADVICE), testing::StartsWith("Another cartridge has been put in."));
  EXPECT_EQ(wizard.text(IDC_CARTRIDGE_NAME_2), "Black cartridge");
  keepPicture(wizard, "status-another-cartridge");
  wizard.click(IDCANCEL);
  desk_.until([&] { return wizard.isGone(); });
  EXPECT_EQ(getNumber("CartID2"), 0x71u) << "nobody wanted it";
}

TEST_F(StatusWindows, LetDocumentsGoOnAndCancelThem) {
  platform::DeskWindow window = open();
  window.click(IDC_TROUBLE_TAB);
  auto expectAnswer = [&](int button, const std::string& answer) {
    window.click(button);
    platform::DeskWindow box = desk_.window(kMain);
    EXPECT_EQ(box.message(), answer);
    keepPicture(box, "status-answer-" + std::to_string(button));
    box.key("Enter");
  };
  print(100);
  waitForJobs("printed");
  expectAnswer(IDC_CANCEL_JOB, "No document is being printed.");
  expectAnswer(IDC_RESUME_JOB,
               "No document has been paused. If the printer stands still, see what it needs.");

  device_->order("jam 1000000");
  print(5'000'000);
  device_->waitForOutput("printer: jammed");
  print(200);
  spool("hold 3");
  device_->order("jam 0");
  device_->waitForOutput("printer: job 2");
  window.click(IDC_RESUME_JOB);
  device_->waitForOutput("printer: job 3");

  spooler_->kill();
  for (int button : {IDC_CANCEL_JOB, IDC_RESUME_JOB})
    expectAnswer(button,
                 "The computer's print service does not run. Start the computer anew, and try again.");
}

TEST_F(StatusWindows, TellTheVersionsOfTheirParts) {
  installProduct({"driver"});
  platform::DeskWindow window = open();
  window.click(IDC_ADVANCED_TAB).click(IDC_VERSIONS);
  platform::DeskWindow about = desk_.window("About " PRODUCT_NAME);
  about.click(IDC_DETAILS);
  for (int version : {IDC_SYSTEM_VERSION, IDC_PREFERENCES_VERSION, IDC_STATUS_VERSION, IDC_DRIVER_VERSION})
    EXPECT_EQ(about.text(version), PRODUCT_VERSION) << version;
  keepPicture(about, "status-versions");
  about.close();
}

TEST_F(StatusWindows, AreOpenedByOneProgramForEachPrinter) {
  open();
  platform::Program second =
      computer().start(kFolder + std::string("vrkbrlqx.exe /F=\"Office\" /T=305 /L=a"));
  EXPECT_EQ(second.wait(), 0u);
  EXPECT_EQ(
      std::ranges::count_if(computer().getProcesses(),
                            [](auto& process) { return process.second.find("rlqx") != std::string::npos; }),
      1);
  platform::DeskWindow wizard = desk_.window("Clean Cartridges");
  wizard.click(IDOK);
  device_->waitForOutput("printer: job 1: 14 bytes");
  EXPECT_THAT(computer().read("C:\\vrkagui.log"),
              testing::HasSubstr("(LPBYTE)1b  40  43  4c  4e  c  1b  2a  82  0  0  0  0  ac  "));
  wizard.click(IDCANCEL);
  desk_.window(kMain).close();
  EXPECT_EQ(program_->wait(), 0u);
}

LRESULT CALLBACK write(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_CHAR) putchar(static_cast<int>(wParam));
  if (message == WM_KILLFOCUS) puts(" and so on");
  return DefWindowProcA(window, message, wParam, lParam);
}

/// Covers the other windows, and takes all that is typed.
TEST_PROGRAM(letter) {
  WNDCLASSA kind{};
  kind.lpfnWndProc = write;
  kind.hbrBackground = GetSysColorBrush(COLOR_WINDOW);
  kind.lpszClassName = "Letter";
  RegisterClassA(&kind);
  CreateWindowExA(0, "Letter", "", WS_POPUP | WS_VISIBLE, 0, 0, 900, 700, nullptr, nullptr, nullptr, nullptr);
  for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;) {
    TranslateMessage(&message);
    DispatchMessageA(&message);
  }
  return 0;
}

class CoveredStatus : public StatusWindows, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(, CoveredStatus, testing::Bool(),
                         [](auto& test) { return test.param ? "WithAManager" : "WithoutOne"; });

// Somebody writes a letter while another one changes the cartridge, and presses Enter: that belongs to the letter. Then
// he asks for the status.
TEST_P(CoveredStatus, ComesUpAndGetsTheKeysOnlyWhenItIsCalled) {
  platform::TestDisplay display;
  if (GetParam()) display.startManager();
  display.moveMouse(1023, 767);
  platform::DeskWindow window = open();
  const auto isSeen = [&] { return display.colourAt(window.left() + 200, window.top() + 10) != "FFFFFF"; };
  desk_.until(isSeen);
  platform::Program letter = computer().start("letter");
  desk_.until([&] { return !isSeen(); });
  device_->order("cartridge 2 71");
  platform::DeskWindow wizard = desk_.window("Office (USB)");
  desk_.until(isSeen);
  for (const char* key : {"a", "Return", "b"}) display.key(key);
  letter.waitForOutput("a\rb");
  EXPECT_FALSE(wizard.isGone());

  EXPECT_EQ(startStatus().wait(), 0u);
  letter.waitForOutput("and so on");
  display.key("Escape");
  desk_.until([&] { return wizard.isGone(); });
}

// Nobody sees the window of somebody else, and nobody closes one whose display has gone: nor the reminder that follows.
TEST_F(StatusWindows, AreThereForWhoSitsThere) {
  const auto countWindows = [&] {
    const std::string all = desk_.list();
    size_t count = 0;
    for (size_t at = 0; (at = all.find(kMain, at)) != all.npos; ++at) ++count;
    return count;
  };
  platform::TestDisplay here;
  open();
  platform::TestDisplay there("1280x1024x24");
  platform::Program second = startStatus();
  desk_.until([&] { return countWindows() == 2; });
  EXPECT_EQ(startStatus().wait(), 0u) << "it runs already";
  RegistryKey settings("Software\\VornInkJet\\IJPrtSettings\\OFN1");
  settings.setValue("showzunoreminder_keyname", DWORD{1});
  settings.setValue("zunoinstalltime_keyname", std::string("02282024"));
  there.end();
  EXPECT_EQ(second.wait(), 0u);
  EXPECT_EQ(countWindows(), 1u);
  here.end();
  EXPECT_EQ(program_->wait(), 0u);
}

// Only its own buttons end this one.
TEST_F(StatusWindows, EndAnInstallationWithItsDisplay) {
  platform::TestDisplay display;
  platform::Program installation = startStatus("/F=Office /T=400");
  desk_.window("Install Your Printer");
  display.end();
  EXPECT_EQ(installation.wait(), 0u);
}

// The help program shows its window only where a person sits.
TEST_F(StatusWindows, ExplainWhatTheyShow) {
  platform::TestDisplay display;
  platform::DeskWindow window = open();
  window.click(IDC_INK_TAB).key("F1");
  platform::DeskWindow help = desk_.window("Help");
  EXPECT_THAT(help.message(),
              testing::StartsWith("Ink\n\nCartridges are installed, aligned and cleaned here."));
  EXPECT_THAT(help.message(), testing::Not(testing::HasSubstr("Contact"))) << "the next topic";
  keepPicture(help, "status-help");
  window.click(IDC_HOME_TAB).key("F1");
  desk_.until([&] { return help.isGone(); });
  help = desk_.window("Help");
  EXPECT_THAT(help.message(), testing::StartsWith("Home\n\n"));
  help.key("Enter");
  window.close();
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(StatusWindows, AskWhichPrinterIsMeant) {
  addPrinter("Store", "USB001");
  program_.emplace(startStatus("/M=Vorn X100 Series"));
  desk_.window("Choose a Printer").choose(IDC_PRINTERS, "Store").click(IDOK);
  desk_.window("Vorn Printer Status - Store").close();
  EXPECT_EQ(program_->wait(), 0u);

  program_.emplace(startStatus("/M=Vorn X100 Series"));
  desk_.window("Choose a Printer").click(IDCANCEL);
  EXPECT_EQ(program_->wait(), 1u);

  program_.emplace(startStatus("/F=Cellar"));
  desk_.window("Vorn Printer Status").click(IDOK);  // there is none
  EXPECT_EQ(program_->wait(), 1u);
}

// People write UTF-8, and quote the whole word.
TEST_F(StatusWindows, BelongToThePrinterThatAShellNames) {
  addPrinter("\"B\xC3\xBCro oben\"", "USB001");
  program_.emplace(startStatus("\"/F=B\xC3\xBCro oben\""));
  desk_.window("Vorn Printer Status - B\xFCro oben").close();
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(StatusWindows, RemindOfWhatWasPutOff) {
  platform::DeskWindow window = open();
  RegistryKey settings("Software\\VornInkJet\\IJPrtSettings\\OFN1");
  settings.setValue("showzunoreminder_keyname", DWORD{1});
  settings.setValue("zunoinstalltime_keyname", std::string("02282024"));
  window.close();
  platform::DeskWindow reminder = desk_.window("Office");
  reminder.close();
  EXPECT_EQ(program_->wait(), 0u);
}

TEST_F(StatusWindows, TellWhyNothingComesOut) {
  device_->order("jam 1000000");
  print(5'000'000);
  device_->waitForOutput("printer: jammed");
  platform::DeskWindow window = open();
  expect(window, kNeedsYou, "Look at the printer");
  expectToAct(window);
  device_->order("unplug");
  expect(window, kSilent);
  device_->order("jam 0");
  device_->order("plug");
  expect(window, "Ready");
  EXPECT_EQ(getDocuments().back().size(), 5'000'000u);
  window.close();
  EXPECT_EQ(program_->wait(), 0u);

  device_->order("jam 1000000");
  print(5'000'000);
  window = open();
  expect(window, kNeedsYou);
  computer().setClockSpeed(0);  // nothing waits for the printer
  window.close();
  EXPECT_EQ(program_->wait(), 0u);
  computer().setClockSpeed(1);
}

/// Says what the window of that account shows, whenever that changes.
TEST_PROGRAM(onlooker) {
  becomeOrdinaryUser(static_cast<uid_t>(std::stoul(words[1])));
  platform::Desk desk;
  const platform::Program status = platform::Computer::own().start(words[2] + " /F=Office");
  const platform::DeskWindow window = desk.window("Vorn Printer Status - Office");
  for (std::string shown;; Sleep(20)) {
    if (const std::string text = window.text(IDC_STATUS); text != shown) puts((shown = text).c_str());
  }
}

/// Each has a host of his own then, and only one of these has the printer.
TEST_F(StatusWindows, KeepThePrinterFromNobodyThoughTheyWereOpenFirst) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  const platform::LibrariesForAll libraries;
  spooler_->kill();
  killHost();
  const auto look = [](uid_t user) {
    return computer().start("onlooker " + std::to_string(user) + ' ' + kFolder + "vr__rlqx.exe");
  };
  platform::Program first = look(kOrdinaryUser);
  first.waitForOutput("Ready");
  platform::Program second = look(kAnotherUser);
  second.waitForOutput(kSilent);
  spooler_.emplace(startSpooler());
  const std::string end("\x1B*\x82\0\0\0\0\xAC", 8);
  EXPECT_THAT(spool("print Office " + write("letter.prn", "letter" + end) + " --wait"),
              testing::EndsWith("printed\n"));
  EXPECT_THAT(getDocuments(), testing::ElementsAre("letter" + end));
  device_->order("paper out");
  for (auto* onlooker : {&first, &second}) onlooker->waitForOutput(kNeedsYou);
}

}  // namespace
}  // namespace kiv
