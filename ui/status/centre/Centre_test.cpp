#include "ui/status/PlayedHost.h"

namespace kiv {
namespace {

struct Centre : PlayedHost {};

TEST_F(Centre, EndsWithItsLastWindow) {
  EXPECT_EQ(init(100).get(), 1);
  EXPECT_NE(GetModuleHandleA("vrkatsar.dll"), nullptr);
  desk.window(kMainWindow).close();
  EXPECT_EQ(asked(), "6");
  EXPECT_EQ(GetModuleHandleA("vrkatsar.dll"), nullptr);
}

}  // namespace
}  // namespace kiv
