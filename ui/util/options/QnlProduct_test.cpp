#include "ui/util/options/QnlProduct.h"

#include <gtest/gtest.h>

#include "ui/util/options/PlayedOptions.h"

namespace kiv {
namespace {

TEST(Options, AreThere) {
  const auto options = PlayedOptions().load();
  QnlProduct product;
  EXPECT_EQ(product.getText("IDO_MODEL"), "X100 Series");
  EXPECT_EQ(product.getNumber("IDO_DEFAULT_COLORCART"), 80u);
}

}  // namespace
}  // namespace kiv
