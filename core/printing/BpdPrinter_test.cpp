#include "core/printing/BpdPrinter.h"

#include <gmock/gmock.h>

#include "core/standin/PrinterFixture.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

constexpr char kNpaMode[] = "startNpaModeVisitor a5 00 10 80 4e 50 41 20 4d 4f 44 45 20 45 4e 41 42 4c 45";
constexpr char kPanelAlert[] = "a5 00 05 50 f0 e1 00 00";

std::string header(const std::string& jobName, const std::string& npaSupported,
                   const std::string& queueNumber = "", const std::string& trueEndOfJob = "0") {
  return "jobHeaderVisitor <HostName>host</HostName><JobName>" + jobName + "</JobName><NpaSupported>" +
         npaSupported + "</NpaSupported><QueueName>queue</QueueName><QueueNumber>" + queueNumber +
         "</QueueNumber><SpoolerJobId>12</SpoolerJobId><TrueEndOfJob>" + trueEndOfJob +
         "</TrueEndOfJob><UserName>user</UserName>";
}

std::string show(const std::string& bytes) {
  return showBytes(reinterpret_cast<const BYTE*>(bytes.data()), bytes.size());
}

class BpdPrinterTest : public PrinterFixture {
protected:
  BpdPrinterTest() : PrinterFixture("BpdPrinter") {}

  /// The printer does not understand NPA.
  void forgetNpa() {
    sim_.onCall([](StandInCall& call) {
      if (std::string_view(call.what) == "getNpaModeVisitor") std::fill_n(call.bytes, call.size, BYTE{0});
    });
  }
};

TEST_F(BpdPrinterTest, NamesAJobForClientsWhoListen) {
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre("getNpaModeVisitor ff ff ff ff", kNpaMode, visited("a5 00 03 50 01 00")));
  EXPECT_EQ(registerForAlerts(7, 0x80000), 0);
  EXPECT_EQ(printer(8193)->setString(7, property::kQueueNumber, "3"), 0);
  EXPECT_EQ(printer(8193)->setLong(7, property::kTrueEndOfJob, 1), 0);
  sim_.heard(8193);

  EXPECT_EQ(start(7), 0);
  EXPECT_THAT(sim_.heard(8193), ElementsAre("setNpaWrapModeVisitor 01 00 00 00", kNpaMode,
                                            header("job", "1", "3", "1"), visited(kStart)));
  const std::string data = show("\x1B%-12345X@PJL\n@PJL LJOBINFO ACCOUNTNUMBER = \"12345\"\n");
  const std::string name = "HT:host;UR:user;SC:TCP 9400;JN:job;QU:queue;AN:12345;";
  EXPECT_EQ(write(7, data), 0);
  EXPECT_EQ(write(7, data), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre("namePrintJobVisitor a5 00 3c 50 e0 02 00 07 36 " + show(name + '\0'),
                          "write " + data, "write " + data));
  std::string reply;
  EXPECT_EQ(exchange("a5 00 03 50 02 00", reply), 0);
  EXPECT_EQ(reply, "a5 00 03 40 02 00");
  EXPECT_TRUE(sim_.say(8193, kPanelAlert));
  EXPECT_THAT(told(), ElementsAre(std::string("7: ") + kPanelAlert));
  sim_.heard(8193);

  EXPECT_EQ(end(7), 0);
  EXPECT_THAT(sim_.heard(8193), ElementsAre(visited(kEnd), kNpaMode));
  EXPECT_EQ(close(7, 8193), 0);  // with its registration
  EXPECT_EQ(sim_.countConnections(), 0);
}

