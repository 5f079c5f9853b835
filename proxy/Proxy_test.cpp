// The host's interfaces on their way through the library and the channel. This process is host and client at
// once.

#include <gtest/gtest.h>
#include <objbase.h>

#include <atomic>
#include <cstring>
#include <tuple>

#include "api/IKiv.h"
#include "framework/libraries/BoundDll.h"
#include "framework/settings/RegistryKey.h"
#include "platform/computer/Computer.h"

using namespace kiv;
using platform::Computer;

namespace {

constexpr GUID kClass = {0xC0000001, 2, 3, {4, 4, 4, 4, 4, 4, 4, 4}};
constexpr GUID kServer = {0xC0000002, 2, 3, {4, 4, 4, 4, 4, 4, 4, 4}};
constexpr GUID kEvents = {0xC0000003, 2, 3, {4, 4, 4, 4, 4, 4, 4, 4}};
// What the three ids have in common, in the registry's spelling: 2 and 3 with four digits each,
// then the eight bytes of 4, split into two and six. "{C0000002" + kTail is therefore kServer.
const std::string kTail = "-0002-0003-0404-040404040404}";

// Each argument goes as "text" or as its length with the NUL, and comes back as "back".
constexpr char kText[8] = "text", kBack[8] = "back";
constexpr LONG kSize = 5;

// One argument on the sender's side: `value` gives what goes into the call, and `expectBack`
// checks afterwards what the call left in `bytes`. A number goes as kSize, a pointer as the
// address of `bytes`. The specialisations below serve the two structures that are neither.
template <class Token>
struct Sample {
  typename Token::Type value() {
    using Type = typename Token::Type;
    if constexpr (std::is_integral_v<Type>)
      return kSize;
    else
      return reinterpret_cast<Type>(bytes);
  }
  void expectBack() {
    // Only a buffer or an in-out argument may change on the sender's side; with the others "text"
    // must still be there. Four bytes are compared because a LONG or DWORD brings back no more
    // than that.
    constexpr bool comes = Token::kTravel == api::Travel::kBuffer || Token::kTravel == api::Travel::kInOut;
    EXPECT_EQ(std::memcmp(bytes, comes ? kBack : kText, 4), 0) << bytes;
  }
  // Aligned because the bytes also serve as a LONG or DWORD when the argument points to one.
  alignas(8) char bytes[8] = "text";
};
template <class Token>
requires std::is_same_v<api::CarriedIn<Token>, ListBuffer>
struct Sample<Token> {
  ListBuffer value() { return {reinterpret_cast<BYTE*>(bytes), kSize}; }
  void expectBack() { EXPECT_STREQ(bytes, kBack); }
  char bytes[8] = "text";
};
// Defined further down: the client needs `arrive` and with it Arrival, which in turn sends events
// to a client.
EventTarget playedClient();
template <class Token>
requires std::is_same_v<api::CarriedIn<Token>, EventTarget>
struct Sample<Token> {
  EventTarget value() { return playedClient(); }
  // Nothing comes back in a target; it is checked on arrival, by the events sent to it.
  void expectBack() {}
};

/// The receiver's side. A client that registers gets one event of each kind at once.
struct Arrival {
  void operator()(LONG number) const { EXPECT_EQ(number, kSize); }
  void operator()(DWORD number) const { EXPECT_EQ(number, DWORD{kSize}); }
  void operator()(const char* text) const { EXPECT_STREQ(text, kText); }
  void operator()(const BYTE* bytes) const { EXPECT_EQ(std::memcmp(bytes, kText, kSize), 0); }
  // Takes pointers to types without an overload of their own. Sample sends a real address for
  // them, so null shows that the address itself does not cross the channel.
  void operator()(const void* nothing) const { EXPECT_EQ(nothing, nullptr); }
  // In and out: the four bytes arrive as "text" and return as "back".
  void operator()(LONG* number) const { fill(number, kText, sizeof *number); }
  void operator()(DWORD* number) const { fill(number, kText, sizeof *number); }
  // An output buffer has to arrive as five zero bytes, not with the caller's "text", because its
  // content travels only on the way back.
  void operator()(char* buffer) const { fill(buffer, "\0\0\0\0\0", kSize); }
  void operator()(BYTE* buffer) const { fill(buffer, "\0\0\0\0\0", kSize); }
  void operator()(ListBuffer list) const {
    EXPECT_EQ(list.size, kSize);
    (*this)(list.bytes);
  }
  void operator()(EventTarget target) const;

private:
  static void fill(void* place, const char* expected, size_t size) {
    // The check has to come before the copy, which overwrites what arrived.
    EXPECT_EQ(std::memcmp(place, expected, size), 0);
    std::memcpy(place, kBack, size);
  }
};

// The name of the method that arrived last. It is atomic because COM may deliver a call on another
// thread than the one that sent it and reads this.
std::atomic<const char*> called;

template <class... Arguments>
HRESULT arrive(const char* method, Arguments... arguments) {
  (Arrival()(arguments), ...);
  // Set after the arguments are checked: an EventTarget among them sends events, each of which
  // sets `called` as well, and the outer method's name has to be the last.
  called = method;
  return S_OK;
}

/// Calls a method with samples, after `first` if it has that.
template <class... Tokens, class Interface, class Method, class... First>
void send(Interface* object, Method method, const char* name, First... first) {
  // The samples must outlive the call, since their values point into them and `expectBack` reads
  // them afterwards.
  std::tuple<Sample<Tokens>...> samples;
  std::apply(
      [&](auto&... sample) {
        EXPECT_EQ((object->*method)(first..., sample.value()...), S_OK) << name;
        EXPECT_STREQ(called, name);
        (sample.expectBack(), ...);
      },
      samples);
}
#define TOKEN(argument) api::argument

/// The references of what a test makes itself do not matter.
template <class Interface>
struct Static : Interface {
  explicit Static(REFIID iid) : iid(iid) {}
  HRESULT QueryInterface(REFIID wanted, void** object) override {
    *object = wanted == iid || wanted == IID_IUnknown ? this : nullptr;
    return *object ? S_OK : E_NOINTERFACE;
  }
  // A fixed count above zero: the objects live on the stack or as statics, and no Release may
  // delete them.
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }
  const IID iid;
};

