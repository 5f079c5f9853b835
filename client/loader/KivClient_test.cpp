#include "client/loader/KivClient.h"

#include "client/loader/RemoteHost.h"
#include "client/loader/recorder/RecorderFixture.h"
#include "framework/threads/Event.h"
#include "framework/threads/Thread.h"

namespace kiv {
namespace {

using testing::ElementsAre;

class KivClientTest : public RecorderFixture {
protected:
  KivClientTest() : RecorderFixture("recorder.dll") {}
};

TEST_F(KivClientTest, TakesTheLibraryForAsLongAsItIsNeeded) {
  KivClient client("recorder.dll", "", false);
  EXPECT_EQ(client.openScanner(DWORD{5}), 127);
  EXPECT_THAT(called(), ElementsAre("Initialize", "GetClientId", "Uninitialize"));

  EXPECT_EQ(client.openPrinter(DWORD{8193}), 0);
  EXPECT_EQ(client.openPrinter(DWORD{8193}), 0);
  for (int expected : {0, 0, 1}) EXPECT_EQ(client.closePrinter(DWORD{8193}), expected);
  EXPECT_THAT(called(),
              ElementsAre("Initialize", "GetClientId", "OpenPrinter 4712 8193", "OpenPrinter 4712 8193",
                          "ClosePrinter 4712 8193", "ClosePrinter 4712 8193", "Uninitialize"));
  EXPECT_EQ(client.cancelJobPrinter(DWORD{8193}), 1);
  EXPECT_THAT(called(), ElementsAre());
}

TEST_F(KivClientTest, KeepsTheLibraryUnderACallThatRuns) {
  KivClient client("recorder.dll", "", false);
  ASSERT_EQ(client.openPrinter(DWORD{8193}), 0);
  Event writing, closed;
  part_ = [&](const RecordedCall& call) {
    if (call.name == std::string("KivWritePrinter")) {
      writing.set();
      closed.wait(10000);
    }
    return ERROR_SUCCESS;
  };
  Thread writer([&](ThreadRun&) -> DWORD {
    LONG written;
    return static_cast<DWORD>(client.writePrinter(8193, nullptr, 1, &written));
  });
  writer.start();
  ASSERT_TRUE(writing.wait(10000));
  EXPECT_EQ(client.closePrinter(DWORD{8193}), 0);
  closed.set();
  ASSERT_TRUE(writer.join(10000));
  Lines lines = called();
  EXPECT_THAT(Lines(lines.end() - 3, lines.end()),
              ElementsAre("ClosePrinter 4711 8193", "WritePrinter 4711 8193", "Uninitialize"));
}

/// A call that has waited for the printer itself is not followed by another wait.
TEST_F(KivClientTest, AsksAFullPrinterEveryTwoSeconds) {
  KivClient client("recorder.dll", "", false);
  ASSERT_EQ(client.openPrinter(DWORD{8193}), 0);
  platform::Computer::own().setClockSpeed(20);
  for (int waited : {0, 1500, 10'000}) {
    part_ = [waited](const RecordedCall&) {
      platform::Computer::own().jumpClock(std::chrono::milliseconds(waited));
      return ERROR_INSUFFICIENT_BUFFER;
    };
    const DWORD start = GetTickCount();
    LONG written;
    EXPECT_EQ(client.writePrinter(8193, nullptr, 1, &written), 122);
    EXPECT_GE(GetTickCount() - start, 2000u) << waited;
    if (waited > 2000) {
      EXPECT_LT(GetTickCount() - start, waited + 2000u);
    }
  }
  platform::Computer::own().setClockSpeed(1);
}

/// The library's end waits for the thread that delivers alerts; an alert that comes with the last close asks for
/// something.
TEST_F(KivClientTest, StaysWhileAlertsMayComeAndGoesWithTheObject) {
  static KivClient* client;
  auto object = std::make_unique<KivClient>("recorder.dll", "", false);
  client = object.get();
  ASSERT_EQ(client->openPrinter(DWORD{8193}), 0);
  AlertCallback* onAlert = [](DWORD handle, const BYTE*, DWORD, LONG) {
    char text[9];
    LONG length;
    return client->getStringPrinter(handle, "Device", text, LONG{sizeof text}, &length);
  };
  AlertCallback* registered = nullptr;
  part_ = [&](const RecordedCall& call) {
    if (call.callback) registered = reinterpret_cast<AlertCallback*>(call.callback);
    return ERROR_SUCCESS;
  };
  ASSERT_EQ(client->registerForAlertsPrinter(DWORD{8193}, LONG{1}, onAlert), 0);

  Event alert;
  Thread deliverer([&](ThreadRun&) -> DWORD {
    alert.wait(10000);
    return static_cast<DWORD>(registered(8193, nullptr, 0, 4711));
  });
  deliverer.start();
  part_ = [&](const RecordedCall& call) {
    std::string name(call.name);
    if (name == "KivClosePrinter") alert.set();
    if (name == "KivUninitialize") {
      EXPECT_TRUE(deliverer.join(10000));
    }
    return ERROR_SUCCESS;
  };
  EXPECT_EQ(client->closePrinter(DWORD{8193}), 0);
  EXPECT_TRUE(deliverer.join(10000));
  EXPECT_THAT(called(), testing::Not(testing::Contains("Uninitialize")));
  object.reset();
  EXPECT_THAT(called(), ElementsAre("Uninitialize"));
}

TEST_F(KivClientTest, TellsWhyThereIsNoLibrary) {
  KivClient none("nothing.dll", "", false);
  EXPECT_EQ(none.openPrinter(DWORD{8193}), 126);
  EXPECT_EQ(none.initialize(), 126);
  EXPECT_EQ(none.install(), 126);

  part_ = [](const RecordedCall& call) { return call.name == std::string("KivInitialize") ? 21 : 0; };
  KivClient refused("recorder.dll", "", false);
  SetLastError(0);
  EXPECT_EQ(refused.initialize(), 21);
  EXPECT_EQ(refused.resume(), 126);
}

TEST(RemoteHost, KnowsTheOwnComputerByItsName) {
  char name[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof name;
  ASSERT_TRUE(GetComputerNameA(name, &size));
  EXPECT_EQ(checkRemoteHost(""), 0);
  EXPECT_EQ(checkRemoteHost(name), 0);
  EXPECT_EQ(checkRemoteHost(std::string("\\\\") + name), 0);
  EXPECT_EQ(checkRemoteHost("NOHOST"), 67);
}

}  // namespace
}  // namespace kiv
