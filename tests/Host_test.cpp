// Programs reach the host, and the host comes and goes.

#include <aclapi.h>
#include <winsvc.h>

#include <array>

#include "framework/base/Exception.h"
#include "framework/base/StringBuilder.h"
#include "framework/libraries/Firewall.h"
#include "platform/computer/Nonsense.h"
#include "tests/kit/AccessList.h"
#include "tests/kit/SystemStory.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;

class HostStory : public SystemStory {
protected:
  static std::string read(const std::string& key, const std::string& name = "") {
    std::string value = "nothing";
    guard([&] { RegistryKey(key, false, HKEY_CLASSES_ROOT).getValue(name, value); });
    return value;
  }
  static std::string id(const char* name) {
    std::string value;
    RegistryKey(kProduct + "Runtime").getValue(name, value);
    return value;
  }
};

class HostStoryOn98 : public HostStory {};

TEST_F(HostStoryOn98, IsFoundThroughItsRegistration) {
  LONG clientId = 0;
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  EXPECT_EQ(call<api::KivGetClientId>(&clientId, nullptr), REGDB_E_CLASSNOTREG);

  for (int i = 0; i < 2; ++i) run("VR__duze.exe -resume");
  std::string host = id("ServerCLSID");
  const std::vector<std::array<std::string, 3>> entries = {
      {"CLSID\\" + host, "", "kiv.vr__"},
      {"CLSID\\" + host, "AppId", host},
      {"CLSID\\" + host + "\\LocalServer32", "", "\"C:\\WINDOWS\\system32\\VR__duze.exe\""},
      {"CLSID\\" + host + "\\ProgID", "", "kiv.vr__"},
      {"kiv.vr__", "", "kiv.vr__"},
      {"kiv.vr__\\CLSID", "", host},
      {"AppId\\" + host, "", "kiv.vr__"},
      {"Interface\\" + id("ServerIID"), "", "IKiv"},
      {"Interface\\" + id("ServerIID") + "\\ProxyStubClsid32", "", id("ServerIID")},
      {"Interface\\" + id("EventSinkIID"), "", "IEvents"},
      {"Interface\\" + id("EventSinkIID") + "\\ProxyStubClsid32", "", id("ServerIID")},
  };
  for (const auto& [key, name, value] : entries) EXPECT_EQ(read(key, name), value) << key << " " << name;

  EXPECT_EQ(call<api::KivGetClientId>(&clientId, nullptr), 0);
  EXPECT_NE(clientId, 0);
  EXPECT_EQ(call<api::KivOpenPrinter>(clientId, 8193), 6);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);

  // Without the library that carries its calls, a host is no use.
  ASSERT_EQ(RegistryKey::recurseDeleteKey("Interface\\" + id("ServerIID"), HKEY_CLASSES_ROOT), 0);
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  EXPECT_EQ(call<api::KivGetClientId>(&clientId, nullptr), REGDB_E_IIDNOTREG);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
}

/// Nobody knows what stands at the other end of a connection.
TEST_F(HostStoryOn98, BearsNonsense) {
  run("VR__duze.exe -resume");
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  LONG clientId = 0, sameHost = 0;
  ASSERT_EQ(call<api::KivGetClientId>(&clientId, nullptr), 0);
  EXPECT_TRUE(platform::talkNonsense(id("ServerCLSID"), getenv("TEST_LONG") ? 10000 : 300));
  EXPECT_EQ(call<api::KivOpenPrinter>(clientId, 8193), 6) << "the host still knows its client";
  EXPECT_EQ(call<api::KivGetClientId>(&sameHost, nullptr), 0);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
}

