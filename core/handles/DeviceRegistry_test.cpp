/*
 * Lets clients 7 and 9 open, use and close device 8193 on a simulated transport, which counts
 * connections, records what it hears and can be told to fail. The expected codes are 6 for no
 * device, 1 for a close without an open, and 5 for a job that is in the way or not the client's.
 */
#include "core/handles/DeviceRegistry.h"

#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

class DeviceRegistryTest : public CoreFixture {
protected:
  static int startJob(LONG clientId) { return printer(8193)->startJob(clientId, PrintJobInfo()); }
  static int write(LONG clientId, const std::string& text) {
    Data data(text);
    return printer(8193)->write(clientId, data);
  }
  // The tests expect the state that the device reports to be the number of its opens.
  static LONG countOpens() {
    LONG opens = 0;
    printer(8193)->getCurrentState(opens);
    return opens;
  }

  Printers& printers_ = Printers::getInstance();
};

TEST_F(DeviceRegistryTest, AnswersForDevicesThatAreNotThere) {
  EXPECT_EQ(startJob(7), 6);
  EXPECT_EQ(open(7, 8193), 6);
  EXPECT_EQ(close(7, 8193), 6);
  EXPECT_EQ(printers_.acquire(8193)->getDevice(), nullptr);
  DeviceRecords::getInstance().persistPrinter(device("NoFamily", 8193));
  // There is a record now, but no device comes of it, so the answer is the same as without one.
  EXPECT_EQ(open(7, 8193), 6);
  EXPECT_FALSE(printers_.contains(8193));
}

TEST_F(DeviceRegistryTest, SharesOneDeviceAmongItsClients) {
  addDevice();
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(9, 8193), 0);
  EXPECT_EQ(countOpens(), 3);
  EXPECT_EQ(sim_.countConnections(), 1);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(close(7, 8193), 0);
  // Client 7 has used up its two opens. Further closes must not take away the one of client 9.
  EXPECT_EQ(close(7, 8193), 1);
  EXPECT_EQ(close(7, 8193), 1);
  EXPECT_EQ(countOpens(), 1);
  EXPECT_TRUE(printers_.contains(8193));
  EXPECT_EQ(close(9, 8193), 0);
  EXPECT_FALSE(printers_.contains(8193));
  EXPECT_EQ(sim_.countConnections(), 0);
  EXPECT_EQ(startJob(9), 6);
}

TEST_F(DeviceRegistryTest, ForgetsAnOpenThatFailed) {
  addDevice();
  // The results are used up in turn: the first open fails with 170, the next succeeds. The failed
  // one must give its reference back.
  sim_.setResults("open", {170, 0});
  EXPECT_EQ(open(7, 8193), 170);
  EXPECT_FALSE(printers_.contains(8193));
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(DeviceRegistryTest, GivesAJobToOneClient) {
  addDevice();
  open(7, 8193);
  open(9, 8193);
  EXPECT_EQ(startJob(7), 0);
  EXPECT_EQ(startJob(7), 5);
  EXPECT_EQ(startJob(9), 5);
  EXPECT_EQ(write(9, "x"), 5);
  EXPECT_EQ(printer(8193)->endJob(9), 5);
  EXPECT_EQ(write(7, "A"), 0);
  // Client 7 leaves without ending its job, so the close has to end it; otherwise client 9 could
  // not start below.
  EXPECT_EQ(close(7, 8193), 0);
  // The 41 is the letter A in hexadecimal. The refused x of client 9 never got this far.
  EXPECT_EQ(sim_.heard(8193), Lines({"write 41", "flushPrintBufferVisitor"}));
  EXPECT_EQ(startJob(9), 0);
  EXPECT_EQ(close(7, 8193), 1);
  EXPECT_EQ(write(9, "B"), 0);
  EXPECT_EQ(printer(8193)->endJob(9), 0);
  EXPECT_EQ(close(9, 8193), 0);
}

TEST_F(DeviceRegistryTest, KeepsADeviceForCallsThatAreStillUnderWay) {
  addDevice();
  open(7, 8193);
  auto call = printer(8193);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_FALSE(printers_.contains(8193));
  // The closed device itself answers here; a handle object without a device would answer 6.
  EXPECT_EQ(call->cancelPrint(7), 1);
  EXPECT_EQ(open(9, 8193), 0);
  // The call still holds the old object, so the new open has to get that one and not a second.
  EXPECT_EQ(printer(8193), call);
  EXPECT_EQ(close(9, 8193), 0);
}

}  // namespace
}  // namespace kiv
