// Every account can make names below run/, also one that another's program needs.

#include <gtest/gtest.h>
#include <sys/socket.h>

#include <string>

#include "platform/computer/Squatter.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "platform/sockets/Conversation.h"

using platform::acceptFrom;
using platform::Computer;
using platform::Conversation;
using platform::listenAs;
using platform::Program;

namespace {

TEST_PROGRAM(squatter) {
  becomeOrdinaryUser();
  platform::squat(words[1], {"service", "service~65533"});
}

/// Serves one call under that name, and ends.
TEST_PROGRAM(server) {
  if (words[1] == "service~65533") becomeOrdinaryUser(kAnotherUser);
  if (Conversation::with(words[1]).isOpen()) return 1;
  const auto calls = listenAs(words[1]);
  puts("ready");
  Conversation caller = acceptFrom(calls);
  return caller.send(caller.receive().value_or("")) ? 0 : 2;
}

TEST_PROGRAM(client) {
  if (words[1] == "service~65533") becomeOrdinaryUser(kAnotherUser);
  auto server = Conversation::with(words[1]);
  return server.send("hello") && server.receive() == "hello" ? 0 : 1;
}

class Strangers : public testing::TestWithParam<const char*> {};

/// An administrator's name, and another ordinary user's, who cannot take away what lies there.
TEST_P(Strangers, TakeNamesInVain) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  Computer computer;
  Program squatter = computer.start(std::string("squatter ") + GetParam());
  squatter.waitForOutput("there");
  for (const std::string name : {"service", "service~65533"}) {
    EXPECT_EQ(computer.start("client " + name).wait(), 1u) << "there is nobody yet";
    Program server = computer.start("server " + name);
    server.waitForOutput("ready");
    EXPECT_EQ(computer.start("client " + name).wait(), 0u) << name;
    EXPECT_EQ(server.wait(), 0u) << name;
  }
}

/// On another computer its own administrator counts, who may be nobody here.
TEST(OtherComputers, HaveAdministratorsOfTheirOwn) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  for (const bool isHis : {false, true}) {
    Computer other;
    const uid_t owner = isHis ? kAnotherUser : 0;
    ASSERT_EQ(chown(other.root().c_str(), owner, owner), 0);
    Program server = other.start("server service~65533");
    server.waitForOutput("ready");
    const platform::SocketFolder folder("", other.root());
    EXPECT_EQ(bool{folder.connect("service~65533", SOCK_STREAM)}, isHis);
  }
}

INSTANTIATE_TEST_SUITE_P(With, Strangers, testing::ValuesIn(platform::kObstacles),
                         [](auto& obstacle) { return std::string(obstacle.param); });

}  // namespace
