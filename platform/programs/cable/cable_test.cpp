// Real printers, on a cable that is played.

#include <gmock/gmock.h>

#include <csignal>

#include "platform/computer/Bytes.h"
#include "platform/computer/Computer.h"
#include "platform/devices/usb/TestDevice.h"
#include "platform/programs/cable/HidReport.h"
#include "platform/programs/cable/PortNumbers.h"
#include "platform/usb/Plugged.h"

using namespace platform;
using testing::HasSubstr;
using testing::Not;

namespace {

class Cable : public testing::Test {
protected:
  Cable() { own().install("allinone_played.exe", "allinone.exe"); }

  static Computer& own() { return Computer::own(); }
  static Program plugIn(const std::string& options = "") {
    Program device = own().start("allinone --bytes no " + options);
    device.waitForOutput("plugged into port");
    return device;
  }
  /// As programs see it; without a port when there is none.
  static BusEntry printer() {
    for (const auto& device : pluggedDevices())
      for (const BusEntry& entry : device->interfaces)
        if (entry.portNumber) return entry;
    return {};
  }
  static HANDLE openForData() {
    return open((std::string(printer().path) + "\\PIPE00").c_str(), FILE_FLAG_OVERLAPPED);
  }
  static std::string documentOf(Program& device) {
    device.order("unplug");
    return own().read("C:\\allinone\\AB12\\document-1.prn");
  }
};

}  // namespace

// Without paper a printer takes a part, and whoever gives up must know which.
TEST_F(Cable, ACancelledWriteTellsWhatHasArrived) {
  Program device = plugIn();
  const HANDLE data = openForData();
  device.order("paper out");
  const std::string document = std::string(500, 'a') + std::string(500, 'b');
  Later write;
  write.write(data, document);
  device.waitForOutput("500 of 1000 bytes have arrived");
  EXPECT_FALSE(write.hasEnded());
  CancelIo(data);
  EXPECT_EQ(write.end(), (Outcome{ERROR_OPERATION_ABORTED, document.substr(0, 500)}));
  device.order("paper in");
  write.write(data, document.substr(500));
  EXPECT_EQ(write.end().code, ERROR_SUCCESS);
  device.waitForOutput("data outside a job");
  EXPECT_EQ(documentOf(device), document);
}

TEST_F(Cable, APulledPlugEndsEverythingAndTheNumberStays) {
  Program device = plugIn();
  const BusEntry before = printer();
  EXPECT_EQ(before.portNumber, 2u);
  const HANDLE data = openForData();
  device.order("paper out");
  Later write;
  write.write(data, std::string(100'000, 'x'));
  device.waitForOutput("bytes have arrived");
  device.order("unplug");
  EXPECT_EQ(write.end().code, ERROR_GEN_FAILURE);
  device.waitForOutput("cable: unplugged");
  EXPECT_EQ(printer().portNumber, 0u);
  device.order("plug");
  EXPECT_STREQ(printer().path, before.path);
}

TEST_F(Cable, PrintersOfOthersStayWithTheSystemUnlessTheyAreNamed) {
  const std::string stranger = "--id1284 MFG:Other;CMD:PCL;";
  {
    Program device = plugIn(stranger);
    EXPECT_THAT(device.output(), HasSubstr("cable: the printer 12ab:0042 is of another family"));
    EXPECT_THAT(device.output(), Not(HasSubstr("is taken")));
    EXPECT_EQ(printer().portNumber, 0u);
  }
  own().set("usb", "12ab:0042");
  Program device = plugIn(stranger);
  EXPECT_EQ(printer().portNumber, 2u);
}

TEST_F(Cable, InterfacesAreGivenBackAtTheEnd) {
  for (int signal : {SIGTERM, SIGINT}) {
    Program device = plugIn();
    for (const char* number : {"0", "1", "2"})
      EXPECT_THAT(device.output(), HasSubstr("interface " + std::string(number) + " is taken"));
    for (const auto& [process, program] : own().getProcesses())
      if (program == "cable.exe") kill(static_cast<pid_t>(process), signal);
    for (const char* number : {"0", "1", "2"})
      device.waitForOutput("interface " + std::string(number) + " is given back");
  }
}

// Else the documents for one would go to the other.
TEST(PortNumbers, StayWithTheirDevices) {
  {
    PortNumbers numbers;
    EXPECT_EQ(numbers.take("first", "at 1-1"), 2u);
    EXPECT_EQ(numbers.take("second", "at 1-2"), 3u);
    EXPECT_EQ(numbers.take("second", "at 1-3"), 4u) << "twins";
    numbers.giveBack(3);
    EXPECT_EQ(numbers.take("third", "at 1-2"), 5u);
  }
  PortNumbers afterwards;
  EXPECT_EQ(afterwards.take("second", "at 1-4"), 3u);
  EXPECT_EQ(afterwards.take("first", "at 1-4"), 2u);
}

TEST(HidReport, HasTheLengthThatProgramsRead) {
  const struct {
    const char* descriptor;
    size_t size;
    bool hasId;
  } kPanels[] = {
      {"75 08 95 07 81 02", 8, false},                             // a 0 comes in front
      {"85 01 75 08 95 07 81 02", 8, true},                        // the id is one of them
      {"75 01 95 03 81 02 75 05 95 01 81 01", 2, false},           // bits fill bytes
      {"85 01 75 08 95 02 81 02 85 02 96 10 00 81 02", 17, true},  // the longest one counts
      {"75 08 95 02 A4 95 09 B4 81 02", 3, false},                 // a detour, and back
      {"FE 02 00 81 02 75 08 95 01 81 02", 2, false},
      {"75 08 97 FF FF FF FF 81 02", 0xFFFF, false},
      {"75 08 95 07 81 02 97 01", 8, false},  // cut off
      {"", 1, false},
  };
  for (const auto& panel : kPanels) {
    const HidReport report(bytesOf(panel.descriptor));
    EXPECT_EQ(report.size, panel.size) << panel.descriptor;
    EXPECT_EQ(report.hasId, panel.hasId) << panel.descriptor;
  }
}
