// The way through the screens, and what each choice does to the computer.

#include "framework/base/Exception.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "tests/kit/AccessList.h"
#include "tools/VR__ihlp/HelperStory.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;

constexpr char kRange[] = "Software\\Microsoft\\RPC\\Internet";
constexpr char kProgramSetting[] = "ProgramFirewallExceptionsEnabled",
               kPeerSetting[] = "PeerToPeerFirewallExceptionsEnabled";
// Neither 0 nor 1, the values that the screens write, so a setting that was left alone can be told
// from one that was refused.
constexpr DWORD kUntouched = 7;
// Agrees to share, goes back with 128, agrees again and then accepts the question about the
// firewall. The way back is thus part of each test that uses these steps.
const std::vector<std::string> kShareIt = {"31 0x10004", "32 128", "31 0x10004", "32 0x10006"};

class ScreensStory : public HelperStory {
protected:
  inline static const std::string kFirewall =
      "SYSTEM\\CurrentControlSet\\Services\\SharedAccess\\Parameters\\FirewallPolicy\\StandardProfile\\";

  ScreensStory() { forget(); }

  // Puts the two settings back to kUntouched and removes the firewall's lists and the range of
  // ports. Tests with several rounds call it before each. The launch restriction is not reset, so
  // tests that expect it unchanged compare it with an earlier reading.
  static void forget() {
    for (const char* setting : {kProgramSetting, kPeerSetting}) set("Settings", setting, kUntouched);
    for (const std::string& key :
         {kFirewall + "GloballyOpenPorts", kFirewall + "AuthorizedApplications", std::string(kRange)})
      RegistryKey::recurseDeleteKey(key);
  }
  /// For the programs, and for other computers.
  static std::pair<DWORD, DWORD> settings() {
    std::pair<DWORD, DWORD> values;
    RegistryKey(kProduct + "Settings").getValue(kProgramSetting, values.first);
    RegistryKey(kProduct + "Settings").getValue(kPeerSetting, values.second);
    return values;
  }
  static Lines listed(const std::string& list) {
    // The key is created if it is missing, so a list that nobody has written reads as empty
    // instead of raising an error.
    RegistryKey key(kFirewall + list + "\\List", true);
    Lines entries;
    key.getValueNames(entries);
    // The value replaces its own name in the vector. The name is copied first, because getValue()
    // would otherwise read and write the same string.
    for (std::string& entry : entries) key.getValue(std::string(entry), entry);
    return entries;
  }
  static Lines ports() { return listed("GloballyOpenPorts"); }
  static Lines programs() { return listed("AuthorizedApplications"); }
  // One line for each entry of the access list, the identifier and then the rights in hexadecimal.
  static Lines restriction() {
    return readAccess(HKEY_LOCAL_MACHINE, "Software\\Microsoft\\Ole", "MachineLaunchRestriction");
  }
};
using ScreensStoryOn2000 = ScreensStory;

}  // namespace

// Tries to change the range of ports as an ordinary user and ends with the resulting error code.
// This is a program of its own because the process gives up its rights, which the test itself
// still needs.
TEST_PROGRAM(choosesPorts) {
  if (!mayBecomeOrdinaryUser()) return ERROR_NOT_SUPPORTED;
  becomeOrdinaryUser();
  return static_cast<uint32_t>(
      guard([] { RegistryKey(kRange).setValue("UseInternetPorts", std::string("N")); }));
}

