// What a device and the system have said to each other can be played again from the device's file, without the device.

#include <fstream>

#include "tests/usb/KivFixture.h"
#include "transports/usb/PlayedPrinter.h"

namespace kiv {
namespace {

class RecordingStory : public KivFixture {
protected:
  /// What the printer got in one transfer, and what it said then.
  struct Step {
    std::string request;
    Lines replies;
  };

  /// The printer's part of a file "bytes.txt".
  static std::vector<Step> readConversation(const std::string& path) {
    std::ifstream file(platform::Computer::own().file(path));
    std::vector<Step> steps;
    std::string time, function, pipe, direction, bytes;
    while (file >> time >> function >> pipe >> direction && std::getline(file, bytes)) {
      if (function != "printer") continue;
      if (direction == "<")
        steps.push_back({parse(bytes), {}});
      else if (!steps.empty())
        steps.back().replies.push_back(parse(bytes));
    }
    return steps;
  }
  /// Finds the printer, which nobody knows yet, and prints on it.
  static void print() {
    RegistryKey::recurseDeleteKey(kRoot + "Shared");
    Library system;
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "USB1", ""), 0);
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, 8193), 0);
    EXPECT_EQ(system.print(8193, std::string(5000, 'A') + parse("1B 2A 82 00 00 00 00 AC")), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, 8193), 0);
  }
  /// One or two of the packets that end reading go with each close.
  static void addUnlessEndOfReading(Lines& lines, const std::string& bytes) {
    if (bytes != kReadBreak) lines.push_back(bytes);
  }
};

TEST_F(RecordingStory, ADocumentIsPrintedAgainWithoutItsPrinter) {
  {
    platform::Program device = platform::Computer::own().start("allinone");
    device.waitForOutput("plugged into port");
    print();
    device.tell("quit");
    EXPECT_EQ(device.wait(), 0u) << device.output();
  }
  Lines recorded, played;
  PlayedPrinter printer;
  for (const Step& step : readConversation("C:\\allinone\\AB12\\bytes.txt")) {
    printer.answer(step.request, step.replies);
    addUnlessEndOfReading(recorded, step.request);
  }
  print();
  for (const auto& write : printer.waitForWrites(recorded.size())) addUnlessEndOfReading(played, write.bytes);
  EXPECT_GT(recorded.size(), 5u);
  EXPECT_TRUE(played == recorded) << played.size() << " transfers instead of " << recorded.size();
}

}  // namespace
}  // namespace kiv
