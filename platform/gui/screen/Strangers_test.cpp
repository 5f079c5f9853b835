// What other accounts can do to those who look at windows, and to programs that have questions.

#include <gtest/gtest.h>
#include <winbase.h>

#include "platform/computer/Nonsense.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/gui/screen/Presence.h"
#include "platform/gui/screen/Seen.h"
#include "platform/sockets/Message.h"

namespace {

using platform::Computer;
using platform::Message;
using platform::MessageReader;
using platform::Program;
using platform::screen::isSomebodyPresent;
using platform::screen::Presence;
using platform::screen::Seen;

TEST_PROGRAM(visitor) {
  becomeOrdinaryUser();
  Presence visitor;
  puts("here");
  Sleep(INFINITE);
  return 0;
}

TEST(Strangers, AreNobodyToAsk) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  EXPECT_FALSE(isSomebodyPresent());
  Program visitor = Computer::own().start("visitor");
  visitor.waitForOutput("here");
  EXPECT_FALSE(isSomebodyPresent()) << "a stranger could let it wait for ever";
  Presence own;
  EXPECT_TRUE(isSomebodyPresent());
}

TEST(Strangers, ShowDamagedWindowsWithoutHarm) {
  Seen window;
  window.text = "Add Port";
  window.rows = {{"Usb 1", {1, 2, 3, 4}, 1}};
  window.children = {window, window};
  Message whole;
  Seen::write(whole, {window});
  MessageReader reader(whole.bytes());
  auto same = Seen::read(reader);
  ASSERT_EQ(same.size(), 1u);
  ASSERT_EQ(same[0].children.size(), 2u);
  EXPECT_EQ(same[0].children[1].rows[0].text, "Usb 1");

  for (int round = 0; round < 2000; ++round) {
    std::string damaged = whole.bytes();
    for (int i = 0; i < 3; ++i) damaged.replace(platform::dice(damaged.size() - 4), 4, platform::nonsense(1));
    MessageReader strange(damaged);
    Seen::read(strange);
  }
  // Each window in another one.
  std::string deep;
  for (int i = 0; i < 100'000; ++i) deep += std::string("\1\0\0\0", 4) + std::string(60, '\0');
  MessageReader strange(deep);
  Seen::read(strange);
}

}  // namespace
