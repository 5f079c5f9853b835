// Neither the host nor its clients know who stands at the other end.

#include "api/IKiv.h"
#include "client/ClientFixture.h"
#include "framework/base/StringBuilder.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/libraries/ServerGuids.h"
#include "framework/settings/Localize.h"
#include "framework/threads/Thread.h"
#include "platform/computer/Crowd.h"
#include "platform/computer/Nonsense.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"
#include "sharing/Permissions.h"
#include "tests/kit/ClientStory.h"

namespace kiv {
namespace {

const int kRounds = getenv("TEST_LONG") ? 10000 : 2000;

/// Those of the product that the client library belongs to.
ServerGuids readIds() {
  Localize::createInstance(LoadLibraryA("VR__vevo.dll"));
  return ServerGuids::getInstance();
}

/// Prints a letter as a user without any rights; ends with the code of that.
TEST_PROGRAM(guest) {
  const Caller call;
  becomeOrdinaryUser();
  LONG id = 0, code = call.start(id);
  return static_cast<uint32_t>(code ? code
                                    : call.print(id, 1, std::string("Hello\x1B*\x82\0\0\0\0\xAC", 13)));
}

/// Tries to have his own program started for everybody; ends with the number of keys that he may change.
TEST_PROGRAM(burglar) {
  becomeOrdinaryUser();
  uint32_t open = 0;
  for (const std::string& key :
       {"Software\\Classes\\CLSID\\" + words[1], "Software\\Classes\\AppId\\" + words[1],
        std::string("SYSTEM\\CurrentControlSet\\Services\\vr___device"),
        std::string("Software\\Microsoft\\Ole")})
    open +=
        guard([&] { RegistryKey(key).setValue("Mine", std::string("C:\\mine.exe")); }) != ERROR_ACCESS_DENIED;
  return open;
}

TEST_F(ClientStory, OfOtherUsersGetWhatTheListsAllow) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  start();
  std::string host;
  RegistryKey(kProduct + "Runtime").getValue("ServerCLSID", host);
  EXPECT_EQ(computer().start("burglar " + host).wait(), 0u);
  EXPECT_EQ(computer().start("guest").wait(), 0u) << "the installation admits everybody";
  for (auto change : {changeAppIdAccessPermission, changeAppIdLaunchPermission}) {
    change(host, "Everyone", true, false, 0x1F);
    EXPECT_EQ(static_cast<HRESULT>(computer().start("guest").wait()), E_ACCESSDENIED);
    change(host, "Everyone", true, true, 0x1F);
  }
  EXPECT_EQ(computer().start("guest").wait(), 0u);
  EXPECT_EQ(getDocuments().size(), 2u);
  end();
}

TEST_PROGRAM(crowd) {
  becomeOrdinaryUser();
  platform::crowdAround("com/" + words[1]);
}

TEST_F(ClientStory, HaveRoomBesideACrowd) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  start();
  killHost();  // the next one has not loaded all that it needs
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 1722);
  ASSERT_EQ(call_(api::KivGetClientId(), &id_, nullptr), 0);
  platform::allowFewFiles(getHost());
  std::string host;
  RegistryKey(kProduct + "Runtime").getValue("ServerCLSID", host);
  std::vector<platform::Program> crowd;
  for (int i = 0; i < 3; ++i) crowd.push_back(computer().start("crowd " + host));
  for (platform::Program& part : crowd) part.waitForOutput("there");
  EXPECT_EQ(call_(api::KivDiscovery(), id_, "USB1", ""), 0);
  EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
  end();
}

