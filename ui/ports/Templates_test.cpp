/*
 * Runs the kit's check over the library's dialog templates, with 1041 given apart.
 */
#include "tests/kit/LaserStory.h"
#include "tests/kit/expectTidyDialogs.h"

namespace kiv {
namespace {

TEST_F(LaserStory, DialogsAreTidy) {
  expectTidyDialogs("qm__ruzi.dll", {1040, 1103, 1104, 1105, 1106, 1130, 1131}, {1041});
}

}  // namespace
}  // namespace kiv
