#include "ui/status/PlayedHost.h"
#include "ui/status/resources/pages.h"

namespace kiv {
namespace {

struct MainWindow : PlayedHost {};

TEST_F(MainWindow, ShowsItsPages) {
  EXPECT_EQ(init(100).get(), 1);
  platform::DeskWindow window = desk.window("Vorn Printer Status - Office");
  for (int tab = IDC_HOME_TAB; tab <= IDC_ADVANCED_TAB; ++tab) {
    window.click(tab);
    keepPicture(window, "status-" + std::to_string(tab - IDC_HOME_TAB));
  }
}

}  // namespace
}  // namespace kiv
