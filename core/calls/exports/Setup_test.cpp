// The library is delivered, loaded and unloaded.

#include "core/standin/SystemFixture.h"
#include "platform/computer/Growth.h"

namespace kiv {
namespace {

using namespace api;
using platform::Computer;

class SetupTest : public SystemFixture {
protected:
  // A key that does not exist answers an empty text and is never opened.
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
  // The installation fails as long as vr__.loc is missing, and the same library succeeds once the
  // file is there.
  EXPECT_EQ(library.call<KivInstall>(), 1359);
  Computer::own().install("vr__.loc", "vr__.loc");
  EXPECT_EQ(library.call<KivInstall>(), 0);
  EXPECT_EQ(getValue(kProduct + "Runtime", "DefaultModelName"), "Vorn_X100_Series");

  // The monitor's file is not there yet, hence 126. A test library is then put in its place under
  // the expected name.
  EXPECT_EQ(library.call<KivAddMonitor>(), 126);
  Computer::own().install("tracer.dll", "vr__zivo.dll");
  Computer::own().setClockSpeed(0.1);  // nobody sleeps
  // The first call adds the monitor and the second finds it already there, hence 3006. Both must
  // be quick on the slowed clock. The unsigned difference stays right even if the tick count
  // wraps.
  for (LONG code : {0, 3006}) {
    DWORD before = GetTickCount();
    EXPECT_EQ(library.call<KivAddMonitor>(), code);
    EXPECT_LT(GetTickCount() - before, 3000u);
  }
  Computer::own().setClockSpeed(1);
  EXPECT_EQ(getValue(kMonitor, "Driver"), "vr__zivo.dll");

  EXPECT_EQ(library.call<KivUninstall>(), 0);
  EXPECT_FALSE(registryKeyExists("Software\\VornInkJet", HKEY_LOCAL_MACHINE));
}

TEST_F(SetupTest, EndsPlugInsThatCameWithoutAStart) {
  // Stands outside the inner block, so it outlives the library. No KivUninitialize is called
  // there: the end of the block alone must unload the library, although a plug-in has already
  // searched.
  StandIn sim("SIM1");
  {
    SystemLibrary library;
    EXPECT_EQ(library.call<KivAddTransport>("vr__sim1.dll"), 0);
    EXPECT_EQ(sim.searched().size(), 1u);
  }
  EXPECT_EQ(GetModuleHandleA("VR__dude.dll"), nullptr);
}

TEST_F(SetupTest, CountsClients) {
  SystemLibrary library;
  DWORD before = GetTickCount();
  LONG first = 0, second = 0;
  EXPECT_EQ(library.call<KivGetClientId>(&first, nullptr), 0);
  EXPECT_EQ(library.call<KivGetClientId>(&second, "PC1"), 0);
  // The first id is not below the tick count taken before, and the next is one higher. The cast
  // matters once the ticks pass 2^31, where a LONG turns negative.
  EXPECT_GE(static_cast<DWORD>(first), before);
  EXPECT_EQ(second, first + 1);
}

TEST_F(SetupTest, MayGoAtOnceBehindAPrintJob) {
  RegistryKey(kProduct + "Settings", true).setValue("TeojDuration", 0u);
  StandIn sim("SIM1");
  addRecord("PrinterStore", 8193,
            "<Device>CpdPrinter</Device><Handle>8193</Handle><Transport>SIM1</Transport>");
  const std::string page = parseBytes("1b 2a 82 00 00 00 00 ac");
  // Each round loads the library, prints, and unloads it right behind KivUninitialize. A thread
  // still at work then would run in code that is gone, and many rounds give such a race its
  // chance.
  for (int round = 0; round < 300; ++round) {
    SystemLibrary library;
    LONG written = 0;
    ASSERT_EQ(library.call<KivInitialize>(), 0);
    ASSERT_EQ(library.call<KivOpenPrinter>(7, 8193), 0);
    ASSERT_EQ(library.call<KivStartJobPrinter>(7, 8193, 1, "Office", "PC", "doc", "ann"), 0);
    for (int block = 0; block < 5; ++block)
      ASSERT_EQ(
          library.call<KivWritePrinter>(7, 8193, reinterpret_cast<const BYTE*>(page.data()), 8, &written), 0);
    ASSERT_EQ(library.call<KivEndJobPrinter>(7, 8193), 0);
    ASSERT_EQ(library.call<KivClosePrinter>(7, 8193), 0);
    ASSERT_EQ(library.call<KivUninitialize>(), 0);
  }
}

TEST_F(SetupTest, LeavesNothingBehindWhenItIsUnloaded) {
  // The plug-in is set up by its file and its registry value alone, with no StandIn object in the
  // test.
  Computer::own().install("standin.dll", "vr__sim1.dll");
  RegistryKey(kProduct + "Transports\\Local", true).setValue("SIM1", std::string("vr__sim1.dll"));
  addRecord("PrinterStore", 8193,
            "<Device>CpdPrinter</Device><Handle>8193</Handle><Transport>SIM1</Transport>");
  // The inner block ends before the last two checks, because the modules can only be gone once the
  // library object is.
  platform::expectNoGrowth([] {
    {
      SystemLibrary library;
      EXPECT_EQ(library.call<KivInitialize>(), 0);
      EXPECT_EQ(library.call<KivOpenPrinter>(7, 8193), 0);
      EXPECT_NE(GetModuleHandleA("vr__sim1.dll"), nullptr);
      EXPECT_EQ(library.call<KivClosePrinter>(7, 8193), 0);
      EXPECT_EQ(library.call<KivUninitialize>(), 0);
    }
    EXPECT_EQ(GetModuleHandleA("VR__dude.dll"), nullptr);
    EXPECT_EQ(GetModuleHandleA("vr__sim1.dll"), nullptr);
  });
}

}  // namespace
}  // namespace kiv
