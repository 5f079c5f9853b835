// Several units of a model come and go at the same ports.

#include "framework/base/Guarded.h"
#include "framework/threads/Event.h"
#include "tests/kit/Caller.h"
#include "tests/kit/SystemStory.h"

namespace kiv {
namespace {

/// What belongs to the port USB001 has the handles 8193, 8393 and 8593.
class UnitStory : public SystemStory, public testing::WithParamInterface<bool> {
protected:
  UnitStory() {
    set("Settings", "CpdPrinterMwo", 0);
    run("VR__duze.exe -resume");
    EXPECT_EQ(call_.start(id_), 0);
  }
  ~UnitStory() override { EXPECT_EQ(call_(api::KivUninitialize()), 0); }

  /// With its number on a sheet on the glass.
  static platform::Program plugIn(const std::string& serial, int port) {
    const std::string sheet = "C:\\" + serial + ".raw";
    std::ofstream(computer().file(sheet), std::ios::binary) << serial;
    const std::string path = GetParam() ? " --path " + serial : "";
    platform::Program unit =
        computer().start("allinone --serial " + serial + " --port " + std::to_string(port) + path);
    unit.waitForOutput("plugged into port");
    unit.order("scan " + sheet);
    return unit;
  }
  void find() { EXPECT_EQ(call_(api::KivDiscovery(), id_, "USB1", ""), 0); }

  /// Answers whose documents have become more.
  std::string print() {
    auto count = [](const char* serial) { return getDocuments(serial).size(); };
    const size_t before[] = {count("AB12"), count("CD34"), count("EF56")};
    EXPECT_EQ(call_.print(id_, 1, "HELLO\x1B*\x82" + std::string(4, '\0') + "\xAC"), 0);
    std::string printed;
    size_t i = 0;
    for (const char* serial : {"AB12", "CD34", "EF56"})
      if (count(serial) > before[i++]) printed += serial;
    return printed;
  }
  /// Answers what lies on the glass.
  std::string scan() {
    scanned_.set("");
    AsyncDataCallback* onData = [](LONG, LONG, DWORD, DWORD, const BYTE* data, DWORD size) {
      scanned_.change([&](std::string& all) { all.append(reinterpret_cast<const char*>(data), size); });
      if (size > 2 && data[2] == 'S') isOver_.set();
      return 0;
    };
    EXPECT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
    EXPECT_EQ(call_(api::KivRegisterForAsyncDataScanner(), id_, 8593, 1, onData), 0);
    EXPECT_EQ(call_(api::KivStartJobScanner(), id_, 8593, ""), 0);
    EXPECT_TRUE(isOver_.wait(30'000));
    EXPECT_EQ(call_(api::KivEndJobScanner(), id_, 8593), 0);
    EXPECT_EQ(call_(api::KivCloseScanner(), id_, 8593), 0);
    constexpr size_t kHead = 8, kNumber = 4;
    return scanned_.get().substr(kHead, kNumber);
  }

  static inline Guarded<std::string> scanned_;
  static inline Event isOver_{false};
  const Caller call_;
  LONG id_ = 0;
};

// Paths are called after the port or after the unit, as Windows likes it.
INSTANTIATE_TEST_SUITE_P(ByPortAndByUnit, UnitStory, testing::Bool());

TEST_P(UnitStory, AllHandlesOfAPortAreThoseOfTheUnitThere) {
  platform::Program first = plugIn("AB12", 1), second = plugIn("CD34", 2);
  find();
  EXPECT_EQ(print(), "AB12");
  EXPECT_EQ(scan(), "AB12");

  first.order("unplug");
  second.order("move port 1");
  first.order("move port 2");
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(print(), "CD34");
    EXPECT_EQ(scan(), "CD34");
    find();
  }

  second.order("unplug");
  platform::Program third = plugIn("EF56", 1);
  EXPECT_EQ(call_(api::KivOpenPrinter(), id_, 8193), 0);
  EXPECT_EQ(call_(api::KivOpenHid(), id_, 8393), 0);
  EXPECT_EQ(call_(api::KivOpenScanner(), id_, 8593), 0);
  EXPECT_EQ(call_(api::KivCloseScanner(), id_, 8593), 0);
  EXPECT_EQ(call_(api::KivCloseHid(), id_, 8393), 0);
  EXPECT_EQ(call_(api::KivClosePrinter(), id_, 8193), 0);
  EXPECT_EQ(print(), "EF56");
  EXPECT_EQ(scan(), "EF56");
}

}  // namespace
}  // namespace kiv
