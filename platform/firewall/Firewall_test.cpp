#include <gtest/gtest.h>
#include <netfw.h>
#include <objbase.h>
#include <unistd.h>

#include "platform/com/Ref.h"
#include "platform/computer/TestProgram.h"
#include "platform/computer/TestUser.h"

using platform::Ref;

namespace {

/// The way from the manager to a list, as every caller goes it.
template <class List>
struct FirewallList : Ref<List> {
  explicit FirewallList(HRESULT (INetFwProfile::*get)(List**)) {
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED | COINIT_DISABLE_OLE1DDE);
    Ref<INetFwMgr> manager;
    Ref<INetFwPolicy> policy;
    Ref<INetFwProfile> profile;
    EXPECT_EQ(
        CoCreateInstance(CLSID_NetFwMgr, nullptr, CLSCTX_INPROC_SERVER, IID_INetFwMgr, manager.outVoid()),
        S_OK);
    EXPECT_EQ(manager->get_LocalPolicy(policy.out()), S_OK);
    EXPECT_EQ(policy->get_CurrentProfile(profile.out()), S_OK);
    EXPECT_EQ((profile.get()->*get)(this->out()), S_OK);
  }
  ~FirewallList() {
    Ref<List>(this->release());
    CoUninitialize();
  }
};

/// For one call.
struct Text {
  const BSTR text;
  explicit Text(const WCHAR* text) : text(SysAllocString(text)) {}
  ~Text() { SysFreeString(text); }
};

struct Ports : FirewallList<INetFwOpenPorts> {
  Ports() : FirewallList(&INetFwProfile::get_GloballyOpenPorts) {}

  HRESULT open(LONG number, VARIANT_BOOL enabled) {
    Ref<INetFwOpenPort> port;
    EXPECT_EQ(CoCreateInstance(CLSID_NetFwOpenPort, nullptr, CLSCTX_INPROC_SERVER, IID_INetFwOpenPort,
                               port.outVoid()),
              S_OK);
    port->put_Name(Text(u"a: name").text);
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

TEST(Firewall, ListsAuthorisedApplicationsByTheirPath) {
  FirewallList<INetFwAuthorizedApplications> list(&INetFwProfile::get_AuthorizedApplications);
  WCHAR path[MAX_PATH];
  ASSERT_NE(GetModuleFileNameW(nullptr, path, MAX_PATH), 0u);
  {
    Ref<INetFwAuthorizedApplication> none;
    EXPECT_EQ(list->Item(Text(path).text, none.out()), HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND));
  }
  for (VARIANT_BOOL enabled : {VARIANT_FALSE, VARIANT_TRUE}) {
    Ref<INetFwAuthorizedApplication> application, found;
    ASSERT_EQ(CoCreateInstance(CLSID_NetFwAuthorizedApplication, nullptr, CLSCTX_INPROC_SERVER,
                               IID_INetFwAuthorizedApplication, application.outVoid()),
              S_OK);
    application->put_Name(Text(u"Vorn Server").text);
    EXPECT_EQ(list->Add(application.get()), E_INVALIDARG) << "without a path";
    application->put_ProcessImageFileName(Text(path).text);
    application->put_Enabled(enabled);
    EXPECT_EQ(list->Add(application.get()), S_OK);
    ASSERT_EQ(list->Item(Text(path).text, found.out()), S_OK);
    VARIANT_BOOL state;
    BSTR name;
    EXPECT_EQ(found->get_Enabled(&state), S_OK);
    EXPECT_EQ(state, enabled);
    ASSERT_EQ(found->get_Name(&name), S_OK);
    EXPECT_EQ(std::u16string(name), u"Vorn Server");
    SysFreeString(name);
  }
}
