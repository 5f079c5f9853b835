/*
 * Misuses the simulated transport step by step and compares its complaints word for word. Each
 * look at the complaints expects just those made since the look before, so the order of the steps
 * matters.
 */
#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

using StandInTest = CoreFixture;

// A stand-in that bears everything would prove nothing.
TEST_F(StandInTest, NoticesWhatATransportDoesNotBear) {
  const std::string text = device(PlainPrinter::kName, 8193);
  ConnectionManager& manager = Transports::getInstance().getConnectionManager(text);
  PrintAdapter owner, other;
  Data data("x");

  Connectable* connection = manager.doGet(&owner, text, "print");
  EXPECT_EQ(manager.doGet(&owner, text, "bidi"), connection);
  EXPECT_EQ(sim_.complaints(), Lines());
  manager.doGet(&other, text, "bidi");
  EXPECT_EQ(sim_.complaints(), Lines({"the connection of 8193 still belongs to an earlier device"}));
  connection->open();
  // There were three gets, two for owner and one for other, so the third release ends the
  // connection, which is still open.
  for (int user = 0; user < 3; ++user) manager.doRelease(connection);
  EXPECT_EQ(sim_.complaints(), Lines({"the connection of 8193 was given back while it was open"}));
  // The connection has ended, so each of these three calls adds one complaint; release() is
  // reported as a close.
  connection->doWrite(data);
  connection->release();
  manager.doRelease(connection);
  EXPECT_EQ(sim_.complaints(), Lines({"the connection of 8193 was used after its end: write",
                                      "the connection of 8193 was used after its end: close",
                                      "a connection was given back after its end"}));

  VisitorManager& visitors = Transports::getInstance().getVisitorManager(text);
  Visitor* visitor = visitors.doGet("openHidVisitor");
  visitors.doRelease(visitor);
  visitors.doRelease(visitor);
  EXPECT_EQ(sim_.complaints(), Lines({"a visitor was given back twice"}));
}

}  // namespace
}  // namespace kiv
