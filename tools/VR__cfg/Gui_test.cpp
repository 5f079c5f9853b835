// A GUI that calls back in the middle of things, lacks something or is not there; and a system that is not.

#include "framework/base/Handle.h"
#include "tools/VR__cfg/ConfigStory.h"

namespace kiv {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class Gui : public ConfigStory {
protected:
  // On the network before the utility starts, so its port belongs to the initial list and must not
  // turn up among the new ones.
  Gui() { switchOn({18434, 3232235827, "0200001A2B3D", "Old"}); }

  static HWND findWindow() {
    HWND window;
    waitUntil([&] { return window = FindWindowA("Awkward", nullptr); });
    return window;
  }
};

// The first "refresh = 1" is the answer to the request made during the busy status; the start then
// goes on and shows its own list. In the second half two requests are nested, which is why the
// busy status comes twice and a second answer has to be awaited.
TEST_F(Gui, RefreshesInsideARefresh) {
  addLine("C:\\cu.txt", "busy refresh");
  launch("/n C:\\hand.ini");
  seeUpTo("refresh = 1");
  EXPECT_THAT(seeUpTo("CUUpdateStatus 0"), ElementsAre("CURefresh array 1 null 0", "CUUpdateStatus 0"));
  switchOn({});
  addLine("C:\\cu.txt", "busy refresh");
  EXPECT_THAT(perform("refresh"), Contains("CUUpdateStatus 1").Times(2));
  seeUpTo("refresh = 1");
  EXPECT_THAT(handles(), testing::UnorderedElementsAre(18433, 18434));
  EXPECT_EQ(end(), 0u);
  EXPECT_THAT(readLines("C:\\hand.ini"), ElementsAre("[PORTS]", "Port0=Demo_100_1A2B3C_P1"));
}

TEST_F(Gui, RefreshesWhileAnAddressIsSet) {
  start();
  // The printer is forgotten and the file written anew with 18433 in front, so the refresh in the
  // middle puts 18433 where the record of 18434 was. The address must still reach 18434;
  // 3232235836 is 192.168.1.60.
  RegistryKey(kShared + "PrinterStore").deleteValue("18434");
  std::filesystem::remove(computer().file("C:\\vud3.txt"));
  switchOn({});
  switchOn({18434, 3232235827, "0200001A2B3D", "Old"});
  addLine("C:\\cu.txt", "busy refresh");
  EXPECT_EQ(answerTo("address 18434 192.168.1.60"), "1");
  EXPECT_THAT(handles(), ElementsAre(18433, 18434)) << "another one has taken its place";
  EXPECT_THAT(readLines("C:\\vud3.log"),
              ElementsAre(HasSubstr("<Handle>18434</Handle><IpAddress>3232235836<")));
  EXPECT_EQ(end(), 0u);
}

TEST_F(Gui, HearsNothingAfterItHasClosedInTheMiddle) {
  start("/n C:\\hand.ini");
  switchOn({});
  addLine("C:\\cu.txt", "busy close");
  // Neither the end of the busy status nor the new list reaches the GUI after CUTerminate. The
  // search itself still runs, so the new port gets into the file.
  EXPECT_THAT(perform("refresh"), ElementsAre("CUUpdateStatus 1", "CUTerminate", "close = 1", "refresh = 1"));
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_EQ(readLines("C:\\cu.log").back(), "refresh = 1");
  EXPECT_THAT(readLines("C:\\hand.ini"), ElementsAre("[PORTS]", "Port0=Demo_100_1A2B3C_P1"));
}

// The script is there before the launch, so the close arrives with the first busy status, ahead of
// the search.
TEST_F(Gui, ClosesBeforeItHasSeenAnything) {
  addLine("C:\\cu.txt", "busy close");
  launch();
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_THAT(readLines("C:\\cu.log"),
              ElementsAre("CUInit null 0 null 0 0", "CUUpdateStatus 1", "CUTerminate", "close = 1"));
}

TEST_F(Gui, WithAWindowGetsWhatItsFilterLeaves) {
  computer().install("awkward_gui.dll", "vr__cu.dll");
  launch();
  const HWND window = findWindow();
  EXPECT_THAT(seeUpTo("records"), ElementsAre("unexpected 1", "records kept"));
  EXPECT_TRUE(isLogged("Unexpected message from gui, iParam1=9, lpParam=0x00001234, iParam2=7"));
  // The first five could be taken by the last change of the status, past the filter.
  for (int i = 0; i < 5; ++i) PostMessageA(window, WM_USER, 0, 0);
  // The filter keeps this one from the window; the next one passes and marks the end of the wait.
  PostMessageA(window, WM_USER + 1, 1, 0);
  PostMessageA(window, WM_USER, 2, 0);
  EXPECT_THAT(seeUpTo("window 2"), AllOf(Contains("window 0").Times(5), Contains("window 1").Times(0)));
  SendMessageA(window, WM_CLOSE, 0, 0);
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_THAT(readLines("C:\\cu.log"), Contains("CUTerminate").Times(1));
}

TEST_F(Gui, MayLackEntryPoints) {
  auto complaint = [](std::string name) {
    return "Unable in find function " + name + " in config utility dll";
  };
  computer().install("lacking_gui.dll", "vr__cu.dll");
  launch();
  const HWND window = findWindow();
  // One complaint from before the search and one from after it, as each call looks for the
  // function again.
  waitUntil([&] { return std::ranges::count(readLog(), complaint("CUUpdateStatus")) == 2; });
  for (int i = 0; i < 5; ++i) PostMessageA(window, WM_USER, 0, 0);
  PostMessageA(window, WM_USER, 1, 0);
  // The last status change posts five messages and takes five, in whatever order they mix with
  // these six. So six are left for the filter, and the one with 1, posted last, is among them.
  waitUntil([&] { return std::ranges::count(readLog(), complaint("CUFilterDllMsg")) == 6; });
  // Sent, not posted: it goes straight to the window, past the missing filter that would swallow
  // it.
  SendMessageA(window, WM_CLOSE, 0, 0);
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_THAT(readLines("C:\\cu.log"), Contains("window 1").Times(0)) << "it counts as consumed";
  EXPECT_THAT(readLog(), AllOf(Contains(complaint("CURefresh")), Contains(complaint("CUTerminate"))));
}

TEST_F(Gui, WithoutAScriptClosesAtOnce) {
  // Started directly, since launch() would create the script.
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 0u);
  EXPECT_EQ(readLines("C:\\cu.log").back(), "close = 1");
}