struct Client final : Static<IEvents> {
  Client() : Static(kEvents) {}
// Gives each event the same body. `#method` is the name that `send` later compares with `called`,
// so a call that ends up in another method is noticed.
#define METHOD(method, ...)                              \
  HRESULT method(KIV_PARAMETERS(__VA_ARGS__)) override { \
    return arrive(#method, KIV_NAMES(__VA_ARGS__));      \
  }
  KIV_EVENTS(METHOD)
#undef METHOD
};

EventTarget playedClient() {
  // Static, so the pointer in the target stays valid after the registering call has returned.
  static Client client;
  return {kEvents, &client};
}

void Arrival::operator()(EventTarget target) const {
  EXPECT_EQ(target.iid, kEvents);
// Sends each event with samples of its own while the host's method is still running, so these
// calls go back to the client within the client's call.
#define EVENT(method, ...) \
  send<KIV_LIST(TOKEN, __VA_ARGS__)>(static_cast<IEvents*>(target.sink), &IEvents::method, #method);
  KIV_EVENTS(EVENT)
#undef EVENT
}

struct Host final : Static<IKiv> {
  Host() : Static(kServer) {}
// The 7 is what the test looks for in `result`, which it sets to 0 before each call, so an earlier
// call cannot pass for this one.
#define METHOD(function, method, ...)                                         \
  HRESULT method(LONG* result, KIV_LIST(KIV_CARRIED, __VA_ARGS__)) override { \
    *result = 7;                                                              \
    return arrive(#method, KIV_NAMES(__VA_ARGS__));                           \
  }
  KIV_CALLS(METHOD)
#undef METHOD
};

struct Factory final : Static<IClassFactory> {
  Factory() : Static(IID_IClassFactory) {}
  HRESULT CreateInstance(IUnknown*, REFIID iid, void** object) override {
    // Each creation hands out the same host, whose address the test can compare with the pointer
    // it gets.
    return host.QueryInterface(iid, object);
  }
  HRESULT LockServer(BOOL) override { return S_OK; }
  Host host;
};

struct Proxy : testing::Test {
  // S_OK and not S_FALSE: the latter would mean that COM was still initialised on this thread.
  Proxy() { EXPECT_EQ(CoInitializeEx(nullptr, COINIT_MULTITHREADED), S_OK); }
  ~Proxy() override { CoUninitialize(); }

  /// Delivers the library to a product whose key "Runtime" has these values; null when it refuses to load.
  static HMODULE load(const std::string& localId, const std::string& brandKey, const std::string& values) {
    Computer::own().install("QN__prox.dll", localId + "prox.dll");
    // The values must be in place before the library is loaded, because an unusable id already
    // makes loading fail.
    Computer::own().importRegistry("REGEDIT4\n[HKEY_LOCAL_MACHINE\\Software\\" + brandKey + "\\Kiv\\Local\\" +
                                   localId + "\\Runtime]\n" + values);
    return LoadLibraryA((localId + "prox.dll").c_str());
  }

  static HRESULT call(HMODULE library, const char* name) {
    // `name` must be an export that takes nothing and returns an HRESULT; the address is called as
    // it is found.
    return reinterpret_cast<HRESULT (*)()>(GetProcAddress(library, name))();
  }
};

/// A key's text below HKEY_CLASSES_ROOT.
std::string textOf(const std::string& path) {
  // "none" stands for a missing key, which keeps it apart from a key whose default value is empty.
  std::string text = "none";
  if (registryKeyExists(path, HKEY_CLASSES_ROOT))
    RegistryKey(path, false, HKEY_CLASSES_ROOT).getValue("", text);
  return text;
}

}  // namespace

TEST_F(Proxy, CarriesEveryMethodOfBothInterfaces) {
  HMODULE library =
      load("vr__", "VornInkJet",
           "\"ServerIID\"=\"{C0000002" + kTail + "\"\n\"EventSinkIID\"=\"{C0000003" + kTail + "\"\n");
  // Has to come before the object is created: COM finds the library that carries an interface
  // through the registry.
  ASSERT_EQ(call(library, "DllRegisterServer"), S_OK);
  Factory factory;
  DWORD cookie;
  ASSERT_EQ(CoRegisterClassObject(kClass, &factory, CLSCTX_LOCAL_SERVER, REGCLS_MULTIPLEUSE, &cookie), S_OK);
  IKiv* host = nullptr;
  ASSERT_EQ(CoCreateInstance(kClass, nullptr, CLSCTX_LOCAL_SERVER, kServer, reinterpret_cast<void**>(&host)),
            S_OK);
  // A pointer other than the host's own shows that a proxy stands between; otherwise the calls
  // below would go straight to the object.
  ASSERT_NE(host, &factory.host);
  LONG result = 0;
// `&(result = 0)` clears the result and passes its address in one expression, as an assignment
// yields the variable itself.
#define METHOD(function, method, ...)                                              \
  send<KIV_LIST(TOKEN, __VA_ARGS__)>(host, &IKiv::method, #method, &(result = 0)); \
  EXPECT_EQ(result, 7);
  KIV_CALLS(METHOD)
#undef METHOD

  called = "nothing";
  char buffer[8];
  LONG length = 0;
  // With -1 behind the buffer the call has to fail on its way. `called` still holds "nothing",
  // which proves that the host was never reached.
  EXPECT_EQ(host->getStringPrinter(&result, 1, 8193, "key", buffer, -1, &length),
            HRESULT_FROM_WIN32(RPC_X_BAD_STUB_DATA));
  EXPECT_STREQ(called, "nothing");
  host->Release();
  EXPECT_EQ(CoRevokeClassObject(cookie), S_OK);
  // The factory and its host are about to leave the stack, so connections from outside are cut
  // first.
  EXPECT_EQ(CoDisconnectObject(&factory.host, 0), S_OK);
}

TEST_F(Proxy, RegistersUnderTheIdsOfItsProduct) {
  HMODULE library = load("rt__", "RetkaInkjet", "\"ServerIID\"=\"{D0000001" + kTail + "\"\n");
  ASSERT_NE(library, nullptr);
  EXPECT_EQ(call(library, "DllRegisterServer"), S_OK);
  // An id that is not set names nothing.
  const std::string kFirst = "{D0000001" + kTail, kNobody = "{FFFFFFFF-FFFF-FFFF-FFFF-F3F3F3F3F3F3}";
  // The library is registered as a class under the id of its first interface, the server's, and
  // both interfaces name that class as their proxy.
  EXPECT_EQ(textOf("CLSID\\" + kFirst + "\\InProcServer32"), "C:\\WINDOWS\\system32\\rt__prox.dll");
  // By COM's convention the number of methods includes the three of IUnknown, so "7" leaves four
  // events.
  for (auto& [iid, name, methods] : {std::tuple{kFirst, "IKiv", "63"}, {kNobody, "IEvents", "7"}}) {
    EXPECT_EQ(textOf("Interface\\" + iid), name);
    EXPECT_EQ(textOf("Interface\\" + iid + "\\ProxyStubClsid32"), kFirst);
    EXPECT_EQ(textOf("Interface\\" + iid + "\\NumMethods"), methods);
  }
  EXPECT_EQ(call(library, "DllUnregisterServer"), S_OK);
  EXPECT_EQ(textOf("CLSID\\" + kFirst), "none");
  EXPECT_EQ(textOf("Interface\\" + kFirst), "none");
  // Nothing was created through the library in this test, so it has to agree to being unloaded.
  EXPECT_EQ(call(library, "DllCanUnloadNow"), S_OK);
}

TEST_F(Proxy, RefusesToLoadWithAnIdThatIsNone) {
  // An id that is set but cannot be read as a GUID refuses the load, unlike one that is not set,
  // with which the test above loads the library.
  EXPECT_EQ(load("pa__", "PavoInkJet", "\"EventSinkIID\"=\"events\"\n"), nullptr);
  EXPECT_EQ(GetLastError(), ERROR_DLL_INIT_FAILED);
}
