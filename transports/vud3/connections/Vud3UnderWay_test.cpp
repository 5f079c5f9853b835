#include "transports/vud3/connections/Vud3UnderWay.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(Vud3UnderWay, GivesBackWhatNeverArrivedInItsOrder) {
  Vud3UnderWay underWay;
  for (char block : {'a', 'b', 'c'}) underWay.add(Data(100'000, static_cast<unsigned char>(block)));
  underWay.add({});  // the write that finds the channel at its end
  underWay.lose(150'000);
  Data lost = underWay.takeLost();
  EXPECT_EQ(lost.size(), 150'000u);
  EXPECT_EQ(lost.data()[49'999], 'b');
  EXPECT_EQ(lost.data()[50'000], 'c');

  // The next channel has taken a part of it when that is lost, too.
  underWay.add(Data(lost.data(), 60'000));
  lost.consume(60'000, false);
  underWay.giveBack(lost);
  underWay.lose(20'000);
  underWay.lose(20'000);
  lost = underWay.takeLost();
  EXPECT_EQ(lost.size(), 110'000u);
  EXPECT_EQ(lost.data()[9'999], 'b');
  EXPECT_EQ(lost.data()[10'000], 'c');
}

}  // namespace
}  // namespace kiv
