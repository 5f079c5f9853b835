/*
 * Lets tests call the client library against a host played in the same process. The fixture writes
 * class and interface ids to the registry, registers PlayedHost under that class id and then loads
 * the library, whose activation so ends at host_. The host's methods gather their arguments into a
 * HostCall and ask part for the code, so a test steers the answers by replacing part. A test that
 * needs a client id calls start() first.
 */
#pragma once
// For tests: the client library, on a host that the test plays in the same process.

#include <gmock/gmock.h>
#include <objidl.h>

#include "api/IKiv.h"
#include "framework/base/Guarded.h"
#include "framework/libraries/ComInitialize.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"
#include "tests/kit/Library.h"

namespace kiv {

/// A call as the host gets it, with those of its arguments that it has.
struct HostCall {
  std::string name;  // "KivOpenPrinter"
  LONG clientId = 0;
  DWORD handle = 0;
  const BYTE* data = nullptr;
  LONG size = 0;  // of the data
  LONG* answer = nullptr;
  ListBuffer list = {};
  IEvents* events = nullptr;

  std::string getData() const { return std::string(data, data + size); }
};

/// The test's part of the host. Unless it says otherwise all calls succeed, and each client gets the id 7.
class PlayedHost final : public IKiv, public IClassFactory {
public:
  std::function<LONG(const HostCall& call)> part = [](const HostCall&) { return ERROR_SUCCESS; };

  HRESULT QueryInterface(REFIID iid, void** object) override {
    // Ids other than this one and the factory's get the IKiv pointer, which COM would otherwise
    // take for a real IExternalConnection.
    if (iid == IID_IExternalConnection) return E_NOINTERFACE;
    *object = iid == IID_IClassFactory ? static_cast<void*>(static_cast<IClassFactory*>(this))
                                       : static_cast<void*>(static_cast<IKiv*>(this));
    return S_OK;
  }
  // The counts are fixed because the host is a member of the fixture, so no release may delete it.
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }
  HRESULT CreateInstance(IUnknown*, REFIID iid, void** object) override {
    return QueryInterface(iid, object);
  }
  HRESULT LockServer(BOOL) override { return S_OK; }

// The HRESULT is S_OK even when part refuses: the call has arrived, and the code travels in
// result, where callHost looks for it.
#define KIV_METHOD(function, method, ...)                                     \
  HRESULT method(LONG* result, KIV_LIST(KIV_CARRIED, __VA_ARGS__)) override { \
    HostCall call{#function};                                                 \
    note(call, KIV_NAMES(__VA_ARGS__));                                       \
    *result = part(call);                                                     \
    return S_OK;                                                              \
  }
  KIV_CALLS(KIV_METHOD)
#undef KIV_METHOD

private:
  // Ends the recursion. The overloads below take what they know off the front of the arguments and
  // pass on the rest.
  static void note(HostCall&) {}
  template <class... Rest>
  static void note(HostCall& call, LONG value, Rest... rest) {
    // The first LONG that is not zero counts as the client id; later ones are passed over.
    if (call.clientId == 0) call.clientId = value;
    note(call, rest...);
  }
  template <class... Rest>
  static void note(HostCall& call, DWORD value, Rest... rest) {
    call.handle = value;
    note(call, rest...);
  }
  template <class... Rest>
  static void note(HostCall& call, const BYTE* data, LONG size, Rest... rest) {
    // The pointer and the LONG behind it are taken together, so that a size is not mistaken for
    // the client id.
    call.data = data;
    call.size = size;
    note(call, rest...);
  }
  template <class... Rest>
  static void note(HostCall& call, const char* text, LONG size, Rest... rest) {
    note(call, reinterpret_cast<const BYTE*>(text), size, rest...);
  }
  template <class... Rest>
  static void note(HostCall& call, LONG* answer, Rest... rest) {
    call.answer = answer;
    // Filled in before part runs, so a test can still overwrite it. A write of 5 bytes answers 5,
    // as long as the data stands ahead of this argument.
    if (call.name == "KivGetClientId") *answer = 7;
    if (call.name == "KivWritePrinter") *answer = call.size;
    note(call, rest...);
  }
  template <class... Rest>
  static void note(HostCall& call, ListBuffer list, Rest... rest) {
    call.list = list;
    note(call, rest...);
  }
  template <class... Rest>
  static void note(HostCall& call, EventTarget target, Rest... rest) {
    call.events = static_cast<IEvents*>(target.sink);
    note(call, rest...);
  }
  template <class Other, class... Rest>
  static void note(HostCall& call, Other, Rest... rest) {
    note(call, rest...);
  }
};

class ClientFixture : public testing::Test {
protected:
  inline static const std::string kProduct = "Software\\VornInkJet\\Kiv\\Local\\vr__\\";
  static constexpr CLSID kClass = {0x12345678, 1, 1, {1, 2, 3, 4, 5, 6, 7, 8}};

  ClientFixture() {
    // The ids must be there before the library is loaded below. ServerCLSID is kClass written as
    // text, and the two must stay equal.
    RegistryKey ids(kProduct + "Runtime", true);
    ids.setValue("ServerCLSID", std::string("{12345678-0001-0001-0102-030405060708}"));
    ids.setValue("ServerIID", std::string("{12345679-0001-0001-0102-030405060708}"));
    ids.setValue("EventSinkIID", std::string("{1234567A-0001-0001-0102-030405060708}"));
    EXPECT_EQ(CoRegisterClassObject(kClass, static_cast<IClassFactory*>(&host_), CLSCTX_INPROC_SERVER,
                                    REGCLS_MULTIPLEUSE, &cookie_),
              S_OK);
    platform::Computer::own().install("VR__vevo.dll", "VR__vevo.dll");
    library_.emplace();
  }
  ~ClientFixture() override {
    // The library goes while its class is still registered. COM itself lasts longer, since
    // apartment_ is destroyed after this body.
    library_.reset();
    CoRevokeClassObject(cookie_);
    RegistryKey::recurseDeleteKey("Software\\VornInkJet");
  }

  /// Calls the library: call<api::KivOpenPrinter>(7, 8193).
  template <class Call, class... Values>
  LONG call(Values... values) {
    return library_->call<Call>(values...);
  }
  /// Starts the library and gets the id 7.
  void start() {
    ASSERT_EQ(call<api::KivInitialize>(), 0);
    // Begins at 0, so that the 7 checked below must have come from the host.
    LONG id = 0;
    ASSERT_EQ(call<api::KivGetClientId>(&id, nullptr), 0);
    ASSERT_EQ(id, 7);
  }
  void end() { EXPECT_EQ(call<api::KivUninitialize>(), 0); }

  static void set(const char* name, DWORD value, const char* key = "Settings") {
    RegistryKey(kProduct + key, true).setValue(name, value);
  }

  PlayedHost host_;
  std::optional<ClientLibrary> library_;

private:
  ComInitialize apartment_;
  DWORD cookie_ = 0;
};

}  // namespace kiv
