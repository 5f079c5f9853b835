/*
 * Has expectTidyDialogs go through the seven page templates in vrkatsar.dll, once tsar.dll is
 * installed under that name.
 */
#include "tests/kit/expectTidyDialogs.h"

#include "ui/status/resources/pages.h"

namespace kiv {

TEST(Templates, OfPagesAreTidy) {
  platform::Computer::own().install("tsar.dll", "vrkatsar.dll");
  expectTidyDialogs(
      "vrkatsar.dll", {},
      {IDD_HOME, IDD_FEATURES, IDD_TROUBLE, IDD_TANK_PAGE, IDD_CARTRIDGE_PAGE, IDD_CONTACT, IDD_ADVANCED});
}

}  // namespace kiv
