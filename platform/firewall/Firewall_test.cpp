#include <gtest/gtest.h>
#include <netfw.h>
#include <objbase.h>
#include <unistd.h>

#include "platform/com/Ref.h"
#include "platform/computer/TestProgram.h"
#include "platform/registry/TestUser.h"

using platform::Ref;

namespace {

/// The way from the manager to the list, as every caller goes it.
struct Ports : Ref<INetFwOpenPorts> {
  Ports() {
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED | COINIT_DISABLE_OLE1DDE);
    Ref<INetFwMgr> manager;
    Ref<INetFwPolicy> policy;
    Ref<INetFwProfile> profile;
    EXPECT_EQ(
        CoCreateInstance(CLSID_NetFwMgr, nullptr, CLSCTX_INPROC_SERVER, IID_INetFwMgr, manager.outVoid()),
        S_OK);
    EXPECT_EQ(manager->get_LocalPolicy(policy.out()), S_OK);
    EXPECT_EQ(policy->get_CurrentProfile(profile.out()), S_OK);
    EXPECT_EQ(profile->get_GloballyOpenPorts(out()), S_OK);
  }
  ~Ports() { CoUninitialize(); }

  HRESULT open(LONG number, VARIANT_BOOL enabled) {
    Ref<INetFwOpenPort> port;
    EXPECT_EQ(CoCreateInstance(CLSID_NetFwOpenPort, nullptr, CLSCTX_INPROC_SERVER, IID_INetFwOpenPort,
                               port.outVoid()),
              S_OK);
    BSTR name = SysAllocString(u"a: name");
    port->put_Name(name);
    SysFreeString(name);
    port->put_Port(number);
    port->put_Protocol(NET_FW_IP_PROTOCOL_TCP);
    port->put_Enabled(enabled);
    return get()->Add(port.get());
  }
};

}  // namespace

TEST_PROGRAM(stranger) {
  becomeOrdinaryUser();
  Ports ports;
  Ref<INetFwOpenPort> port;
  EXPECT_EQ(ports->Item(135, NET_FW_IP_PROTOCOL_TCP, port.out()), S_OK);
  EXPECT_EQ(ports.open(80, VARIANT_TRUE), HRESULT_FROM_WIN32(ERROR_ACCESS_DENIED));
  return testing::Test::HasFailure();
}

TEST(Firewall, ListsWhatAdministratorsHaveOpened) {
  Ports ports;
  {
    Ref<INetFwOpenPort> none;
    EXPECT_EQ(ports->Item(135, NET_FW_IP_PROTOCOL_TCP, none.out()), HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND));
  }
  for (VARIANT_BOOL enabled : {VARIANT_FALSE, VARIANT_TRUE}) {
    EXPECT_EQ(ports.open(135, enabled), S_OK);
    Ref<INetFwOpenPort> port;
    ASSERT_EQ(ports->Item(135, NET_FW_IP_PROTOCOL_TCP, port.out()), S_OK);
    VARIANT_BOOL found;
    BSTR name;
    EXPECT_EQ(port->get_Enabled(&found), S_OK);
    EXPECT_EQ(found, enabled);
    ASSERT_EQ(port->get_Name(&name), S_OK);
    EXPECT_EQ(std::u16string(name, SysStringLen(name)), u"a: name");
    SysFreeString(name);
  }
  Ref<INetFwOpenPort> other;
  EXPECT_EQ(ports->Item(135, NET_FW_IP_PROTOCOL_UDP, other.out()), HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND));
  EXPECT_EQ(ports.open(0, VARIANT_TRUE), E_INVALIDARG);
  if (geteuid() == 0) {
    EXPECT_EQ(platform::Computer::own().start("stranger").wait(), 0u);
  }
}
