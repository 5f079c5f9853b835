// Programs share a device through the host, which comes and goes.

#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "platform/computer/TestProgram.h"
#include "tests/kit/ClientStory.h"

namespace kiv {
namespace {

using testing::Contains;

/// Twenty jobs of another program are watched by one that opens and closes the printer for every event.
TEST_PROGRAM(watcher) {
  static const Caller call;
  static LONG id;
  NotificationCallback* onNotification = [](DWORD handle, DWORD, DWORD event, const BYTE* data, DWORD size,
                                            LONG) {
    LONG opened = call(api::KivOpenPrinter(), id, handle), closed = call(api::KivClosePrinter(), id, handle);
    printf("%u", event);
    if (size) printf(":%u", data[0] | data[1] << 8);
    puts(opened || closed ? " FAILED" : "");
    return 0;
  };
  if (call(api::KivInitialize()) || call(api::KivGetClientId(), &id, nullptr) ||
      call(api::KivOpenPrinter(), id, 8193) ||
      call(api::KivRegisterForNotificationsPrinter(), id, 8193, 1, onNotification))
    return 1;
  puts("watches");
  Sleep(INFINITE);
  return 0;
}

TEST_F(ClientStory, MayCallBackForEveryEvent) {
  start();
  platform::Program watcher = computer().start("watcher");
  watcher.waitForOutput("watches");
  std::string expected = "watches\n";
  for (DWORD job = 1; job <= 20; ++job) {
    ASSERT_EQ(call_.print(id_, job, kLetter), 0) << job;
    expected += "4\n1\n5\n6\n8:" + std::to_string(job) + "\n3\n";
  }
  watcher.waitForOutput("8:20\n3\n");
  EXPECT_EQ(watcher.output(), expected);
  end();
}

TEST_F(ClientStory, AreToldWhenAPanelIsOpened) {
  static Guarded<std::vector<DWORD>> told;
  static Event toldOne;
  start();
  NotificationCallback* onNotification = [](DWORD handle, DWORD category, DWORD event, const BYTE*,
                                            DWORD size, LONG) {
    told.change([&](auto& values) { values = {handle, category, event, size}; });
    toldOne.set();
    return 0;
  };
  ASSERT_EQ(call_(api::KivRegisterForNotificationsHid(), id_, 8393, onNotification), 0);
  ASSERT_EQ(call_(api::KivOpenHid(), id_, 8393), 0);
  EXPECT_TRUE(toldOne.wait(10000));
  EXPECT_THAT(told.get(), testing::ElementsAre(8393u, 2u, 1u, 0u));
  EXPECT_EQ(call_(api::KivCloseHid(), id_, 8393), 0);
  end();
}

TEST_F(ClientStory, GetANewHostWhenTheirsHasDied) {
  log("ComClient", 8);
  start();
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  killHost();
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 1722);
  EXPECT_THAT(readLog(), Contains("KivOpenPrinterRunnable() COM error = 0x800706ba"));
  DWORD before = GetTickCount();
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
  EXPECT_GE(GetTickCount() - before, 1000u);
  std::vector<std::string> lines = readLog();
  EXPECT_EQ(
      std::count(lines.begin(), lines.end(), "KivGetClientIdRunnable() releasing COM server error=800706ba"),
      1);

  // Another computer is named, and ours goes on with the job.
  uint32_t host = getHost();
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  ASSERT_EQ(call_(api::KivStartJobPrinter(), id_, 8193, 1, "Office", "PC", "doc", "ann"), 0);
  LONG other = 5;
  EXPECT_EQ(call_(api::KivGetClientId(), &other, "NOHOST"), static_cast<LONG>(0x800706BA));
  EXPECT_EQ(other, 0);
  EXPECT_EQ(getHost(), host);
  LONG written = 0;
  EXPECT_EQ(call_(api::KivWritePrinter(), id_, 8193, reinterpret_cast<const BYTE*>(kLetter.data()),
                  static_cast<LONG>(kLetter.size()), &written),
            0);
  EXPECT_EQ(call_(api::KivEndJobPrinter(), id_, 8193), 0);
  EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  EXPECT_EQ(getDocument(1), kLetter);
  end();
}

/// Most lines are made alike from the list of calls; these are not.
TEST_F(ClientStory, LeaveTheTracesThatPeopleKnow) {
  log("ComClient", 2);
  start();
  LONG state = 255;
  AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE*, DWORD) { return 0; };
  call_(api::KivValidatePortName(), 5, "Hall");
  call_(api::KivGetCurrentStateHid(), 5, 8393, &state);
  call_(api::KivGetCurrentStateScanner(), 5, 8593, &state);
  call_(api::KivRegisterForAsyncDataScanner(), 5, 8593, 4096, onData);
  call_(api::KivSetStringPrinter(), 5, 0, "key", "value", 0);
  EXPECT_THAT(readLog(),
              testing::IsSupersetOf({"-KivValidataPortNamer() clientId=5 rc=1",
                                     "-KivGetCurrentStateHid(8393) clientId=5 rc=1 state=0xff",
                                     "-KivGetCurrentStateScanner(8593) clientId=5",
                                     "-KivRegisterForAsyncDataScanner(8593) clientId=5 rc=1 mask=4096",
                                     "-KivSetStringPrinter(0) clientId=5 rc=87"}));
  end();
}

