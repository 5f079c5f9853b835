#pragma once
// A client of the toy, for tests.

#include <gtest/gtest.h>
#include <objbase.h>
#include <windows.h>

#include <atomic>
#include <functional>
#include <string>

#include "platform/com/Ref.h"
#include "platform/com/toy/Toy.h"
#include "platform/computer/TestKey.h"
#include "platform/computer/TestProgram.h"

namespace platform {

inline HRESULT makeToy(Ref<IToy>& toy, std::u16string computer = u"") {
  COSERVERINFO server{0, computer.data(), nullptr, 0};
  MULTI_QI result{&kToy, nullptr, S_OK};
  HRESULT code = CoCreateInstanceEx(kToyClass, nullptr, CLSCTX_ALL, &server, 1, &result);
  toy = Ref<IToy>(static_cast<IToy*>(result.pItf));
  EXPECT_EQ(code == S_OK, bool{toy});
  return code;
}

inline std::u16string ownName() {
  char name[MAX_COMPUTERNAME_LENGTH + 1];
  DWORD size = sizeof name;
  EXPECT_TRUE(GetComputerNameA(name, &size));
  return std::u16string(name, name + size);
}

class Listener final : public IToyListener {
public:
  /// The server's release may still be on its way.
  ~Listener() {
    CoDisconnectObject(this, 0);
    answered_.load();
  }
  HRESULT QueryInterface(REFIID iid, void** object) override {
    *object = iid == kToyListener || iid == IID_IUnknown ? this : nullptr;
    return *object ? S_OK : E_NOINTERFACE;
  }
  // Like a static object, it does not depend on its references.
  ULONG AddRef() override { return 2; }
  ULONG Release() override { return 1; }

  HRESULT hear(LONG number, LONG* answer) override {
    ++heard;
    if (onHear) onHear();
    *answer = number;
    HRESULT code = toy ? (*toy)->add(number, 1, answer) : S_OK;
    ++answered_;
    return code;
  }
  ToyListener record() { return {kToyListener, this}; }

  Ref<IToy>* toy = nullptr;  // is asked for the answer: a call back within a call back
  std::function<void()> onHear;
  std::atomic<int> heard = 0;

private:
  // Shows the thread sanitizer an order that it cannot follow through the server.
  std::atomic<int> answered_ = 0;
};

/// The toy's class and interfaces are registered.
struct Com : testing::Test {
  static void SetUpTestSuite() {
    Computer::own().install("toyprox.dll", "toyprox.dll");
    TestProgram::install("C:\\WINDOWS\\system32\\toyserver.exe");
    registerToy();
  }

  static void registerToy() {
    HMODULE library = LoadLibraryA("toyprox.dll");
    auto* install = reinterpret_cast<HRESULT (*)()>(GetProcAddress(library, "DllRegisterServer"));
    ASSERT_EQ(install(), S_OK);
    setServer("\"C:\\WINDOWS\\system32\\toyserver.exe\"");
  }

  /// What is started when no server runs.
  static void setServer(const std::string& commandLine) {
    TestKey("CLSID\\{70F00001-0001-0002-0304-05060708090A}\\LocalServer32", HKEY_CLASSES_ROOT)
        .set("", commandLine);
  }

  Com() { EXPECT_EQ(CoInitializeEx(nullptr, COINIT_MULTITHREADED), S_OK); }
  ~Com() override { CoUninitialize(); }

  static Program startServer() {
    Program server = Computer::own().start("toyserver");
    server.waitForOutput("ready");
    return server;
  }
};

}  // namespace platform