// Nothing is put back between the runs. Each one fails at an earlier step than the one before, so
// the newest fault is the one that shows.
TEST_F(Gui, IsNotShownForLongWhenSomethingIsMissing) {
  const auto remove = [](const std::string& name) {
    ASSERT_TRUE(std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\" + name)));
  };
  // Without the transport's library the search still succeeds; only the discovery defaults fail,
  // and that leaves the exit code at 0.
  remove("VR__vud3.dll");
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 0u);
  EXPECT_TRUE(isLogged("getDiscoveryDefaults() rc=1"));

  remove("VR__vevo.dll");
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 126u);
  EXPECT_TRUE(isLogged("enumPrinters failed, rc=126"));

  RegistryKey transports(kProduct + "Transports\\Network");
  for (const char* name : {"VUD3", "ZEZ1"}) transports.deleteValue(name);
  // The only transport left has a path in its name and is not accepted, so the run ends before
  // CUInit.
  transports.setValue("..\\evil", std::string("evil.dll"));
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 1168u);
  EXPECT_TRUE(isLogged("No network transport is installed, rc=1168"));

  remove("vr__cu.dll");
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 126u);
  EXPECT_TRUE(isLogged("Unable to load gui dll, rc=126"));

  // Windows gives this error when a name already belongs to an object of another kind. The GUI
  // library is still missing, so a code other than 126 shows that the program ended before trying
  // to load it.
  const Handle squatter(CreateMutexA(nullptr, FALSE, "nubo_configuration_utility_process_duplicate"));
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), ERROR_INVALID_HANDLE);
  // Only the first two of the five runs got as far as showing the GUI.
  EXPECT_THAT(readLines("C:\\cu.log"), ElementsAre("CUInit null 0 null 0 0", "CUUpdateStatus 1",
                                                   "CUInit null 0 null 0 0", "CUUpdateStatus 1"));
}

}  // namespace
}  // namespace kiv
