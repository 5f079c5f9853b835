// Programs share a device through the host, which comes and goes.

#include "framework/Guarded.h"
#include "platform/computer/TestProgram.h"
#include "tests/SystemStory.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::Each;
using testing::HasSubstr;

/// Any program with the client library: Caller()(api::KivOpenPrinter(), id, 8193).
class Caller {
public:
  template <class Call, class... Values>
  LONG operator()(Call, Values... values) const {
    return reinterpret_cast<typename Call::Function*>(GetProcAddress(library_, Call::kName))(values...);
  }

private:
  const HMODULE library_ = LoadLibraryA("VR__vevo.dll");
};

class ClientStory : public SystemStory {
protected:
  ClientStory() {
    set("Settings", "CpdPrinterMwo", 0);
    device_.waitForOutput("plugged into port");
  }
  void start() {
    run("VR__duze.exe -resume");
    ASSERT_EQ(call_(api::KivInitialize()), 0);
    ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
    ASSERT_EQ(call_(api::KivDiscovery(), id_, "USB1", ""), 0);
  }
  void end() { EXPECT_EQ(call_(api::KivUninitialize()), 0); }
  LONG print(DWORD job) {
    const std::string letter = "\x1B@Hello\f\x1B*\x82" + std::string(4, '\0') + "\xAC";
    LONG written = 0;
    for (LONG code :
         {call_(api::KivOpenPrinter(), id_, 8193),
          call_(api::KivStartJobPrinter(), id_, 8193, static_cast<LONG>(job), "Office", "PC", "doc", "ann"),
          call_(api::KivWritePrinter(), id_, 8193, reinterpret_cast<const BYTE*>(letter.data()),
                static_cast<LONG>(letter.size()), &written),
          call_(api::KivEndJobPrinter(), id_, 8193), call_(api::KivClosePrinter(), id_, 8193)})
      if (code) return code;
    return written == static_cast<LONG>(letter.size()) ? ERROR_SUCCESS : ERROR_WRITE_FAULT;
  }

  platform::Program device_ = computer().start("allinone");
  const Caller call_;
  LONG id_ = 0;
};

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
    ASSERT_EQ(print(job), 0) << job;
    expected += "4\n1\n5\n6\n8:" + std::to_string(job) + "\n3\n";
  }
  watcher.waitForOutput("8:20\n3\n");
  EXPECT_EQ(watcher.output(), expected);
  end();
}

TEST_F(ClientStory, GetANewHostWhenTheirsHasDied) {
  log("ComClient", 8);
  run("VR__duze.exe -resume");
  std::optional<platform::Program> host = computer().start("VR__duze.exe -embedding");
  Sleep(200);
  start();
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  host->kill();
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 1722);
  EXPECT_THAT(readLog(), Contains("KivOpenPrinterRunnable() COM error = 0x800706ba"));
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
  std::vector<std::string> lines = readLog();
  EXPECT_EQ(
      std::count(lines.begin(), lines.end(), "KivGetClientIdRunnable() releasing COM server error=800706ba"),
      1);

  // Another computer is named, and ours goes on with the job.
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  ASSERT_EQ(call_(api::KivStartJobPrinter(), id_, 8193, 1, "Office", "PC", "doc", "ann"), 0);
  LONG other = 5;
  EXPECT_EQ(call_(api::KivGetClientId(), &other, "NOHOST"), static_cast<LONG>(0x800706BA));
  EXPECT_EQ(other, 0);
  EXPECT_EQ(call_(api::KivEndJobPrinter(), id_, 8193), 0);
  EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  end();
}

class ClientStoryOn98 : public ClientStory {};

TEST_F(ClientStoryOn98, LeaveAHostThatRestsAndThenEnds) {
  log("COMServer", 8);
  log("Server", 2);
  HANDLE finished = CreateEventA(nullptr, TRUE, FALSE, "vr__ Finished Event");
  start();
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  ASSERT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  for (int look = 0; look < 200; ++look) {
    std::vector<std::string> lines = readLog();
    if (std::count(lines.begin(), lines.end(), "KivSystem::monitor() unloading system module")) break;
    ASSERT_LT(look, 199);
    computer().jumpClock(std::chrono::seconds(1));
    Sleep(20);
  }
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0) << "it comes back";
  end();
  EXPECT_EQ(WaitForSingleObject(finished, 20000), WAIT_OBJECT_0);
  std::vector<std::string> lines = readLog();
  EXPECT_THAT(lines, Contains("+KivClosePrinter(8193) clientId=" + std::to_string(id_)));
  EXPECT_THAT(lines, Contains("Server reference is 0"));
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