TEST_F(ScreensStory, TheComputerIsOpenedForSharing) {
  EXPECT_THAT(runHelper("/sharing", kShareIt), ElementsAre("31", "32", "31", "32"));
  EXPECT_EQ(settings(), std::pair(1u, 1u));

  BYTE list[32];
  DWORD type = 0, size = sizeof list;
  // The size goes in as the room in the buffer and comes back as the length of the data, so the
  // text below covers just what was stored. It ends in two zero bytes, one for the string and one
  // for the list, as REG_MULTI_SZ requires.
  EXPECT_EQ(RegQueryValueExA(RegistryKey(kRange).getHandle(), "Ports", nullptr, &type, list, &size), 0);
  EXPECT_EQ(type, REG_MULTI_SZ);
  EXPECT_EQ(toHexString(list, static_cast<int>(size)), "353030302d353032300000");
  for (const char* name : {"PortsInternetAvailable", "UseInternetPorts"})
    EXPECT_EQ(getText(kRange, name), "Y");
  // Where the test may not change its user, the program reports that instead, and the refusal goes
  // unchecked.
  EXPECT_EQ(computer().start("choosesPorts").wait(),
            mayBecomeOrdinaryUser() ? ERROR_ACCESS_DENIED : ERROR_NOT_SUPPORTED);

  Lines expected;
  // After 135 the maximum jumps from 136 to 5000, and then it counts up to 5020. That makes 1 + 21
  // = 22 entries, the number that other tests here expect.
  for (int port = 135; port <= 5020; port = std::max(port + 1, 5000))
    expected.push_back(std::to_string(port) + ":TCP:*:Enabled:TCP Port " + std::to_string(port));
  EXPECT_EQ(ports(), expected);
  EXPECT_THAT(programs(), ElementsAre("C:\\WINDOWS\\system32\\vr__duze.exe:*:Enabled:Demo_100 Server",
                                      "C:\\WINDOWS\\system32\\spool\\drivers\\w32x86\\3\\vr__rlqx.exe:*:"
                                      "Enabled:Demo_100 Printer Status"));
  // S-1-5-32-544 are the administrators and S-1-1-0 is everyone. 1f sets the five COM rights:
  // execute, and launch and activation both local and remote. The order of the entries counts too.
  EXPECT_THAT(restriction(), ElementsAre("S-1-5-32-544 1f", StartsWith("S-1-5-"), "S-1-1-0 1f"));

  const std::string kBegin = "InstallHelper" + std::string(13, ' '),
                    kScreen = kBegin + "InstallGui::printerSharingScreen() ";
  // The list is complete, so any further line in the log would fail the test. The 128 from
  // kShareIt appears as 0x80.
  EXPECT_THAT(
      readLines("C:\\vr__.log"),
      ElementsAre(testing::AllOf(StartsWith(kBegin + "InstallHelper::WinMain() command line = "),
                                 EndsWith("vr__ihlp.exe /sharing")),
                  kScreen + "INS_PRINTER_SHARING result=0x10004", kScreen + "INS_PEER_SUPPORT result=0x80",
                  kScreen + "INS_PRINTER_SHARING result=0x10004",
                  kScreen + "INS_PEER_SUPPORT result=0x10006"));
}

TEST_F(ScreensStory, MouseAndKeyboardLeadThroughTheWindows) {
  showWindows();
  platform::Desk desk;
  for (const bool hasMouse : {true, false}) {
    SCOPED_TRACE(hasMouse ? "mouse" : "keyboard");
    forget();
    std::filesystem::remove(computer().file("C:\\cu.log"));
    // The window is looked up anew for each step, as the screens follow one another under the same
    // title.
    auto choose = [&](int control, const char* key) {
      platform::DeskWindow window = desk.window(kSetup);
      return hasMouse ? window.click(control) : window.key(key);
    };

    platform::Program sharing = computer().start("VR__ihlp.exe /sharing");
    EXPECT_TRUE(desk.window(kSetup).isChecked(IDC_SHARE_NO));
    EXPECT_FALSE(desk.window(kSetup).isEnabled(IDC_BACK));
    choose(IDC_SHARE_YES, "Alt+Y");
    choose(IDC_CONTINUE, "Alt+C");
    choose(IDC_BACK, "Alt+B");
    // Going back does not keep the earlier choice: "no" is selected again, so "yes" has to be
    // chosen once more.
    EXPECT_TRUE(desk.window(kSetup).isChecked(IDC_SHARE_NO));
    choose(IDC_SHARE_YES, "Alt+Y");
    choose(IDC_CONTINUE, "Alt+C");
    choose(IDC_CONTINUE, "Alt+C");
    EXPECT_EQ(sharing.wait(), 0u);
    EXPECT_EQ(settings(), std::pair(1u, 1u));

    platform::Program installation = computer().start("VR__ihlp.exe /install");
    choose(IDC_NET_PATH, "Alt+N");
    choose(IDC_FIREWALL, "Alt+F");
    choose(IDC_CONTINUE, "Alt+C");
    EXPECT_EQ(installation.wait(), 0u);
    // The sharing screens have just set this to 1, so the 0 comes from the firewall box on the
    // network screen.
    EXPECT_EQ(settings().first, 0u);
    EXPECT_EQ(readLog().back(), "InstallGui::networkScreen() INS_NET_SETUP result=0x10003");
    EXPECT_TRUE(exists("C:\\cu.log")) << "the configuration utility has been opened";
  }
}

