// Where ink comes from, and when it runs out.

#include <fstream>

#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "ui/status/dialogs/DialogsFixture.h"
#include "ui/status/dialogs/LowInk.h"

namespace kiv {
namespace {

using platform::DeskWindow;

TEST(LowInk, IsToldByTheInksThatAreLowest) {
  // The levels stand in the order of InkPercent1 to InkPercent7: black, three colours, three for
  // photos. With 10 and 25 as limits, the first case has black at 20, which is low, and a colour
  // at 9, which is an alert, so the text for both is due. Cases with 10, 11, 25 and 26 pin down
  // that a limit itself still counts.
  constexpr struct {
    LONG levels[7];
    UINT text;
  } kCases[] = {{{20, 60, 9, 80, -1, -1, -1}, 7001},      {{70, 25, 30, 35, 20, 50, 50}, 7025},
                {{100, 24, 30, 40, 255, 8, 90}, 7024},    {{25, 26, 100, 101, 11, 200, 100}, 7006},
                {{70, 40, 30, 35, -1, -1, -1}, 0},        {{5, 20, 100, 100, 100, 100, 100}, 7001},
                {{50, 5, 100, 100, 100, 100, 100}, 7007}, {{10, 26, 26, 26, 26, 26, 26}, 7005},
                {{26, 26, 26, 26, 26, 26, 10}, 7009},     {{25, 26, 25, 26, 26, 26, 26}, 7002},
                {{26, 26, 26, 25, 26, 26, 26}, 7008},     {{26, 26, 26, 26, 11, 26, 26}, 7010},
                {{100, -1, 5, 100, -1, -1, -1}, 7007}};
  for (const auto& [levels, text] : kCases) {
    INKINFO ink{};
    // This fills seven fields through the address of the first, so they must lie next to each
    // other in this order.
    std::copy(std::begin(levels), std::end(levels), &ink.InkPercent1);
    EXPECT_EQ(getLowInkText(ink, 10, 25), text) << testing::PrintToString(levels);
  }
}

/// A browser notes what it is to open.
struct Supplies : InstalledPrinter {
  // The note of an earlier test is removed, since visits() counts all lines in the file.
  explicit Supplies(const PlayedOptions& product = PlayedOptions()) : InstalledPrinter(product) {
    auto& computer = platform::Computer::own();
    computer.install("iexplore.exe", "../../Program Files/Internet Explorer/iexplore.exe");
    std::filesystem::remove(computer.file("C:\\web.txt"));
  }
  /// What the browser has been asked for, as soon as it is so much.
  static std::string visits(ptrdiff_t count) {
    std::string text;
    // Each visit is a line. The file is read every 10 ms for up to 30 seconds; after that the
    // caller gets what there is, and its expectation fails instead of the test hanging.
    for (int hundredths = 0; hundredths < 3000 && std::ranges::count(text, '\n') < count; ++hundredths) {
      Sleep(10);
      text = platform::Computer::own().read("C:\\web.txt");
    }
    return text;
  }
};

constexpr char kBadge[] = "key_name_unitbadge", kModel[] = "SOFTWARE\\VORN\\SUPPLIES\\Vorn X100 Series";

// Runs as a process of its own, because it gives up its rights. Its exit code is the error of
// opening the key for writing, which the test below compares.
TEST_PROGRAM(ordinary_buyer) {
  becomeOrdinaryUser();
  HKEY key;
  return static_cast<uint32_t>(
      RegOpenKeyExA(HKEY_LOCAL_MACHINE, "SOFTWARE\\VORN\\SUPPLIES", 0, KEY_SET_VALUE, &key));
}

TEST_F(Supplies, OrderByWebAndTelephone) {
  std::ofstream(platform::Computer::own().file(std::string(kFolder) + "vrkatele.ini"))
      << "[Supplies]\n0x0409=1-800-555\n0x0407=0180 555\n";
  // One colour at 9 is enough for the sentence about the whole colour cartridge, as the least
  // level of a group decides.
  ink.InkPercent3 = 9;
  EXPECT_EQ(init(700).get(), 1);
  DeskWindow dialog = desk.window("Office - Order Ink");
  EXPECT_EQ(dialog.flaws(), "");
  EXPECT_EQ(dialog.text(IDC_LOW_INK), "The colour cartridge is almost empty.");
  EXPECT_EQ(dialog.text(IDC_BADGE), "AB12");
  keepPicture(dialog, "status-order-ink");
  EXPECT_EQ(dialog.chosen(IDC_COUNTRY), "1-800-555 - United States");
  dialog.choose(IDC_COUNTRY, "0180 555 - Germany");
  EXPECT_EQ(TestKey(kModel).get("key_name_mylocale"), "00000407") << "at once";
  // The list can be worked by keys alone: it opens, 1 finds the entry that begins with 1-800, and
  // Enter takes it.
  dialog.key("Alt+Down").key("1").key("Enter");
  EXPECT_EQ(TestKey(kModel).get("key_name_mylocale"), "00000409");
  dialog.key("Escape").type(IDC_BADGE, "B -77");
  EXPECT_EQ(dialog.text(IDC_BADGE), "B-77") << "a badge has no blanks";
  dialog.key("Shift+Tab").key("Shift+Tab");
  ASSERT_TRUE(dialog.hasFocus(IDC_ORDER_ONLINE));
  dialog.key("Enter");
  EXPECT_TRUE(dialog.hasFocus(IDC_BADGE));
  // The browser runs on its own, so the test waits for its first line before it goes on.
  EXPECT_THAT(visits(1), testing::HasSubstr("func=supplies"));
  EXPECT_EQ(TestKey(kModel).get(kBadge), "B-77") << "the shop is told";
  dialog.key("Tab").key("Enter");
  EXPECT_EQ(TestKey(kModel).get(kBadge), "B-77");
  // The window is opened again and closed without an order. The printer's own number still
  // replaces the badge typed before.
  init(700).get();
  desk.window("Office - Order Ink").close();
  EXPECT_EQ(TestKey(kModel).get(kBadge), "AB12") << "a new printer has its own number";
  EXPECT_EQ(asked(), "6 6");

  // Administrators start what stands above the model's own key.
  if (!mayBecomeOrdinaryUser()) return;
  // The key opened here is the parent of kModel. An ordinary user must not be able to write to it,
  // though the dialog writes below it.
  auto user = platform::Computer::own().start("ordinary_buyer");
  EXPECT_EQ(user.wait(), DWORD{ERROR_ACCESS_DENIED});
}

TEST_F(Supplies, OrderWithoutAWindow) {
  // This topic goes straight to the browser, yet the host is still told once, as with the window.
  EXPECT_EQ(init(701).get(), 1);
  EXPECT_NE(visits(1), "");
  EXPECT_EQ(asked(), "6");
}

TEST_F(Supplies, SayWhereTheyAre) {
  EXPECT_EQ(init(203).get(), 1);
  DeskWindow dialog = desk.window("Ink and Paper");
  EXPECT_EQ(dialog.flaws(), "");
  keepPicture(dialog, "status-supplies");
  // Escape must leave this dialog open, since the keys after it still need it. The two Enters and
  // the click make the three visits that are waited for.
  dialog.key("Escape").key("Enter").key("Tab").key("Enter").click(IDC_PHONE_NUMBERS);
  EXPECT_THAT(visits(3), testing::HasSubstr("vrkasply.htm"));
  dialog.click(IDC_SUPPLIES_CLOSE);
  EXPECT_EQ(asked(), "8 6");
}

struct OfficeSupplies : Supplies {
  OfficeSupplies() : Supplies(PlayedOptions(PlayedOptions::kOffice)) {}
};

// The topic is the same as above; only the product differs, and with it the shop, the resellers
// and the telephone numbers disappear.
TEST_F(OfficeSupplies, AreNotSoldByTheMaker) {
  init(203).get();
  DeskWindow dialog = desk.window("Ink and Paper");
  for (int control : {IDC_SHOP, IDC_SHOP_CAPTION, IDC_RESELLERS, IDC_PHONE_NUMBERS, IDC_PHONE_CAPTION})
    EXPECT_FALSE(dialog.isVisible(control)) << control;
  keepPicture(dialog, "status-supplies-office");
}

}  // namespace
}  // namespace kiv
