// What people do with the printers on their network, through the delivered configuration utility.

#include <wingdi.h>
#include <winuser.h>

#include <algorithm>
#include <span>

#include "framework/libraries/BasicDll.h"
#include "platform/computer/Desk.h"
#include "tests/kit/keepPicture.h"
#include "tools/ToolsStory.h"
#include "ui/network/GuiInterface.h"
#include "ui/network/resource.h"

namespace kiv {
namespace {

using platform::DeskWindow;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

constexpr char kTitle[] = "Network Printers";

// Runs the utility on a test computer and works its window as people do. The window is found by
// its caption, and the results are read from what the utility has stored when it ends.
class Printers : public ToolsStory {
protected:
  Printers() {
    computer().deliver("modules/vr__cu.dll", "vr__cu.dll");
    computer().deliver("modules/wvtr.dll", "vrkawvtr.dll");
    // The tests compare English texts, hence the U.S. English locale.
    RegistryKey("Control Panel\\International", true, HKEY_CURRENT_USER)
        .setValue("Locale", std::string("00000409"));
  }

  /// Its window as soon as it has searched.
  DeskWindow open(const std::string& options = "") {
    utility_.emplace(computer().start("VR__cfg.exe " + options));
    DeskWindow window = desk_.window(kTitle);
    wait(window);
    return window;
  }
  void wait(const DeskWindow& window) {
    // The window disables this button while it is busy, so an enabled one means that the search is
    // over.
    desk_.until([&] { return window.isEnabled(IDC_SEARCH); });
  }
  void expectMessage(const std::string& begin) {
    constexpr int kText = 0xFFFF;
    std::optional<DeskWindow> box;
    // The message box has the same caption as the main window and is told from it by its text
    // control. The lookup is repeated because the box may open later than the call.
    desk_.until([&] { return (box = desk_.window(kTitle))->has(kText); });
    EXPECT_THAT(box->message(), StartsWith(begin));
    box->click(IDOK);
  }
  static std::string search() { return getText(kShared + "Vud3\\Settings", "Search"); }

  platform::Desk desk_;
  std::optional<platform::Program> utility_;
};

// Goes from a printer without a port, which can be chosen but not installed, to one with a port.
// F1 is tried in between, while the window is still open.
TEST_F(Printers, AreInstalledByTheMouse) {
  switchOnThreeMore();
  switchOn({});
  DeskWindow window = open("/install");
  keepPicture(window, "network-install");
  EXPECT_EQ(window.flaws(), "");
  // A row reads name, address, model and need. The third printer has no port, so its name comes
  // from its adapter number, and its need is an address. The order of the rows is left open.
  EXPECT_THAT(
      window.rows(IDC_PRINTERS),
      testing::UnorderedElementsAre("Demo_100_1A2B3C_P1 | 192.168.1.50 | Demo_100 | ",
                                    "Demo_100_1A2B3D_P1 | 192.168.1.51 | Demo_100 | ",
                                    "New printer 0200001a2b3e | 169.254.9.9 | Demo_100 | an address"));
  EXPECT_FALSE(window.isEnabled(IDC_INSTALL)) << "nobody has chosen one";
  window.choose(IDC_PRINTERS, "New printer 0200001a2b3e");
  EXPECT_FALSE(window.isEnabled(IDC_INSTALL)) << "it has no port";
  computer().deliver("programs/winhlp32.exe", "../winhlp32.exe");
  computer().deliver("files/vrkbtsa.hlp", "vrkbtsa.hlp");
  const std::string topic = std::to_string(IDH_NETWORK_PRINTERS), file = "C:\\WINDOWS\\system32\\vrkbtsa.hlp";
  // F1 passes on just a number, so the help file itself must have a topic under it.
  EXPECT_THAT(readFile(file), HasSubstr(" [" + topic + "]\r\n"));
  window.key("F1");
  // The file holds the command, the topic and the help file; HELP_CONTEXT is the 1 at the start.
  desk_.until([&] { return readFile("C:\\help.txt") == "1 " + topic + ' ' + file + "\r\n"; });
  window.choose(IDC_PRINTERS, "Demo_100_1A2B3D_P1").click(IDC_INSTALL);
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), "Demo_100_1A2B3D_P1");
}

TEST_F(Printers, AreInstalledByTheKeysAlone) {
  DeskWindow window = open("/install");
  EXPECT_THAT(window.text(IDC_STATE), StartsWith("No printer was found."));
  switchOn({});
  window.key("Alt+S");
  wait(window);
  window.key("Enter");
  EXPECT_FALSE(window.isGone()) << "nobody installs by accident";
  window.key("Alt+I");
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), "Demo_100_1A2B3C_P1");
}

TEST_F(Printers, SayWhyTheyHaveNoNewAddress) {
  switchOn({});
  DeskWindow window = open();
  EXPECT_FALSE(window.isVisible(IDC_INSTALL));
  auto give = [&](const std::string& address) {
    window.click(IDC_ADDRESS);
    DeskWindow question = desk_.window("Give an Address");
    EXPECT_EQ(question.flaws(), "");
    keepPicture(question, "network-address");
    question.type(address).key("Enter");
  };
  // Each code leads to another answer: 1227 to a refused address, 170 to a busy printer, and 5 to
  // the general failure.
  for (const auto& [code, text] : {std::pair{"1227", "The printer cannot have this address."},
                                   {"170", "The printer is busy."},
                                   {"5", "The printer did not take the address."}}) {
    addLine("C:\\vud3.rc", code);
    give("10.0.0.7");
    expectMessage(text);
    // A failed attempt starts no new search and leaves the old address in the row.
    EXPECT_THAT(window.rows(IDC_PRINTERS), ElementsAre(HasSubstr("192.168.1.50")));
  }
  window.click(IDCANCEL);
  EXPECT_EQ(utility_->wait(), 0u);
}

