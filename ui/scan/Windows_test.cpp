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

  window.key("Alt+Space").key("Up").key("Enter");
  DeskWindow about = desk_.window("About Tultest");
  look(about, "100");
  about.key("Enter");

  // A program that scans shows no more of itself than it must: no picture can be taken then.
  auto isClosed = desk_.run([] { return CDialog(IDD_PROGRESS).DoModal(); });
  DeskWindow progress = desk_.window("Progress. . . .");
  look(progress, "161");
  progress.key("Escape");
  isClosed.get();
}

TEST_F(ScanWindows, AreTurnedByTheKeysAlone) {
  plugIn();
  DeskWindow window = open();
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
  window.key("Ctrl+PageDown");
  EXPECT_TRUE(window.hasFocus(IDC_USE_FILE)) << "the page's first control";
}

}  // namespace
}  // namespace kiv
