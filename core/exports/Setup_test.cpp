// The library is delivered, loaded and unloaded.

#include "core/standin/SystemFixture.h"
#include "platform/computer/Usage.h"

namespace kiv {
namespace {

using namespace api;
using platform::Computer;
using platform::Usage;

class SetupTest : public SystemFixture {
protected:
  // Looks whether the key is there before opening it, so a missing key answers an empty text.
  static std::string getValue(const std::string& key, const std::string& name) {
    std::string value;
    if (registryKeyExists(key, HKEY_LOCAL_MACHINE)) RegistryKey(key).getValue(name, value);
    return value;
  }
};

// Nobody has started the library.
TEST_F(SetupTest, InstallsTheProduct) {
  constexpr char kMonitor[] = "SYSTEM\\CurrentControlSet\\Control\\Print\\Monitors\\Vorn X100 Series Port";
  SystemLibrary library;
  // The product cannot be installed before vr__.loc is there. The refusal is not final: the same
  // library succeeds once the file exists.
  EXPECT_EQ(library.call<KivInstall>(), 1359);
  Computer::own().install("vr__.loc", "vr__.loc");
  EXPECT_EQ(library.call<KivInstall>(), 0);
  EXPECT_EQ(getValue(kProduct + "Runtime", "DefaultModelName"), "Vorn_X100_Series");

  EXPECT_EQ(library.call<KivAddMonitor>(), 126);
  Computer::own().install("tracer.dll", "vr__zivo.dll");
  Computer::own().setClockSpeed(100);
  // The first round adds the monitor. The second finds it there already, which is 3006, and must
  // take its 5000 ticks all the same.
  for (LONG code : {0, 3006}) {
    DWORD before = GetTickCount();
    EXPECT_EQ(library.call<KivAddMonitor>(), code);
    EXPECT_GE(GetTickCount() - before, 5000u);
  }
  // The refused second call has left the registration as it was.
  EXPECT_EQ(getValue(kMonitor, "Driver"), "vr__zivo.dll");

  EXPECT_EQ(library.call<KivUninstall>(), 0);
  EXPECT_FALSE(registryKeyExists("Software\\VornInkJet", HKEY_LOCAL_MACHINE));
}

TEST_F(SetupTest, LeavesNothingBehindWhenItIsUnloaded) {
  Computer::own().install("standin.dll", "vr__sim1.dll");
  RegistryKey(kProduct + "Transports\\Local", true).setValue("SIM1", std::string("vr__sim1.dll"));
  addRecord("PrinterStore", 8193,
            "<Device>CpdPrinter</Device><Handle>8193</Handle><Transport>SIM1</Transport>");
  // The inner block ends the library before the module handles are looked up; inside it, both
  // modules would still be loaded.
  auto loadUseAndUnload = [] {
    {
      SystemLibrary library;
      EXPECT_EQ(library.call<KivInitialize>(), 0);
      EXPECT_EQ(library.call<KivOpenPrinter>(7, 8193u), 0);
      // Shows that the open has loaded the transport's module, without which the null expected
      // after the unload would prove nothing.
      EXPECT_NE(GetModuleHandleA("vr__sim1.dll"), nullptr);
      EXPECT_EQ(library.call<KivClosePrinter>(7, 8193u), 0);
      EXPECT_EQ(library.call<KivUninitialize>(), 0);
    }
    EXPECT_EQ(GetModuleHandleA("VR__dude.dll"), nullptr);
    EXPECT_EQ(GetModuleHandleA("vr__sim1.dll"), nullptr);
  };
  // Ten rounds come first, so that what is allocated just once is already part of the measure
  // taken before.
  for (int round = 0; round < 10; ++round) loadUseAndUnload();
  Usage before = Usage::now();
  for (int round = 0; round < 100; ++round) loadUseAndUnload();
  Usage after = Usage::now();
  EXPECT_LE(after.threads, before.threads);
  EXPECT_LE(after.files, before.files);
  // Over 100 rounds, one mapping lost in each would add 100, far above the 10 allowed. The heap's
  // limit of 10000 comes to 100 a round.
  EXPECT_LT(after.mappings, before.mappings + 10);  // the heap or a sanitizer may take one now and then
  EXPECT_LT(after.heap, before.heap + 10000);
}

}  // namespace
}  // namespace kiv