TEST_F(HostStory, RunsAsAService) {
  run("VR__duze.exe -resume");
  std::string host = id("ServerCLSID");
  RegistryKey service("SYSTEM\\CurrentControlSet\\Services\\vr___device");
  std::string command;
  EXPECT_TRUE(service.getValue("ImagePath", command));
  EXPECT_EQ(command, "\"C:\\WINDOWS\\system32\\VR__duze.exe\" -service");
  for (auto [name, expected] : {std::pair{"Type", 0x110u}, {"Start", 3u}}) {
    DWORD value = 0;
    EXPECT_TRUE(service.getValue(name, value));
    EXPECT_EQ(value, expected) << name;
  }
  EXPECT_EQ(read("CLSID\\" + host + "\\LocalServer32"), "nothing");
  EXPECT_EQ(read("AppId\\" + host, "LocalService"), "vr___device");
  EXPECT_EQ(read("AppId\\" + host, "ServiceParameters"), "");
  auto isCreated = [] {
    DWORD created = 2;
    RegistryKey(kProduct + "Settings").getValue("ServiceCreated", created);
    return created;
  };
  EXPECT_EQ(isCreated(), 1u);
  EXPECT_THAT(readAccess(HKEY_CLASSES_ROOT, "AppId\\" + host, "LaunchPermission"),
              ElementsAre("S-1-5-18 1f", "S-1-5-32-544 1f", "S-1-5-4 1f", "S-1-1-0 1f", EndsWith(" 1f")));
  EXPECT_THAT(readAccess(HKEY_CLASSES_ROOT, "AppId\\" + host, "AccessPermission"),
              ElementsAre("S-1-5-18 3", "S-1-5-10 7", "S-1-1-0 1f", EndsWith(" 1f")));
  auto restriction = [] {
    return readAccess(HKEY_LOCAL_MACHINE, "Software\\Microsoft\\Ole", "MachineLaunchRestriction");
  };
  EXPECT_THAT(restriction(), ElementsAre("S-1-5-32-544 1f", EndsWith(" 1f"), "S-1-1-0 b", "S-1-1-0 1f"));
  run("VR__duze.exe -resume");
  EXPECT_THAT(restriction(), ElementsAre("S-1-5-32-544 1f", EndsWith(" 1f"), "S-1-1-0 1f"));

  LONG clientId = 0;
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  EXPECT_EQ(call<api::KivGetClientId>(&clientId, nullptr), 0);
  SC_HANDLE manager = OpenSCManagerA(nullptr, "ServicesActive", SC_MANAGER_ALL_ACCESS);
  SC_HANDLE running = OpenServiceA(manager, "vr___device", SERVICE_ALL_ACCESS);
  SERVICE_STATUS status = {};
  EXPECT_TRUE(QueryServiceStatus(running, &status));
  EXPECT_EQ(status.dwCurrentState, SERVICE_RUNNING);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
  CloseServiceHandle(running);

  DWORD before = GetTickCount();
  run("VR__duze.exe -suspend");
  EXPECT_LT(GetTickCount() - before, 8000u) << "it does not hear that it has to stop";
  EXPECT_FALSE(OpenServiceA(manager, "vr___device", SERVICE_ALL_ACCESS));
  EXPECT_EQ(read("AppId\\" + host, "LocalService"), "nothing");
  EXPECT_EQ(isCreated(), 0u);
  CloseServiceHandle(manager);
}

/// The disk was full when it was deleted, so the product still remembers it.
TEST_F(HostStory, ComesBackWhenItsServiceHasGone) {
  run("VR__duze.exe -resume");
  RegistryKey::recurseDeleteKey("SYSTEM\\CurrentControlSet\\Services\\vr___device");
  run("VR__duze.exe -resume");
  LONG clientId = 0;
  ASSERT_EQ(call<api::KivInitialize>(), 0);
  EXPECT_EQ(call<api::KivGetClientId>(&clientId, nullptr), 0);
  EXPECT_EQ(call<api::KivUninitialize>(), 0);
}

/// How many ports the firewall lists; a second start changes nothing.
TEST_F(HostStory, OpensItsPortsWhenOthersMayPrintHere) {
  set("Settings", "PeerToPeerFirewallExceptionsEnabled", 1);
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(computer().start("VR__duze.exe -service").wait(), 1063u);
    for (auto [port, expected] :
         {std::pair{135, true}, {136, false}, {4999, false}, {5000, true}, {5020, true}}) {
      bool isOpen;
      Firewall::isPortOpen(NET_FW_IP_PROTOCOL_TCP, port, isOpen);
      EXPECT_EQ(isOpen, expected) << port;
    }
  }
  std::string answer;
  EXPECT_TRUE(RegistryKey("Software\\Microsoft\\RPC\\Internet").getValue("UseInternetPorts", answer));
  EXPECT_EQ(answer, "Y");
}

TEST_F(HostStory, SaysThatAShellCannotStartTheService) {
  EXPECT_EQ(computer().start("VR__duze.exe -service").wait(), 1063u);
  EXPECT_THAT(readLog(), Contains("::ComServiceStart() StartServiceCtrlDispatcher() error=1063"));
}

}  // namespace
}  // namespace kiv
