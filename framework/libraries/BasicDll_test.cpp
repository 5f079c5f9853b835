#include "framework/libraries/BasicDll.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "framework/base/Exception.h"
#include "framework/devices/TransportDllHandler.h"
#include "framework/settings/RegistryKey.h"
#include "framework/threads/Event.h"
#include "platform/computer/Computer.h"

namespace kiv {
namespace {

using platform::Computer;

class BasicDllTest : public testing::Test {
protected:
  using Transport = BasicDll<TransportDllHandler>;

  BasicDllTest() {
    Computer::own().install("plugin.dll", "VR__plug.dll");
    Computer::own().install("plugin.dll", "VR__other.dll");
  }

  static bool isMapped(const char* name = "vr__plug") { return GetModuleHandleA(name) != nullptr; }
  static void waitUntilUnmapped(const char* name) {
    while (isMapped(name)) Sleep(1);
  }
  static std::string read(const char* windowsPath) {
    std::ifstream file(Computer::own().file(windowsPath));
    return (std::stringstream() << file.rdbuf()).str();
  }
  /// How often the plug-in was started and ended until now.
  static std::string calls() { return read("C:\\calls.txt"); }

  template <class Action>
  static void expectFailure(Action action, int code, const std::string& text) {
    try {
      action();
      ADD_FAILURE() << "nothing was raised: " << text;
    } catch (const Win32Exception& failure) {
      EXPECT_EQ(failure.getCode(), code);
      EXPECT_EQ(failure.getMessage(), text);
    }
  }
};

TEST_F(BasicDllTest, StartsAPluginForItsFirstHolderAndEndsItAfterItsLast) {
  RegistryKey("Software\\VornInkJet\\Kiv\\Local\\vr__\\", true, HKEY_LOCAL_MACHINE);
  auto startFails = [] { Transport("VR__plug.dll"); };
  expectFailure(startFails, 21, "Unable to initialize DLL=");
  EXPECT_TRUE(isMapped());
  EXPECT_EQ(calls(), "i");
  {
    auto first = std::make_unique<Transport>("vr__PLUG");
    EXPECT_EQ(calls(), "ii");
    Transport second("VR__plug.dll");
    first->getFunction<void(const char*)>("PluginLog")("first life");
    first.reset();
    EXPECT_TRUE(isMapped());
    EXPECT_EQ(calls(), "ii");
    expectFailure([&] { second.getProcAddress("TransportGetInfo"); }, 127,
                  "BasicDll<Handler>::getProcAddress() Unable to get proc address=");
  }
  EXPECT_FALSE(isMapped());
  EXPECT_EQ(calls(), "iiu");

  expectFailure(startFails, 21, "Unable to initialize DLL=");
  Transport again("VR__plug.dll");
  again.getFunction<void(const char*)>("PluginLog")("second life");
  EXPECT_NE(read("C:\\vr__.log").find("second life"), std::string::npos);
}

TEST_F(BasicDllTest, TakesAndGivesBackOneReferenceOfItsOwn) {
  HMODULE loadedBefore = LoadLibraryA("VR__plug.dll");
  BasicDll<>("VR__plug.dll");
  EXPECT_TRUE(isMapped());
  {
    BasicDll<> first("VR__plug.dll"), second("VR__plug.dll");
    FreeLibrary(loadedBefore);
    EXPECT_TRUE(isMapped());
  }
  EXPECT_FALSE(isMapped());
  expectFailure([] { BasicDll<>("missing.dll"); }, 126,
                "BasicDll<Handler>::init() Unable to load DLL=missing.dll");
}

// The thread was started by one module and given up while it was in the other.
TEST_F(BasicDllTest, StaysMappedUntilALateThreadHasLeft) {
  Event reached(false), over;
  {
    BasicDll<> starter("VR__plug.dll"), receiver("VR__other.dll");
    auto wait = receiver.getFunction<DWORD(HANDLE)>("PluginWait");
    auto leaveThread = starter.getFunction<int(DWORD(*)(HANDLE), HANDLE, HANDLE)>("PluginLeaveThread");
    EXPECT_FALSE(leaveThread(wait, reached.getHandle(), over.getHandle()));
  }
  EXPECT_TRUE(isMapped("vr__plug"));
  EXPECT_TRUE(isMapped("vr__other"));
  over.set();
  waitUntilUnmapped("vr__plug");
  waitUntilUnmapped("vr__other");
}

}  // namespace
}  // namespace kiv
