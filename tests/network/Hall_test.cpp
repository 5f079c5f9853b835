// Several computers and many devices on one network.

#include <iostream>
#include <list>
#include <set>

#include "platform/computer/TestProgram.h"
#include "tests/network/NetStory.h"

namespace kiv {
namespace {

/// The product on one of the computers, and what people do with it there.
class Office : public NetProduct, private ToldClient {
public:
  using NetProduct::connect;
  using NetProduct::startDevices;

  /// Finds all devices, and prints on every second one. Answers how many documents it has printed.
  int print(DWORD which) {
    Library system;
    if (system.call<api::KivDiscovery>(7, "VUD3", "")) return -1;
    int printed = 0;
    std::set<std::string> addresses;
    // Handles are given from 18433 on, so ten devices have 18433 to 18442.
    for (DWORD handle = 18433; handle < 18433 + kDevices; ++handle) {
      const std::string text = record("PrinterStore", handle);
      const size_t at = text.find("<IpAddress>") + 11;
      const std::string address = text.substr(at, text.find('<', at) - at);
      // An empty address or one seen before ends the run with -2, so two handles cannot stand for
      // the same device.
      if (address.empty() || !addresses.insert(address).second) return -2;
      // The share goes by the address and not by the handle, so it holds in whatever order each
      // computer has found the devices. Addresses 20 to 29 give five even and five odd ones: 0
      // takes the even, 1 the odd.
      if ((address.back() - '0') % 2 != static_cast<int>(which)) continue;
      const std::string document =
          std::string(100'000, static_cast<char>('a' + which)) + parse("1B 2A 82 00 00 00 00 AC");
      if (system.call<api::KivOpenPrinter>(7, handle) == 0 && system.print(handle, document) == 0) ++printed;
      system.call<api::KivClosePrinter>(7, handle);
    }
    return printed;
  }

  /// Prints on all devices but the first at once, again and again until a line comes. Fails when anything does.
  bool keepBusy() {
    Library system;
    find(system);
    // A list does not move its elements when it grows, so a running thread's object stays where it
    // is. Each thread uses the library above, which therefore has to outlive them.
    std::list<Thread> people;
    for (DWORD handle = kDevice + 1; handle < kDevice + kDevices; ++handle)
      people
          .emplace_back([&system, handle](ThreadRun& run) {
            do {
              EXPECT_EQ(system.call<api::KivOpenPrinter>(7, handle), 0);
              EXPECT_EQ(system.print(handle, kDocument), 0);
              EXPECT_EQ(system.call<api::KivClosePrinter>(7, handle), 0);
            } while (run.sleep(500));
            return ERROR_SUCCESS;
          })
          .start();
    std::cin.get();
    // The threads have to be gone before HasFailure is asked, since a running one may still fail
    // an expectation.
    people.clear();
    return HasFailure();
  }

  /// Has the first printer and its panel until somebody presses a button.
  bool waitForButton() {
    Library system;
    find(system);
    EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
    EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
    EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
    // The story waits for this line, so it may come only when printer and panel are both open and
    // reports are registered.
    puts("has them");
    puts(take(1).at(0).c_str());
    EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
    EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
    return HasFailure();
  }
};

// The number of printed documents becomes the exit code, which the story compares with 5; -1 and
// -2 can never match it.
TEST_PROGRAM(office) {
  return Office().print(1);
}
TEST_PROGRAM(neighbour) {
  return Office().keepBusy();
}
TEST_PROGRAM(colleague) {
  return Office().waitForButton();
}

TEST(HallStory, TwoComputersPrintOnTenDevices) {
  platform::Program hall = Office::startDevices();
  platform::Computer second;
  Office::connect(second, 2);
  // It is not waited for before this computer prints too, so both can be at work at the same time.
  platform::Program other = second.start("office");
  EXPECT_EQ(Office().print(0), Office::kDevices / 2);
  EXPECT_EQ(other.wait(), static_cast<uint32_t>(Office::kDevices / 2)) << other.output();
  hall.tell("quit");
  EXPECT_EQ(hall.wait(), 0u) << hall.output();
}

class NetSharingStory : public NetStory {};
ON_BOTH_NETWORKS(NetSharingStory);

// The colleague takes the printer first, so opening it here must fail while the panel still opens.
// One button then has to reach both computers, and the printer is free once the colleague has
// gone.
TEST_P(NetSharingStory, OneComputerHasThePrinterAndAllHearItsButtons) {
  platform::Computer third;
  connect(third, 3);
  platform::Program colleague = third.start("colleague");
  Library system;
  find(system);
  EXPECT_EQ(system.call<api::KivOpenHid>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivRegisterForReportsHid>(7, kDevice, onReport), 0);
  colleague.waitForOutput("has them");
  computer().setClockSpeed(10);
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), ERROR_BUSY);
  computer().setClockSpeed(1);

  device_.order("button 02");
  const std::string report = "report of 18433: 01 02 00 00 00 00 00 00 ";
  EXPECT_EQ(take(1), Lines{report});
  colleague.waitForOutput(report);
  EXPECT_EQ(colleague.wait(), 0u) << colleague.output();
  // The colleague's exit is not enough: until the device has seen the connection end, the next
  // open could still find the printer busy.
  device_.waitForOutput("1: connection 1 has ended");
  EXPECT_EQ(system.call<api::KivOpenPrinter>(7, kDevice), 0);
  EXPECT_EQ(system.print(kDevice, kDocument), 0);
  EXPECT_EQ(system.call<api::KivClosePrinter>(7, kDevice), 0);
  EXPECT_EQ(system.call<api::KivCloseHid>(7, kDevice), 0);
}

}  // namespace
}  // namespace kiv