// The next screen has its button at the same place, and agrees to it.
TEST_F(ScreensStory, ADoubleClickOpensNoFirewall) {
  showWindows();
  platform::Desk desk;
  platform::Program sharing = computer().start("VR__ihlp.exe /sharing");
  // The second click may land on the window that follows, so the test looks at whether that window
  // is still there and unanswered.
  desk.window(kSetup).click(IDC_SHARE_YES).doubleClick(IDC_CONTINUE);
  platform::DeskWindow question = desk.window(kSetup);
  EXPECT_TRUE(question.isEnabled(IDC_BACK)) << "nobody has answered it";
  question.key("Escape");
  EXPECT_EQ(sharing.wait(), 0u);
  // To leave the question with Escape counts as a refusal: both settings become 0 and do not stay
  // at 7.
  EXPECT_EQ(settings(), std::pair(0u, 0u));
}

TEST_F(ScreensStory, TheNextWindowOpensWhereTheLastOneWasMovedTo) {
  showWindows();
  platform::Desk desk;
  platform::Program sharing = computer().start("VR__ihlp.exe /sharing");
  platform::DeskWindow first = desk.window(kSetup);
  const int before = first.left();
  first.press(100, 10).hoverAt(60, 40).release(100, 10);
  // Read after the release, when the window has come to rest, and before Continue closes it.
  const std::pair place(first.left(), first.top());
  EXPECT_LT(place.first, before);
  first.click(IDC_SHARE_YES).click(IDC_CONTINUE);
  platform::DeskWindow second = desk.window(kSetup);
  // Both windows have the same title. The enabled button for going back shows that this is the
  // second.
  EXPECT_TRUE(second.isEnabled(IDC_BACK));
  EXPECT_EQ(std::pair(second.left(), second.top()), place);
  second.key("Escape");
  EXPECT_EQ(sharing.wait(), 0u);
}

TEST_F(ScreensStory, WhoDoesNotAgreeSharesNothing) {
  // Three ways to decline: cancel the first screen, refuse the question on the second, or go back
  // from it and then choose not to share.
  for (const Lines& steps :
       {Lines{"31 0"}, {"31 0x10004", "32 0x10007"}, {"31 0x10004", "32 128", "31 0x10006"}}) {
    forget();
    // As many questions as steps: no screen was left out and none came in addition.
    EXPECT_EQ(runHelper("/sharing", steps).size(), steps.size());
    EXPECT_EQ(settings(), std::pair(0u, 0u));
    EXPECT_THAT(ports(), IsEmpty());
    EXPECT_THAT(programs(), IsEmpty());
  }
}

TEST_F(ScreensStory, ARangeOfPortsThatIsThereStaysAndStaysClosed) {
  // An empty key is enough to count as a range chosen by somebody else. No values are added to it,
  // and the firewall is opened for port 135 alone, while the launch restriction is still changed.
  RegistryKey(kRange, true);
  runHelper("/sharing", kShareIt);
  EXPECT_THAT(ports(), ElementsAre(StartsWith("135:")));
  EXPECT_EQ(getText(kRange, "UseInternetPorts"), "(none)");
  EXPECT_THAT(restriction(), ElementsAre(testing::_, testing::_, "S-1-1-0 1f"));
}

TEST_F(ScreensStory, ARestrictionThatCannotBeReadIsToldAndThePortsAreOpened) {
  // Three bytes cannot be a security descriptor. The failure is logged and must not stop what
  // follows, so the full 22 ports are expected.
  RegistryKey("Software\\Microsoft\\Ole").setValue("MachineLaunchRestriction", Data("cut", 3));
  runHelper("/sharing", kShareIt);
  EXPECT_THAT(
      readLog(),
      Contains("SetLaunchAndActivationPermissionsCom() ChangeMachineLaunchAndActivateACL() error=538"));
  EXPECT_EQ(ports().size(), 22u);
}

TEST_F(ScreensStory, WithoutAFirewallOnlyTheChoiceIsKept) {
  const Lines before = restriction();
  // With this service pack the choice is recorded in the product's settings, but neither the
  // launch restriction nor the range of ports is touched.
  runHelper("/sharing", kShareIt, "", computer(), "servicepack=1");
  EXPECT_EQ(settings(), std::pair(1u, 1u));
  EXPECT_EQ(restriction(), before);
  EXPECT_FALSE(registryKeyExists(kRange, HKEY_LOCAL_MACHINE));
}

TEST_F(ScreensStoryOn2000, HasNothingToShare) {
  const Lines before = restriction();
  // The empty filter keeps each line of the dialogs' log. Nothing at all means that the library
  // was not even initialized, unlike a user who cancels, and so the settings stay at 7 and do not
  // become 0.
  EXPECT_THAT(runHelper("/sharing", kShareIt, ""), IsEmpty());
  EXPECT_EQ(settings(), std::pair(kUntouched, kUntouched));
  EXPECT_EQ(restriction(), before);
  EXPECT_FALSE(registryKeyExists(kRange, HKEY_LOCAL_MACHINE));
}

