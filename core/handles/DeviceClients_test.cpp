/*
 * Checks the counting of opens and the life of a job with no device behind it. Since begin drops
 * its own reference, a job that has ended stays in use only through references that the tests
 * hold. The expected codes are 1 for no open at all and 5 for a job in the way.
 */
#include "core/handles/DeviceClients.h"

#include <gtest/gtest.h>

namespace kiv {
namespace {

class DeviceClientsTest : public testing::Test {
protected:
  /// Begins a job that nobody is using any more.
  int begin(LONG clientId) {
    DeviceClients::JobUse job;
    return clients_.beginJob(clientId, job);
  }

  DeviceClients clients_;
};

TEST_F(DeviceClientsTest, OnlyTakesAwayOpensThatAreThere) {
  clients_.addOpen(7);
  clients_.addOpen(7);
  EXPECT_FALSE(clients_.removeOpen(9).hadOpen);
  EXPECT_TRUE(clients_.removeOpen(7).hadOpen);
  EXPECT_TRUE(clients_.removeOpen(7).hadOpen);
  EXPECT_FALSE(clients_.removeOpen(7).hadOpen);
}

TEST_F(DeviceClientsTest, LetsOneJobRunAtATime) {
  EXPECT_EQ(begin(7), 1);
  clients_.addOpen(7);
  EXPECT_EQ(begin(9), 0);
  EXPECT_EQ(begin(9), 5);
  EXPECT_EQ(begin(7), 5);
  EXPECT_FALSE(clients_.getJob(7));
  EXPECT_TRUE(clients_.getJob(9));
}

TEST_F(DeviceClientsTest, KeepsTheNextJobAwayFromLateCallsOfTheLast) {
  clients_.addOpen(7);
  EXPECT_EQ(begin(7), 0);
  auto write = clients_.getJob(7);
  clients_.endJob(clients_.getJob(7));
  EXPECT_FALSE(clients_.getJob(7));
  EXPECT_EQ(begin(9), 5);
  // Ending it again changes nothing; what lets the next job in is dropping the reference below.
  clients_.endJob(write);
  write = nullptr;
  EXPECT_EQ(begin(9), 0);
}

TEST_F(DeviceClientsTest, LeavesNoJobBehind) {
  for (LONG client : {7, 9, 9}) clients_.addOpen(client);
  EXPECT_EQ(begin(9), 0);
  // Client 9 has two opens, so its first close leaves the job alone.
  EXPECT_FALSE(clients_.removeOpen(9).job);
  auto ownerLeft = clients_.removeOpen(9).job;
  ASSERT_TRUE(ownerLeft);
  clients_.endJob(ownerLeft);
  ownerLeft = nullptr;

  EXPECT_EQ(begin(9), 0);  // a client may work on a device that somebody else has open
  // Client 7 does not own the job, but its close takes the last open of all.
  EXPECT_TRUE(clients_.removeOpen(7).job);
}

}  // namespace
}  // namespace kiv