TEST_F(BpdPrinterTest, SendsNoCommandsInAJobWhenNobodyListens) {
  EXPECT_EQ(open(7, 8193), 0);
  sim_.heard(8193);
  EXPECT_EQ(start(7, "a < b"), 0);
  EXPECT_EQ(write(7, "01 02"), 0);
  std::string reply;
  EXPECT_EQ(exchange("a5 00 03 50 02 00", reply), 1);
  EXPECT_EQ(end(7), 0);
  EXPECT_THAT(sim_.heard(8193), ElementsAre("setNpaWrapModeVisitor 00 00 00 00", kNpaMode,
                                            header("a _ b", "1"), "write 01 02"));
  EXPECT_EQ(exchange("a5 00 03 50 02 00", reply), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(BpdPrinterTest, PrintsWithoutNpa) {
  forgetNpa();
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(registerForAlerts(7, 0x80000), 1);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, "01 02"), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_THAT(sim_.heard(8193),
              ElementsAre("getNpaModeVisitor ff ff ff ff", "setNonNpaPrinterVisitor 00 00 00 00",
                          header("job", "0"), "write 01 02"));
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(BpdPrinterTest, PrintsOnTransportsThatKnowNoJobs) {
  for (const char* unknown :
       {"setNpaWrapModeVisitor", "startNpaModeVisitor", "jobHeaderVisitor", "namePrintJobVisitor"})
    sim_.setResults(unknown, {1});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, "01 02"), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(BpdPrinterTest, GoesOnAfterAnError) {
  sim_.setResults("write", {31, 33, 0, 31, 0});
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(listen(7), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, "01"), 31);
  EXPECT_EQ(state(), 3);
  EXPECT_EQ(write(7, "01"), 33);
  EXPECT_EQ(write(7, "01"), 0);
  EXPECT_EQ(printer(8193)->cancelPrint(7), 0);  // does nothing
  EXPECT_THAT(told(), ElementsAre("2"));

  EXPECT_EQ(write(7, "02"), 31);
  EXPECT_EQ(printer(8193)->cancelPrint(7), 0);
  sim_.heard(8193);
  EXPECT_EQ(write(7, "02"), 1);
  EXPECT_EQ(start(7), 5);
  EXPECT_THAT(sim_.heard(8193), IsEmpty());
  EXPECT_EQ(end(7), 0);
  std::string reply;
  EXPECT_EQ(exchange("a5 00 03 50 02 00", reply), 0);
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(write(7, "03"), 0);
  EXPECT_EQ(end(7), 0);
  EXPECT_TRUE(sim_.notify(8193, 1, 77));
  EXPECT_THAT(told(), ElementsAre("2", "77"));
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(BpdPrinterTest, EndsTheJobOfAClientWhoLeaves) {
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(open(9, 8193), 0);
  for (int writeResult : {0, 31}) {
    sim_.setResults("write", {writeResult});
    EXPECT_EQ(start(7), 0);
    EXPECT_EQ(write(7, "01"), writeResult);
    EXPECT_EQ(close(7, 8193), 0);
    EXPECT_EQ(start(9), 0);
    EXPECT_EQ(end(9), 0);
    EXPECT_EQ(open(7, 8193), 0);
  }
  EXPECT_EQ(start(7), 0);
  EXPECT_EQ(close(9, 8193), 0);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(sim_.countConnections(), 0);
}

TEST_F(BpdPrinterTest, StaysAsItWasWhenAStartFails) {
  sim_.setResults("getNpaModeVisitor", {31, 0});
  EXPECT_EQ(open(7, 8193), 31);
  EXPECT_EQ(sim_.countConnections(), 0);
  EXPECT_EQ(open(7, 8193), 0);
  EXPECT_EQ(registerForAlerts(7, 0x80000), 0);
  sim_.answer(kStart, {"a5 00 06 d0 05 00 00 00 00"});
  EXPECT_EQ(start(7), 0);  // the first answer is taken
  EXPECT_EQ(end(7), 0);
  EXPECT_EQ(start(7), 22);
  EXPECT_EQ(write(7, "01"), 5);
  std::string reply;
  EXPECT_EQ(exchange("a5 00 03 50 02 00", reply), 0);
  EXPECT_EQ(close(7, 8193), 0);
}

TEST_F(BpdPrinterTest, LooksForAPrinterThatNobodyHasSeen) {
  const std::string found = device("BpdPrinter", 8194);
  auto unverified = [&](int value) {
    return found + "<Unverified>" + std::to_string(value) + "</Unverified>";
  };
  EXPECT_EQ(DeviceRecords::getInstance().persistPrinter(unverified(1)), 0);
  EXPECT_EQ(open(7, 8194), 1);
  EXPECT_THAT(sim_.searched(), Contains(StartsWith("discoverSpecific ")));
  EXPECT_THAT(sim_.heard(8194), IsEmpty());

  sim_.findDevice(found);
  EXPECT_EQ(open(7, 8194), 0);
  EXPECT_EQ(close(7, 8194), 0);
  EXPECT_EQ(sim_.searched().size(), 1u);
  EXPECT_EQ(open(7, 8194), 0);
  EXPECT_THAT(sim_.searched(), IsEmpty());
  EXPECT_EQ(close(7, 8194), 0);
}

TEST_F(BpdPrinterTest, FindsTheAccount) {
  const std::string marker = "\n@PJL LJOBINFO ACCOUNTNUMBER = ";
  const struct {
    std::string data, account;
    int code = 0;
  } kCases[] = {
      {marker + "\"12345\"\n", "12345"},
      {marker + "\"123", "123"},
      {marker + "\"\"", ""},
      {marker + "\"123456789012345678901234567890\"", "123456789012345678901"},
      {std::string(500, ' ') + marker + "\"1\"", "1"},
      {std::string(501, ' ') + marker + "\"1\"", "", 1168},
      {marker + "\"", ""},
      {marker, "", 1168},
      {marker.substr(1) + "\"1\"", "", 1168},
      {"", "", 1168},
  };
  BpdPrinter printer;
  for (auto& each : kCases) {
    std::string account;
    EXPECT_EQ(printer.getAccountNumber(Data(each.data), account), each.code) << each.data;
    EXPECT_EQ(account, each.account);
  }
  EXPECT_EQ(get("JobAccountMarker"), 500u);
}

/// One client prints while others come, ask, listen and leave without a word.
TEST_F(BpdPrinterTest, ServesManyClientsAtOnce) {
  EXPECT_EQ(open(7, 8193), 0);
  std::vector<std::unique_ptr<Thread>> others;
  for (LONG client : {8, 9}) {
    others.push_back(std::make_unique<Thread>([client, this](ThreadRun&) -> DWORD {
      for (int round = 0; round < 20; ++round) {
        EXPECT_EQ(open(client, 8193), 0);
        registerForAlerts(client, 0x80000);
        sim_.sayAndGoOn(8193, kPanelAlert);
        std::string reply;
        exchange("a5 00 03 50 02 00", reply);
        if (round % 2) printer(8193)->unregisterForAlerts(client);
        EXPECT_EQ(close(client, 8193), 0);
      }
      return 0;
    }));
    others.back()->start();
  }
  for (int job = 0; job < 20; ++job) {
    EXPECT_EQ(start(7), 0);
    EXPECT_EQ(write(7, "01 02"), 0);
    EXPECT_EQ(end(7), 0);
  }
  for (auto& other : others) other->join(INFINITE);
  EXPECT_EQ(close(7, 8193), 0);
  EXPECT_EQ(sim_.countConnections(), 0);
}

}  // namespace
}  // namespace kiv