TEST_F(ScreensStory, WithoutDialogsNothingIsShownOrWritten) {
  for (const char* switches : {"/sharing", "/install", "/name"})
    EXPECT_THAT(runHelper(switches, {"refuse"}, ""), ElementsAre("Initialize", "Terminate")) << switches;
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\vr__ins.dll"));
  // Everybody may put files there.
  computer().install("filed_dialogs.dll", "..\\..\\vr__ins.dll");
  // The library now lies outside the system directory, and 126 says that the module was not found:
  // it is not picked up from there.
  EXPECT_THAT(runHelper("/sharing", kShareIt, ""), IsEmpty());
  EXPECT_THAT(readLog(), Contains("InstallGui::load() dllName= vr__ins.dll error=126"));
  EXPECT_EQ(settings(), std::pair(kUntouched, kUntouched));
}

TEST_F(ScreensStory, WithoutAUserEveryScreenIsCancelled) {
  auto countFiles = [] {
    return std::distance(std::filesystem::directory_iterator(computer().file("C:\\")), {});
  };
  // The first run creates whatever files any run leaves behind, such as its logs, so that the
  // count after it can stay the same.
  run("VR__ihlp.exe /install");
  const auto before = countFiles();
  // Switches whose value is missing or blank. An empty name for the installer's file must not
  // create one.
  for (const char* switches : {"/name /port", "/install /n", "/install /n "})
    run(std::string("VR__ihlp.exe ") + switches);
  EXPECT_EQ(countFiles(), before);
  // The run before the count and the three in the loop, with one cancelled screen each.
  EXPECT_THAT(readLines("C:\\ins.log"), Contains("result 0x0").Times(4));
}

TEST_F(ScreensStory, EveryChoiceOnTheNetworkScreenHasItsWay) {
  // The settings are those for programs and for other computers. 16 and 8 choose a way without
  // touching the firewall, 0x10002 opens it for two programs, 0x10006 for 22 ports. 0x10004 and
  // 128 belong to other screens and lead nowhere here.
  const struct {
    const char* choice;
    std::pair<DWORD, DWORD> settings;
    size_t programs, ports;
    bool isPeer, runsUtility;
  } kWays[] = {{"16", {kUntouched, kUntouched}, 0, 0, false, true},
               {"0x10002", {1, kUntouched}, 2, 0, false, true},
               {"0x10003", {0, kUntouched}, 0, 0, false, true},
               {"8", {kUntouched, kUntouched}, 0, 0, true, false},
               {"0x10006", {1, 1}, 0, 22, true, false},
               {"0x10007", {0, 0}, 0, 0, true, false},
               {"0x10004", {kUntouched, kUntouched}, 0, 0, false, false},
               {"128", {kUntouched, kUntouched}, 0, 0, false, false}};
  discover();  // a host that starts later would open ports by itself
  for (const auto& way : kWays) {
    SCOPED_TRACE(way.choice);
    forget();
    // Left over on purpose: each way, a cancelled one included, has to remove the old port before
    // a new one is chosen.
    RegistryKey(kCustomInstall, true).setValue("InstallToPort", std::string("of an earlier installation"));
    std::filesystem::remove(computer().file("C:\\cu.log"));
    // The answer for screen 7 is offered in each round but used only if that screen appears, so
    // the numbers returned tell which way was taken.
    Lines shown = runHelper("/install", {std::string("6 ") + way.choice, "7 0"});
    EXPECT_EQ(shown, (way.isPeer ? Lines{"6", "7"} : Lines{"6"}));
    EXPECT_EQ(settings(), way.settings);
    EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), "(none)");
    EXPECT_EQ(programs().size(), way.programs);
    EXPECT_EQ(ports().size(), way.ports);
    // The flag serves as the number of times, 1 or 0.
    EXPECT_THAT(readLines("C:\\cu.log"), Contains("CUTerminate").Times(way.runsUtility));
  }
}

