// Devices that go while somebody is still busy with them. The sanitizers are the judges.

#include "core/standin/CoreFixture.h"

namespace kiv {
namespace {

const int kRounds = getenv("TEST_LONG") ? 20000 : 1000;

class LifetimeTest : public CoreFixture {
protected:
  LifetimeTest() { addDevice(); }
  /// The last one to leave deletes a device, and that may be a thread nobody waits for.
  ~LifetimeTest() override {
    while (PlainPrinter::countAlive() > 0) Sleep(1);
  }
};

TEST_F(LifetimeTest, ClientsCallWhileOthersClose) {
  auto isExpected = [](int code) { return code == 0 || code == 1 || code == 5 || code == 6; };
  Thread jobs([&](ThreadRun& run) -> DWORD {
    while (!run.isStopping()) {
      Data data("some print data"), reply;
      EXPECT_PRED1(isExpected, printer(8193)->startJob(7, PrintJobInfo()));
      EXPECT_PRED1(isExpected, printer(8193)->write(7, data));
      EXPECT_PRED1(isExpected, printer(8193)->endJob(7));
    }
    return 0;
  });
  Thread other([&](ThreadRun& run) -> DWORD {
    while (!run.isStopping()) {
      if (open(9, 8193) != 0) ADD_FAILURE();
      EXPECT_EQ(close(9, 8193), 0);
    }
    return 0;
  });
  jobs.start();
  other.start();
  for (int round = 0; round < kRounds; ++round) {
    EXPECT_EQ(open(7, 8193), 0);
    EXPECT_EQ(close(7, 8193), 0);
  }
  jobs.stop(INFINITE);
  other.stop(INFINITE);
}

/// A start has been let in, and its thread is put to sleep before it has reached the printer.
struct LateStart : PlainPrinter {
  int doStartJob(const PrintJobInfo& job) override {
    isUnderWay.set();
    mayGoOn.wait(INFINITE);
    return PlainPrinter::doStartJob(job);
  }
  int doClose() override {
    EXPECT_TRUE(mayGoOn.wait(0)) << "the job would begin in the middle of the close";
    EXPECT_EQ(doEndJob(), 1) << "the job had not been ended";
    return PlainPrinter::doClose();
  }

  Event isUnderWay, mayGoOn;
};

TEST_F(LifetimeTest, ACloseOvertakesAStart) {
  ASSERT_EQ(open(9, 8193), 0);  // which loads the transport
  auto device = std::make_shared<LateStart>();
  device->setProperties(printer(8193)->getDevice()->getProperties());
  ASSERT_EQ(close(9, 8193), 0);
  PrinterHandle handle(device);
  ASSERT_EQ(handle.open(7), 0);
  Thread start([&](ThreadRun&) -> DWORD { return handle.startJob(7, PrintJobInfo()); });
  start.start();
  device->isUnderWay.wait(INFINITE);
  bool hadOpen = false;
  EXPECT_EQ(handle.close(7, hadOpen), 0);
  device->mayGoOn.set();
  start.stop(INFINITE);

  LONG opens = -1;
  handle.getCurrentState(opens);
  EXPECT_EQ(opens, 0);
  ASSERT_EQ(handle.open(9), 0);
  EXPECT_EQ(handle.startJob(9, PrintJobInfo()), 0);
  EXPECT_EQ(handle.close(9, hadOpen), 0);
}

/// A client that closes the printer while it is being told something, and does not answer before.
struct Client {
  static int onAlert(DWORD, const BYTE*, DWORD, LONG clientId) {
    Client& client = *current;
    EXPECT_EQ(clientId, 7);
    client.isTold.set();
    client.hasClosed.wait(INFINITE);
    ++client.alerts;
    client.hasLeft.set();
    return 0;
  }

  static inline Client* current;
  Event isTold, hasClosed, hasLeft;
  int alerts = 0;
};

TEST_F(LifetimeTest, AClientClosesInTheMiddleOfADelivery) {
  sim_.setPatience(0);
  for (int round = 0; round < kRounds; ++round) {
    Client client;
    Client::current = &client;
    ASSERT_EQ(open(7, 8193), 0);
    ASSERT_EQ(printer(8193)->registerForAlerts({7, 1, Client::onAlert}), 0);
    ASSERT_TRUE(sim_.sayAndGoOn(8193, "a5 00 05 50 f0 e1 00 00"));
    ASSERT_TRUE(sim_.sayAndGoOn(8193, "a5 00 05 50 f0 e1 00 00"));
    client.isTold.wait(INFINITE);
    EXPECT_EQ(close(7, 8193), 0);
    EXPECT_FALSE(sim_.sayAndGoOn(8193, "a5 00 05 50 f0 e1 00 00"));
    if (round % 2) {  // the next device is there before the last one has gone
      EXPECT_EQ(open(9, 8193), 0);
      EXPECT_EQ(close(9, 8193), 0);
    }
    client.hasClosed.set();
    client.hasLeft.wait(INFINITE);
    EXPECT_EQ(client.alerts, 1);
  }
}

// It is long, and the wait ends a little later each time: so the task is often over while it takes the reply.
TEST_F(LifetimeTest, AReplyComesWhenTheWaitIsOver) {
  ASSERT_EQ(open(7, 8193), 0);
  sim_.answer("a5 00 03 50 01 00", {"a5 00 03 50 01 00 300000 * 00"});
  int calls = 0;
  sim_.onCall([&](StandInCall& call) {
    call.waits = false;
    call.status = ERROR_TIMEOUT;
    for (std::atomic<int> wait = ++calls % 100 * 1000; wait > 0; --wait) continue;  // up to some 500 us
  });
  for (int round = 0; round < kRounds; ++round) {
    Data request(parseBytes("a5 00 03 50 01 00")), reply;
    EXPECT_EQ(printer(8193)->exchangeNpa(7, request, reply), static_cast<int>(ERROR_TIMEOUT));
  }
  EXPECT_EQ(close(7, 8193), 0);
}

}  // namespace
}  // namespace kiv
