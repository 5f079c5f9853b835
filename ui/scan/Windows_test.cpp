/*
 * Checks the windows themselves: that their layout has no flaws, that texts fit their fields, and
 * that the keyboard alone leads through pages, lists and dialogs. Most tests work on the running
 * program from outside. Two also create dialogs straight from the resources, through desk_.run,
 * and wait for its result at the end.
 */
#include <afxwin.h>

#include "tests/kit/keepPicture.h"
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

class ScanWindows : public ScanProgramFixture {
protected:
  void look(DeskWindow window, const std::string& name) {
    EXPECT_EQ(window.flaws(), "") << name;
    keepPicture(window, "Tultest-" + name);
  }
};

TEST_F(ScanWindows, AreTidy) {
  plugIn();
  lay({kRed, kBlue});
  DeskWindow window = open();
  look(window, "129");
  window.choose(IDC_TABS, "Image Processing");
  look(window, "130");
  window.choose(IDC_TABS, "Data Director");
  look(window, "131");
  window.click(IDC_PRINTER_SETTINGS);
  look(window, "145");
  window.click(IDC_PRINTER_OK).click(IDC_OUTPUT_SETTINGS);
  look(window, "142");

  // Opens the system menu, goes up from its top to the last entry and chooses it, which shows the
  // About box.
  window.key("Alt+Space").key("Up").key("Enter");
  DeskWindow about = desk_.window("About Tultest");
  look(about, "100");
  about.key("Enter");

  // A program that scans shows no more of itself than it must: no picture can be taken then.
  auto isClosed = desk_.run([] { return CDialog(IDD_PROGRESS).DoModal(); });
  DeskWindow progress = desk_.window("Progress. . . .");
  look(progress, "161");
  progress.key("Escape");
  // Waits until the dialog has really closed, so that its code doesn't outlast the test.
  isClosed.get();
}

TEST_F(ScanWindows, GoBackWithEscapeFromAPageBehindAButton) {
  plugIn();
  DeskWindow window = open();
  window.choose(IDC_TABS, "Data Director").click(IDC_PRINTER_SETTINGS);
  window.type(IDC_JOB_NAME, "Photos").key("Escape");
  // Everything below needs the window, so the test stops here if Escape has ended the program.
  ASSERT_FALSE(window.isGone());
  window.click(IDC_PRINTER_SETTINGS);
  EXPECT_EQ(window.text(IDC_JOB_NAME), "Tultest");
  // F4 opens the list, and this Escape may close no more than that.
  window.click(IDC_PRINTERS).key("F4").key("Escape");
  EXPECT_TRUE(window.isVisible(IDC_PRINTERS)) << "only its list has closed";
}

TEST_F(ScanWindows, KeepWithEnterWhatWasChosenOnAPageBehindAButton) {
  plugIn();
  DeskWindow window = open();
  window.choose(IDC_TABS, "Data Director").click(IDC_OUTPUT_SETTINGS);
  // The first Enter just takes the entry from the open list; the one after it is the page's OK.
  window.click(IDC_POSTER_SIZE).key("F4").key("Down").key("Enter");
  ASSERT_TRUE(window.isVisible(IDC_POSTER_SIZE)) << "only its list has closed";
  window.key("Enter");
  EXPECT_FALSE(window.isVisible(IDC_POSTER_SIZE));
  window.click(IDC_OUTPUT_SETTINGS);
  EXPECT_EQ(window.chosen(IDC_POSTER_SIZE), "3x3");
  while (!window.hasFocus(IDC_OUTPUT_CANCEL)) window.key("Tab");
  // On the focused Cancel button Enter presses that button instead of OK, so the confirmed 3x3
  // gives way to the first value, 2x2.
  window.key("Enter").click(IDC_OUTPUT_SETTINGS);
  EXPECT_EQ(window.chosen(IDC_POSTER_SIZE), "2x2");
}

// What has no room in a field scrolls out of sight.
TEST_F(ScanWindows, HaveRoomForWhatIsInTheirFields) {
  constexpr static int kScreenProfile = 1077;
  // Static, so that the lambda below can use it without a capture.
  static const struct {
    int page, field;
    const char* text;
  } kCases[] = {
      {IDD_SCAN_SETTINGS, IDC_SCAN_COLOURS, "Black/White (1 bits)"},
      {IDD_IMAGE_PROCESSING, IDC_COLOUR_MODE, "Black/White (1 bit)"},
      {IDD_IMAGE_PROCESSING, kScreenProfile, "sRGB Color Space Profile.icm"},
      {IDD_DATA_DIRECTOR, IDC_APPLICATION_PATH, "C:\\Program Files\\Internet Explorer\\IExplore.exe"}};
  auto isDone = desk_.run([] {
    CDialog main;
    // The pages are made as children of the main window, so it has to exist before them and goes
    // after them.
    main.Create(IDD_MAIN);
    for (const auto& [id, control, text] : kCases) {
      CDialog page;
      page.Create(id, &main);
      HWND field = ::GetDlgItem(page, control);
      // The edit field of a combo box is its child; a plain edit field has none and is measured
      // itself.
      if (HWND edit = ::GetWindow(field, GW_CHILD)) field = edit;  // of a box
      RECT room{};
      ::SendMessageA(field, EM_GETRECT, 0, reinterpret_cast<LPARAM>(&room));
      CClientDC context(&page);
      // A new context has the system font, and the text would be measured in the wrong one.
      context.SelectObject(page.GetFont());
      EXPECT_LE(context.GetTextExtent(text).cx, room.right - room.left) << text;
      page.DestroyWindow();
    }
    main.DestroyWindow();
    return 0;
  });
  isDone.get();
}

TEST_F(ScanWindows, AreTurnedByTheKeysAlone) {
  plugIn();
  DeskWindow window = open();
  // Each step starts from the page that the one before has reached, so their order matters. The
  // third goes past the last page to the first, and the fourth goes back the same way.
  const struct {
    const char *key, *page;
    int firstControl;
  } kSteps[] = {{"Ctrl+Tab", "Image Processing", IDC_OPERATION},
                {"Ctrl+PageDown", "Data Director", IDC_USE_FILE},
                {"Ctrl+Tab", "Scan Processing", IDC_SCAN_TYPE},
                {"Ctrl+Shift+Tab", "Data Director", IDC_USE_FILE},
                {"Ctrl+PageUp", "Image Processing", IDC_OPERATION}};
  window.click(IDC_MAGIC_CHOP);
  for (const auto& [key, page, firstControl] : kSteps) {
    window.key(key);
    EXPECT_EQ(window.chosen(IDC_TABS), page) << key;
    EXPECT_TRUE(window.isVisible(firstControl)) << key;
  }
  // From Image Processing, where the steps ended, this leads to the Data Director.
  window.key("Ctrl+PageDown");
  EXPECT_TRUE(window.hasFocus(IDC_USE_FILE)) << "the page's first control";
}

}  // namespace
}  // namespace kiv