TEST_F(ScreensStory, TheUtilityGetsTheSwitchesAndIsWaitedFor) {
  addLine("C:\\cu.txt", "");
  platform::Program helper = startHelper("/INSTALL /port Other /n C:\\HAND.INI", {"6 16"});
  // Waits until the utility has come up, for a minute at most. The difference of the unsigned tick
  // counts stays right even when the counter wraps.
  for (DWORD start = GetTickCount(); readFile("C:\\cu.log").find("CUUpdateStatus 0") == std::string::npos;
       Sleep(10))
    ASSERT_LT(GetTickCount() - start, 60000u);
  EXPECT_THAT(readLines("C:\\cu.log"), Contains("CUInit null 0 null 0 1"));
  // The printer is switched on after the utility has started, so it is the refresh that lets it be
  // found. The helper has to be running still, as it ends after the utility has closed.
  switchOn({});
  addLine("C:\\cu.txt", "refresh");
  EXPECT_TRUE(helper.isRunning());
  addLine("C:\\cu.txt", "close");
  EXPECT_EQ(helper.wait(), 0u);
  EXPECT_EQ(readFile("C:\\hand.ini"), "[PORTS]\r\nPort0=Demo_100_1A2B3C_P1\r\n");

  // Nothing takes the place of one that is missing, and the dialogs are put away.
  std::filesystem::rename(computer().file("C:\\WINDOWS\\system32\\VR__cfg.exe"),
                          computer().file("C:\\vr__cfg.exe"));
  // The log of the first run would otherwise hide whether the utility has been started again.
  std::filesystem::remove(computer().file("C:\\cu.log"));
  EXPECT_THAT(runHelper("/install", {"6 16"}, ""),
              ElementsAre("Initialize", "DisplayDialog 6", "result 0x10", "Terminate"));
  EXPECT_FALSE(exists("C:\\cu.log"));
}

TEST_F(ScreensStory, WhoHasLostHisWayIsLedToHisPrinter) {
  showWindows();
  computer().deliver("modules/vr__cu.dll", "vr__cu.dll");
  switchOn({});
  platform::Desk desk;
  platform::Program helper = computer().start("VR__ihlp.exe /install");
  desk.window(kSetup).click(IDC_CONTINUE);
  desk.window(kSetup).type(IDC_COMPUTER, "Nowhere").type(IDC_SHARE, "Ink").click(IDC_CONTINUE);
  desk.window(kSetup).click(IDOK);
  desk.window(kSetup).click(IDC_BACK);
  // After going back, the network screen takes a different choice, and the old one has no effect
  // on the port that is recorded in the end.
  desk.window(kSetup).click(IDC_NET_PATH).click(IDC_CONTINUE);
  platform::DeskWindow printers = desk.window("Network Printers");
  // The button is enabled once there is a printer to install; a click before that would be lost.
  desk.until([&] { return printers.isEnabled("Install"); });
  printers.click("Install");
  EXPECT_EQ(helper.wait(), 0u);
  EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), "Demo_100_1A2B3C_P1");
}

TEST_F(ScreensStory, PeerAndNetworkScreenLeadToEachOtherWithoutEnd) {
  constexpr size_t kRounds = 200;
  // This level adds the lines with "+" for the methods that are entered, which are counted below.
  log("InstallHelper", 2);
  Lines steps;
  for (size_t round = 0; round < kRounds; ++round) steps.insert(steps.end(), {"6 8", "7 128"});
  // Here 256 ends the last round instead of going back. That makes 2 * 200 + 2 = 402 questions,
  // and 201 visits to the network screen.
  steps.insert(steps.end(), {"6 8", "7 256"});
  EXPECT_EQ(runHelper("/install", steps).size(), steps.size());
  // A screen inside another would be indented.
  EXPECT_THAT(
      readLines("C:\\vr__.log"),
      Contains("InstallHelper" + std::string(13, ' ') + "+InstallGui::networkScreen()").Times(kRounds + 1));
}

TEST_F(ScreensStory, WithoutASwitchItCountsThePrintersThatHaveNoPort) {
  // The exit code is the number of printers, and with none switched on it is 0.
  EXPECT_EQ(computer().start("VR__ihlp.exe").wait(), 0u);
  switchOn({});
  switchOnThreeMore();
  discover();
  EXPECT_EQ(computer().start("VR__ihlp.exe").wait(), 1u);
  switchOn({18437, 2851997962, "0200001A2B40", ""});
  discover();
  // A switch that the program does not know counts as none. One more printer has been discovered
  // since the last run, so the count rises from 1 to 2.
  EXPECT_EQ(computer().start("VR__ihlp.exe /other").wait(), 2u);
  killHost();
  // Neither the running host nor the library is left to ask. An error code returned here would be
  // taken for a number of printers, so 0 is expected.
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\VR__vevo.dll"));
  EXPECT_EQ(computer().start("VR__ihlp.exe").wait(), 0u) << "a failure is no number of printers";
}

}  // namespace kiv