TEST_PROGRAM(halfway) {
  const Caller call;
  LONG id = 0, written = 0;
  std::vector<BYTE> data(200000, 'x');
  if (call.start(id) || call(api::KivOpenPrinter(), id, 8193) ||
      call(api::KivStartJobPrinter(), id, 8193, 1, "Office", "PC", "half", "ann") ||
      call(api::KivWritePrinter(), id, 8193, data.data(), 200000, &written))
    return 1;
  puts("has written");
  Sleep(INFINITE);
  return 0;
}

TEST_F(ClientStory, GetThePrinterOfOneWhoDiesInHisJob) {
  start();
  platform::Program other = computer().start("halfway");
  other.waitForOutput("has written");
  EXPECT_EQ(call_.print(id_, 2, kLetter), 5);
  other.kill();
  LONG code = 5;
  for (int look = 0; look < 300 && (code = call_.print(id_, 2, kLetter)) == 5; ++look) Sleep(100);
  EXPECT_EQ(code, 0);
  EXPECT_GE(getDocument(1).size(), 131072u);
  EXPECT_EQ(getDocument(2), kLetter);
  end();
}

class ClientStoryOn98 : public ClientStory {};

/// Opens the printer, and is killed with it.
TEST_PROGRAM(last) {
  const Caller call;
  LONG id = 0;
  if (call.start(id) || call(api::KivOpenPrinter(), id, 8193)) return 1;
  printf("clientId=%d has it\n", id);
  Sleep(INFINITE);
  return 0;
}

/// Whether a process has the file in its memory.
bool isMapped(uint32_t process, const std::string& name) {
  std::ifstream maps("/proc/" + std::to_string(process) + "/maps");
  return std::string(std::istreambuf_iterator<char>(maps), {}).find(name) != std::string::npos;
}

TEST_F(ClientStoryOn98, LeaveAHostThatRestsAndThenEnds) {
  log("COMServer", 8);
  log("Server", 2);
  HANDLE finished = CreateEventA(nullptr, TRUE, FALSE, "vr__ Finished Event");
  start();
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  ASSERT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  uint32_t host = getHost();
  EXPECT_TRUE(isMapped(host, "VR__dude.dll"));
  for (int look = 0; look < 200; ++look) {
    std::vector<std::string> lines = readLog();
    if (std::count(lines.begin(), lines.end(), "KivSystem::monitor() unloading system module")) break;
    ASSERT_LT(look, 199);
    computer().jumpClock(std::chrono::seconds(1));
    Sleep(20);
  }
  for (int look = 0; isMapped(host, "VR__dude.dll"); ++look) {
    ASSERT_LT(look, 200);
    Sleep(50);
  }
  platform::Program last = computer().start("last");
  last.waitForOutput("has it");
  EXPECT_TRUE(isMapped(host, "VR__dude.dll")) << "it comes back";
  end();
  last.kill();
  EXPECT_EQ(WaitForSingleObject(finished, 20000), WAIT_OBJECT_0);
  std::string output = last.output();
  std::vector<std::string> lines = readLog();
  EXPECT_THAT(lines, Contains("+KivClosePrinter(8193) " + output.substr(0, output.find(' '))));
  EXPECT_THAT(lines, Contains("+KivOpenPrinter(8193) " + output.substr(0, output.find(' '))));
  EXPECT_THAT(lines, Contains("Server reference is 0"));
  for (int look = 0; getHost() != 0 && look < 400; ++look) Sleep(50);
  EXPECT_THAT(readLog(), Contains("ServerMain() exiting"));
  CloseHandle(finished);
}

TEST_PROGRAM(vr__vire) {
  return 0;
}

/// Other programs start with Windows, too, and there may be many of them.
TEST_F(ClientStoryOn98, ShareTheEntryThatStartsPrograms) {
  std::string others(400, 'x');
  ASSERT_TRUE(WriteProfileStringA("windows", "run", others.c_str()));
  platform::TestProgram::install("C:\\WINDOWS\\system32\\vr__vire.exe");
  auto read = [] {
    char entry[1000];
    GetProfileStringA("windows", "run", "", entry, sizeof entry);
    return std::string(entry);
  };
  computer().setClockSpeed(100);
  run("VR__duze.exe -install");
  EXPECT_EQ(read(), others + ",vr__vire.exe");
  run("VR__duze.exe -uninstall");
  EXPECT_EQ(read(), others);
}

}  // namespace
}  // namespace kiv
