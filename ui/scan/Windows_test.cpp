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

}  // namespace
}  // namespace kiv
