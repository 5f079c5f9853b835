#include "framework/threads/Event.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

TEST(Event, SetWithACodeWakesWithoutReportingIt) {
  Event event(false);
  event.set(1460);
  EXPECT_FALSE(event.wait(INFINITE));
  EXPECT_EQ(event.getCode(), 1460);
  event.set();
  EXPECT_TRUE(event.wait(INFINITE));

  event.set(5);
  event.set();
  EXPECT_FALSE(event.wait(INFINITE)) << "a plain set does not take the mark away";
  event.set(5);
  event.reset();
  EXPECT_FALSE(event.wait(1));
  event.set();
  EXPECT_TRUE(event.wait(INFINITE));
}

TEST(Event, IsSharedByItsName) {
  Event ours(true, false, "probe Finished Event", true);
  Event theirs(true, false, "probe Finished Event", true);
  theirs.set();
  EXPECT_TRUE(ours.wait(INFINITE));
  EXPECT_FALSE(Event(true, false, "another").wait(1));
}

}  // namespace
}  // namespace kiv
