#include "client/loader/KivClient.h"

#include <gmock/gmock.h>

#include "client/loader/RemoteHost.h"
#include "client/loader/recorder/Recorder.h"
#include "framework/Event.h"
#include "framework/Guarded.h"
#include "framework/Thread.h"
#include "platform/computer/Computer.h"

namespace kiv {
namespace {

using testing::ElementsAre;

/// The library gives the ids 4711, 4712 ... and notes who calls what.
class KivClientTest : public testing::Test, private RecorderPlayer {
protected:
  using Lines = std::vector<std::string>;

  KivClientTest() {
    platform::Computer::own().install("recorder.dll", "recorder.dll");
    module_ = LoadLibraryA("recorder.dll");
    setPlayer(this);
  }
  ~KivClientTest() override {
    setPlayer(nullptr);
    FreeLibrary(module_);
  }

  Lines called() {
    return calls_.change([](Lines& calls) { return std::exchange(calls, {}); });
  }

  /// What the test does within a call.
  std::function<LONG(const std::string& call)> part_ = [](const std::string&) { return ERROR_SUCCESS; };
  AlertCallback* onAlert_ = nullptr;

private:
  void setPlayer(RecorderPlayer* player) {
    reinterpret_cast<void (*)(RecorderPlayer*)>(GetProcAddress(module_, "RecorderPlay"))(player);
  }
  LONG play(const char* call, LONG clientId, DWORD handle, void* argument) override {
    std::string name(call + 3);
    if (name == "GetClientId") *static_cast<LONG*>(argument) = ++lastId_;
    if (name == "RegisterForAlertsPrinter") onAlert_ = reinterpret_cast<AlertCallback*>(argument);
    LONG code = part_(name);
    std::string line = name + (handle ? " " + std::to_string(clientId) + " " + std::to_string(handle) : "");
    calls_.change([&](Lines& calls) { calls.push_back(line); });
    return code;
  }

  HMODULE module_;
  LONG lastId_ = 4710;
  Guarded<Lines> calls_;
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
  part_ = [&](const std::string& call) {
    if (call == "WritePrinter") {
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
  ASSERT_EQ(client->registerForAlertsPrinter(DWORD{8193}, LONG{1}, onAlert), 0);

  Event alert;
  Thread deliverer([&](ThreadRun&) -> DWORD {
    alert.wait(10000);
    return static_cast<DWORD>(onAlert_(8193, nullptr, 0, 4711));
  });
  deliverer.start();
  part_ = [&](const std::string& call) {
    if (call == "ClosePrinter") alert.set();
    if (call == "Uninitialize") {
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

  part_ = [](const std::string& call) { return call == "Initialize" ? 21 : 0; };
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