/// Begins a document, and ends it when a call was refused meanwhile.
TEST_PROGRAM(labels) {
  becomeOrdinaryUser();
  const Caller call;
  LONG id = 0, written = 0;
  const std::string document = std::string(200'000, 'x') + std::string("\x1B*\x82\0\0\0\0\xAC", 8);
  const auto size = static_cast<LONG>(document.size());
  auto write = [&](LONG from, LONG to) {
    return call(api::KivWritePrinter(), id, 8193, reinterpret_cast<const BYTE*>(document.data()) + from,
                to - from, &written);
  };
  if (call.start(id) || call(api::KivOpenPrinter(), id, 8193) ||
      call(api::KivStartJobPrinter(), id, 8193, 1, "Office", "PC", "label", "ann") || write(0, size / 2))
    return 1;
  puts("prints");
  while (!std::filesystem::exists(platform::Computer::own().file("C:\\crowded"))) Sleep(10);
  std::atomic<bool> isRefused = false;
  std::vector<std::unique_ptr<Thread>> callers;
  while (!isRefused && callers.size() < 100) {
    callers.push_back(std::make_unique<Thread>([&](ThreadRun&) -> DWORD {
      for (LONG other; !isRefused;)
        if (call(api::KivGetClientId(), &other, nullptr) == 1723) isRefused = true;
      return 0;
    }));
    callers.back()->start();
    Sleep(20);
  }
  for (auto& caller : callers) caller->join(INFINITE);
  return static_cast<uint32_t>(write(size / 2, size) | call(api::KivEndJobPrinter(), id, 8193));
}

TEST_F(ClientStory, KeepTheirDocumentWhenACallIsTooMuch) {
  if (!mayBecomeOrdinaryUser()) GTEST_SKIP() << "only root can start a program as another user";
  start();
  platform::allowFewFiles(getHost());
  platform::Program labels = computer().start("labels");
  labels.waitForOutput("prints");
  std::string host;
  RegistryKey(kProduct + "Runtime").getValue("ServerCLSID", host);
  platform::Program crowd = computer().start("crowd " + host);
  crowd.waitForOutput("there");
  std::ofstream(computer().file("C:\\crowded"));
  EXPECT_EQ(labels.wait(), 0u);
  EXPECT_EQ(getDocuments().size(), 1u);
  EXPECT_EQ(getDocument(1).size(), 200'008u);
  end();
}

TEST_PROGRAM(babbler) {
  ComInitialize apartment;
  ServerGuids ids = readIds();
  void* host = nullptr;
  if (FAILED(CoCreateInstance(ids.serverClass, nullptr, CLSCTX_ALL, ids.serverInterface, &host))) return 0;
  int accepted = platform::callWithNonsense(host, 63, kRounds, {0, 1, 7, 100, 8193, 8193, 8393, 8593});
  static_cast<IUnknown*>(host)->Release();
  return static_cast<uint32_t>(accepted);
}

/// What he opens by chance is closed when he has gone.
TEST_F(ClientStory, GoOnBesideOneWhoCallsWithNonsense) {
  start();
  ASSERT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  uint32_t host = getHost();
  auto accepted = static_cast<int>(computer().start("babbler").wait(std::chrono::minutes(4)));
  EXPECT_GT(accepted, kRounds / 100);
  EXPECT_EQ(getHost(), host);
  EXPECT_EQ(call_(api::KivDiscovery(), id_, "USB1", ""), 0);
  EXPECT_EQ(call_.print(id_, 1, kLetter), 0);
  EXPECT_EQ(getDocuments().back(), kLetter);
  end();
}

/// Registers for all kinds of events, and reads each to its end.
TEST_PROGRAM(listener) {
  static auto read = [](const BYTE* bytes, DWORD size) {
    return static_cast<int>(toHexString(bytes, static_cast<int>(size)).size());
  };
  const Caller call;
  LONG id = 0;
  return call.start(id) ||
         call(
             api::KivRegisterForAlertsPrinter(), id, 7, 1,
             +[](DWORD, const BYTE* bytes, DWORD size, LONG) { return read(bytes, size); }) ||
         call(
             api::KivRegisterForNotificationsHid(), id, 7,
             +[](DWORD, DWORD, DWORD, const BYTE* bytes, DWORD size, LONG) { return read(bytes, size); }) ||
         call(
             api::KivRegisterForAsyncDataScanner(), id, 7, 1,
             +[](LONG, LONG, DWORD, DWORD, const BYTE* bytes, DWORD size) { return read(bytes, size); }) ||
         call(
             api::KivRegisterForReportsHid(), id, 7,
             +[](LONG, DWORD, const BYTE* bytes, DWORD size) { return read(bytes, size); }) ||
         call(api::KivUninitialize());
}

TEST_F(SystemStory, AClientBearsAHostThatCallsWithNonsense) {
  run("VR__duze.exe -resume");
  ComInitialize apartment;
  PlayedHost host;
  std::atomic<int> sinks = 0;
  host.part = [&](const HostCall& call) {
    if (call.events) sinks += platform::callWithNonsense(call.events, 7, kRounds, {0, 7, 7, 0x1000}) > 0;
    return ERROR_SUCCESS;
  };
  DWORD cookie = 0;
  ASSERT_EQ(CoRegisterClassObject(readIds().serverClass, static_cast<IClassFactory*>(&host),
                                  CLSCTX_LOCAL_SERVER, REGCLS_MULTIPLEUSE, &cookie),
            S_OK);
  EXPECT_EQ(computer().start("listener").wait(), 0u);
  EXPECT_EQ(sinks, 4);
  CoRevokeClassObject(cookie);
  CoDisconnectObject(static_cast<IKiv*>(&host), 0);
}

}  // namespace
}  // namespace kiv
