/*
 * Plays the advanced page against a test registry and a played host, from opening it to what is
 * stored or asked at the end. One fixture leaves the port as the host has it; the other sets a
 * parallel port and a Polish locale, which brings the DOS and one-way rows into view. Ink ordering
 * is switched off for both, so that the common buttons follow whether a setting has changed.
 */
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"
#include "ui/status/PlayedHost.h"
#include "ui/status/resources/dialogs.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

PlayedOptions withoutInkOrder() {
  return PlayedOptions().set("IDO_ORDER_INKCART_BUTTONS_OPTION", DWORD{0});
}

struct AdvancedPage : PlayedHost {
  AdvancedPage() : PlayedHost(withoutInkOrder()) {}
  platform::DeskWindow open() {
    init(105).get();
    return desk.window(kMainWindow);
  }
};

/// At a parallel port, and in Polish.
struct AdvancedPageOn98 : AdvancedPage {
  // Both have to be in place before open(), because the page decides while it is being prepared
  // which rows it shows.
  AdvancedPageOn98() {
    TestKey("Control Panel\\International", HKEY_CURRENT_USER).set("Locale", "00000415");
    port.iPortType = PORTINFO::kParallel;
  }
  static TestKey key(const std::string& part) {
    return TestKey("System\\CurrentControlSet\\control\\Print\\Printers\\Office\\" + part);
  }
  static DWORD bidi() {
    // 9 is neither of the two stored values, so a missing entry cannot pass for 0 or 1.
    DWORD value = 9, size = sizeof value;
    RegQueryValueExA(key("GUI\\TSA"), "Bidi", nullptr, nullptr, reinterpret_cast<BYTE*>(&value), &size);
    return value;
  }
  static std::string dos(const char* name) { return key("PrinterDriverData").get(name).c_str(); }
};

TEST_F(AdvancedPageOn98, KeepsWhatIsChosen) {
  platform::DeskWindow window = open();
  // Nothing has changed yet, so a single Close stands where OK and Cancel appear after the change
  // below.
  EXPECT_TRUE(window.has("Close"));
  window.click(IDC_ONE_WAY);
  desk.window("No Answers").click(IDOK);
  keepPicture(window, "status-advanced-98");
  window.click("OK");
  EXPECT_TRUE(window.isGone());
  EXPECT_EQ(bidi(), 0u);
  EXPECT_EQ(dos("DisableDOS"), "0");

  window = open();
  window.click(IDC_DOS);
  platform::DeskWindow settings = desk.window("Printing from DOS");
  EXPECT_EQ(settings.chosen(IDC_DOS_FONT), settings.rows(IDC_DOS_FONT)[1]);
  EXPECT_EQ(settings.chosen(IDC_DOS_CHARACTERS), settings.rows(IDC_DOS_CHARACTERS)[20]);
  settings.choose(IDC_DOS_FONT, settings.rows(IDC_DOS_FONT)[3]).click(IDC_DOS_ENABLED).click(IDC_DOS_OK);
  // The box was ticked from the last time; unticking it brings no question. Cancel drops that
  // change, so Bidi stays 0, but the DOS settings were already kept by their own OK.
  window.click(IDC_ONE_WAY).click("Cancel");
  EXPECT_EQ(dos("DisableDOS"), "1");
  EXPECT_EQ(dos("TypeFace"), "4101");
  EXPECT_EQ(dos("Pitch"), "2000");
  EXPECT_EQ(dos("CharSet"), "565");
  EXPECT_EQ(bidi(), 0u);
}

TEST_F(AdvancedPageOn98, AsksBeforeItStopsAsking) {
  platform::DeskWindow window = open();
  window.click(IDC_ONE_WAY);
  desk.window("No Answers").click(IDCANCEL);
  // Declining takes the tick back, and as nothing differs from the stored settings any more, Close
  // returns.
  EXPECT_FALSE(window.isChecked(IDC_ONE_WAY));
  EXPECT_TRUE(window.has("Close"));
}

TEST_F(AdvancedPage, OpensItsTools) {
  platform::Computer::own().deliver("modules/sk0.dll", "spool/drivers/w32x86/3/vrkask0.dll");
  TestKey("SOFTWARE\\VORN\\VORNPRINTER").set("apath", "C:\\Program Files\\Shop");
  TestKey("SOFTWARE\\VORN\\VORNPRINTER").set("aname", "shop.exe");
  platform::DeskWindow window = open();
  keepPicture(window, "status-advanced");
  EXPECT_FALSE(window.isVisible(IDC_DOS));
  EXPECT_FALSE(window.isVisible(IDC_ONE_WAY));
  for (const auto& [button, title] : {std::pair(IDC_JOB_WINDOW, "Office"),
                                      {IDC_VERSIONS, "About " PRODUCT_NAME},
                                      {IDC_NETWORK, "Network Settings"}}) {
    window.click(button);
    platform::DeskWindow tool = desk.window(title);
    // Each tool has to keep the main window disabled while it is open.
    EXPECT_FALSE(on([] { return IsWindowEnabled(FindWindowA(nullptr, kMainWindow)); }).get());
    tool.close();
  }
  window.click("Close");
  // Opening the tools asks nothing of the host; the one code comes from closing.
  EXPECT_EQ(asked(), "6");
}

/// Newer software has been installed, and this one is to go.
TEST_PROGRAM(vrkaweb) {
  // The exit code on which the page closes the main window.
  return 1;
}

TEST_F(AdvancedPage, ClosesForAnUpdate) {
  platform::TestProgram::install(std::string(kFolder) + "vrkaweb.exe");
  platform::DeskWindow window = open();
  window.clickNow(IDC_WEB_UPDATE);
  // Nobody clicks Close here; the window has to go by itself once the program has ended.
  desk.until([&] { return window.isGone(); });
  EXPECT_EQ(asked(), "6");
}

// Whoever declines is asked whether he wants to be reminded, in a dialog that belongs to the wizard.
TEST_F(AdvancedPage, LeadsIntoTheCountingOfUse) {
  platform::Computer::own().install("part.dll", "vrkapart.dll");
  platform::DeskWindow window = open();
  // Twice, because declining must leave the button usable and lead into the same wizard again.
  for (int i = 0; i < 2; ++i) {
    window.click(IDC_PARTICIPATION);
    desk.window("Help Us Build Better Printers").close();
    desk.window("Office").click("OK");
  }
  EXPECT_EQ(window.text(IDC_PARTICIPATION_TEXT), "You do not take part.");

  window.click(IDC_PARTICIPATION);
  desk.window("Help Us Build Better Printers").click(IDC_TAKE_PART).close();
  EXPECT_EQ(window.text(IDC_PARTICIPATION_TEXT), "You take part.");
  // Who takes part gets the reminder dialog at once, without the wizard before it.
  window.click(IDC_PARTICIPATION);
  platform::DeskWindow end = desk.window("Office");
  EXPECT_EQ(end.text(IDC_REMINDER_TEXT),
            "As soon as you close this window, your printer no longer counts how it is used.");
  keepPicture(end, "status-counting-ends");
  // Escape ends the taking part as well: the page does not look at how the dialog was closed.
  end.key("Escape");
  EXPECT_EQ(window.text(IDC_PARTICIPATION_TEXT), "You do not take part.");
  window.click("Close");
  EXPECT_EQ(asked(), "8 8 8 8 8 8 6");
}

}  // namespace
}  // namespace kiv
