#include "platform/computer/TestKey.h"
#include "ui/status/PlayedHost.h"

namespace kiv {
namespace {

struct Topic {
  const char* name;
  int topic;
  int result;
  const char* window;  // empty: none
  const char* asked;   // of the host, until the window has closed
  int status = 1;
  DWORD inkStyle = 2;
  PlayedOptions::Profile profile = PlayedOptions::kHome;
};

constexpr char kMain[] = "Vorn Printer Status - Office";
constexpr Topic kTopics[] = {
    {"Status", 100, 1, kMain, "6"},
    {"Unknown", 999, 1, kMain, "6"},
    {"Nothing", 214, 1, "", "6"},
    {"NothingEither", 222, 0, "", "6"},
    {"Supplies", 203, 1, "Ink and Paper", "8 6"},
    {"Tanks", 206, 1, "Install Ink Tanks", "6", 1, 1},
    {"Alignment", 304, 1, "Align Cartridges", "1 7 8 6"},
    {"AlignmentInTrouble", 304, 0, "Office", "1 6", 4},
    {"CartridgesInTrouble", 404, 0, "Office", "1 6", 4},
    {"Calibration", 306, 0, "Calibrate the Paper Sensor", "7 8 6"},
    {"PrintQuality", 308, 1, "Print Quality", "7 8 6"},
    {"NoParticipation", 649, 0, "", "6", 1, 2, PlayedOptions::kOffice},
    {"ChangedCartridge", 405, 1, "Office (USB)", "7 8 6"},
    {"Verification", 216, 1, "Install Cartridges", "1 7 8 6"},
};

void PrintTo(const Topic& topic, std::ostream* out) {
  *out << topic.topic;
}

struct Topics : PlayedHost, testing::WithParamInterface<Topic> {
  Topics() : PlayedHost(PlayedOptions(GetParam().profile)) {
    status.iStatus = GetParam().status;
    ink.InkStyle = GetParam().inkStyle;
  }

  void visit() {
    std::future<int> result = init(GetParam().topic);
    if (*GetParam().window) desk.window(GetParam().window).close();
    EXPECT_EQ(result.get(), GetParam().result);
    rest();
  }
};

struct InkOrder : PlayedHost {};

TEST_F(InkOrder, StartsTheRegisteredProgram) {
  platform::Computer& computer = platform::Computer::own();
  computer.install("iexplore.exe", "order.exe");
  TestKey("SOFTWARE\\VORN\\SUPPLIES").set("OrderAppName", "C:\\WINDOWS\\system32\\order.exe ink");
  EXPECT_EQ(init(700).get(), 1);
  EXPECT_EQ(asked(), "6");
  desk.until([&] { return computer.read("C:\\web.txt") == "ink\r\n"; });
}

TEST_P(Topics, OpenTheirWindowAndEndWithIt) {
  visit();
  EXPECT_EQ(asked(), GetParam().asked);
  EXPECT_EQ(GetModuleHandleA("vrkatsar.dll"), nullptr);

  expectNothingLeft([this] { visit(); });
}

INSTANTIATE_TEST_SUITE_P(All, Topics, testing::ValuesIn(kTopics),
                         [](const auto& test) { return test.param.name; });

}  // namespace
}  // namespace kiv