TEST_F(Printers, AreSearchedInMoreNetworks) {
  DeskWindow window = open();
  window.click(IDC_NETWORKS);
  DeskWindow question = desk_.window("More Networks");
  EXPECT_EQ(question.flaws(), "");
  // 10.1.2 has only three numbers, so the whole input is refused, though the first network is
  // good. The dialog stays open and is used again below.
  question.type(IDC_OTHER_NETWORKS, "192.168.5.7 10.1.2").click(IDOK);
  expectMessage("An address has four numbers");
  question.type(IDC_OTHER_NETWORKS, " 192.168.5.7  10.1.2.3");
  keepPicture(question, "network-more");
  question.click(IDOK);
  wait(window);
  EXPECT_THAT(search(), HasSubstr(">192.168.5.7:255.255.255.0;10.1.2.3:255.0.0.0;<"));
  window.key("Alt+N");
  EXPECT_EQ(desk_.window("More Networks").text(IDC_OTHER_NETWORKS), "192.168.5.7 10.1.2.3");
  desk_.window("More Networks").key("Escape");
  window.key("Escape");
  EXPECT_EQ(utility_->wait(), 0u);
}

TEST_F(Printers, AreSetUpOnTheRealNetwork) {
  computer().install("VR__vud3.dll", "VR__vud3.dll");
  platform::Program devices =
      computer().start("netdev " + computer().address(20) + ",0200001A2B3C,1,12AB3456 " +
                       computer().address(21) + ",0200001A2B3D,1,12AB3456");
  devices.waitForOutput("2: on, at");
  computer().setClockSpeed(2);
  DeskWindow window = open("/install");
  window.choose(IDC_PRINTERS, "Demo_100_1A2B3C_P1");
  auto give = [&](int host) {
    window.click(IDC_ADDRESS);
    desk_.window("Give an Address").type(computer().address(host)).key("Enter");
  };
  give(21);
  expectMessage("The printer cannot have this address.");  // the other one has it
  give(33);
  // An enabled button alone could be seen before the new search begins, so the new address must be
  // in the chosen row too. This also shows that the selection outlasts the refill of the list.
  desk_.until([&] {
    return window.isEnabled(IDC_SEARCH) &&
           window.chosen(IDC_PRINTERS).find(computer().address(33)) != std::string::npos;
  });
  window.click(IDC_INSTALL);
  EXPECT_EQ(utility_->wait(), 0u);
  EXPECT_EQ(getText(kCustomInstall, "InstallToPort"), "Demo_100_1A2B3C_P1");
  devices.tell("quit");
  EXPECT_EQ(devices.wait(), 0u) << devices.output();
}

// As for a program that is deaf between the calls, and does not get as far as CUTerminate.
TEST_F(Printers, WindowSaysWhatTakesLongBeforeItIsDeaf) {
  std::optional<BasicDll<>> library("vr__cu.dll");
  // The handler may be null because this test presses no button that would call it.
  library->getFunction<gui::CUInit>("CUInit")(nullptr, 0, nullptr, 0, FALSE, nullptr);
  const HWND window = FindWindowA(nullptr, kTitle);
  ASSERT_TRUE(window);
  auto countLetters = [&] {
    RECT area;
    GetWindowRect(GetDlgItem(window, IDC_STATE), &area);
    // The DC below covers the client area, so the screen coordinates must become those of the
    // window.
    MapWindowPoints(nullptr, window, reinterpret_cast<POINT*>(&area), 2);
    const int width = area.right - area.left, height = area.bottom - area.top;
    BITMAPINFO format{};
    // With 32 bits a pixel fills one DWORD and rows need no padding, so the bits can be read as
    // one span.
    format.bmiHeader = {sizeof format.bmiHeader, width, height, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    const HDC dc = GetDC(window), copy = CreateCompatibleDC(dc);
    const HBITMAP bitmap = CreateDIBSection(dc, &format, DIB_RGB_COLORS, &bits, nullptr, 0);
    const HGDIOBJ before = SelectObject(copy, bitmap);
    BitBlt(copy, 0, 0, width, height, dc, area.left, area.top, SRCCOPY);
    const std::span pixels(static_cast<const DWORD*>(bits), static_cast<size_t>(width * height));
    // The mask drops the unused high byte; what remains is 0 for black, the colour of the letters.
    const auto count = std::ranges::count_if(pixels, [](DWORD pixel) { return (pixel & 0xFFFFFF) == 0; });
    // A bitmap cannot be deleted while it is selected into a DC.
    SelectObject(copy, before);
    DeleteObject(bitmap);
    DeleteDC(copy);
    ReleaseDC(window, dc);
    return count;
  };
  // No message is handled between the call and the count, so the letters must have been painted
  // before the call returned.
  for (const BOOL isBusy : {TRUE, FALSE, TRUE}) {
    library->getFunction<gui::CUUpdateStatus>("CUUpdateStatus")(isBusy);
    EXPECT_GT(countLetters(), 100) << isBusy;
  }
  // Unloading the library destroys the window through DllMain, without CUTerminate.
  library.reset();
  EXPECT_FALSE(IsWindow(window));
}

TEST_F(Printers, WindowGoesWhenTheSystemIsMissing) {
  std::filesystem::remove(computer().file("C:\\WINDOWS\\system32\\VR__vevo.dll"));
  // 126 is the Windows error for a module that was not found.
  EXPECT_EQ(computer().start("VR__cfg.exe").wait(), 126u);
  EXPECT_FALSE(desk_.has(kTitle));
}

}  // namespace
}  // namespace kiv
