/*
 * Sends a scan to a printer through the program's window, first with no printer installed and then
 * with one, and checks the page that comes out.
 */
#include "platform/devices/functions/PrintedPage.h"
#include "ui/scan/ScanProgramFixture.h"

namespace kiv {
namespace {

TEST_F(ScanProgramFixture, PrintsOnTheDefaultPrinter) {
  plugIn();
  lay({kRed});
  DeskWindow window = open();
  window.choose(IDC_TABS, "Data Director").click(IDC_SEND);
  EXPECT_EQ(answer(), "SCANCORE_ERROR_SENDINGTOPRINTER") << "there is none yet";

  installProduct({"driver", "office"});
  const platform::Program spooler = startPrinting();
  run("spool printer delete Office");
  run("spool driver add \"" PRODUCT_NAME "\" vr__dr5c.dll vr__ui5c.dll");
  run("spool printer add Office --port USB001 --monitor \"" PRODUCT_PORT_MONITOR "\" --driver \"" PRODUCT_NAME
      "\"");
  window.click(IDC_PRINTER_SETTINGS).type(IDC_JOB_NAME, "Photos").click(IDC_PRINTER_OK).click(IDC_SEND);
  std::optional<platform::PrintedPage> page;
  // Printing goes on after the click, so the file is read again and again until read gives a page.
  desk_.until([&] {
    page = platform::PrintedPage::read(computer().file("C:\\allinone\\AB12\\document-1-page-1.png"));
    return page.has_value();
  });
  EXPECT_THAT(spool("jobs"), testing::HasSubstr("Photos"));
  // The square in the place that it has on the glass.
  EXPECT_EQ(page->at(1700, 5000), 0xC82800u);
  // White above the square shows that the page is not simply filled with red.
  EXPECT_EQ(page->at(1700, 1700), 0xFFFFFFu);
}

}  // namespace
}  // namespace kiv
