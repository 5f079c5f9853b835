// Printers are found, and get their addresses.

#include <deque>
#include <map>

#include "tests/zez1/Zez1Story.h"

namespace kiv {
namespace {

using testing::Contains;
using testing::Each;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

constexpr char kAddressKey[] = "<Name>IpAddress</Name><Type>Long</Type><Access>Writeable</Access>";

// These tests read the search's results in three places: the handles in the registry, the
// PrinterStore records, and the datagrams that the printer has heard. takeHeard() hands out only
// what came since its last call, so a test that counts datagrams first empties it.
class Zez1SearchStory : public Zez1Story {
protected:
  using Handles = std::map<std::string, DWORD>;

  // One value for each printer, named by its number in small letters and the port, as in
  // 0200001a2b3c_38184. The value is its handle.
  static RegistryKey openHandles() { return RegistryKey(kRoot + "Shared\\ZEZ1", true); }
  static Handles getHandles() {
    Lines names;
    openHandles().getValueNames(names);
    Handles handles;
    // handles[name] makes a zero entry before getValue() fills it.
    for (const std::string& name : names) openHandles().getValue(name, handles[name]);
    return handles;
  }
  /// They answer the next search before the printer does. The last one says that it is a printer, too.
  void addBadNeighbours() {
    const std::string first = "first " + computer().address(66) + ":38184";
    device_.order(first);
    // The sizes lie at and around the ends of the fields in the full answer below: 00 40 ends at
    // byte 14, the number at 20, the name at 50 and the EE bytes at 55. Zeros alone must pass for
    // a printer at no length.
    for (int size : {1, 5, 6, 13, 14, 20, 49, 50, 55, 5000})
      device_.order(first + " 00*" + std::to_string(size));
    // It starts like a printer's answer, but 00 40 stands at byte 4 instead of 12, and the whole
    // is 54 bytes long.
    device_.order(first + " 'ZEZ1' 00 40 00*48");
    // This one is complete: 14 bytes up to 00 40, and 64 behind it. The name fills all its 16
    // bytes, so no zero ends it, and whoever reads on gets into the EE bytes.
    device_.order(first + " 'ZEZ1' 00*8 00 40 02 00 00 00 00 01 " + showAddress(66) +
                  " 00*10 '</Nickname><Vid>' EE*5 00*7 00 11 01 00 00 12 02 00 00 00 13 04 12 AB 34 56");
  }
  static std::string describeDemo(int last = 50) { return describe(kPrinter, last, kNumber, "DEMO"); }
  // The record shows each < of the name as _, so that a name cannot close the element that it
  // stands in.
  static std::string describeForged(DWORD handle) {
    return describe(handle, 66, "020000000001", "_/Nickname>_Vid>");
  }
  /// How a printer is told of its address.
  static std::string showConfiguration(const std::string& address) {
    // Behind 0F 00 come six bytes of number, four of address and the name, filled with zeros to 16
    // bytes: 4 + 12 for DEMO.
    return "0F 00 02 00 00 1A 2B 3C " + address + " " + showBytes("DEMO" + std::string(12, '\0'));
  }
};

TEST_F(Zez1SearchStory, FindsPrinters) {
  Library system;
  const DWORD start = GetTickCount();
  find(system);
  // The search goes on for its three seconds although the printer has long answered, as others may
  // be slower. The ten milliseconds allow for the coarse steps of GetTickCount().
  EXPECT_GE(GetTickCount() - start, 2990u);
  EXPECT_EQ(takeHeard(), Lines{"01 00"});
  EXPECT_EQ(getHandles(), (Handles{{"0200001a2b3c_38184", 16385}}));
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo());
  BYTE cache[32];
  LONG length = 0;
  EXPECT_EQ(system.call<api::KivGetCachePrinter>(7, kPrinter, cache, 32, &length), 0);
  EXPECT_EQ(toHexString(cache, length, true),
            "00 00 00 00 00 00 00 00 11 01 00 00 12 02 00 00 00 13 04 12 ab 34 56 ");
}

// Whatever the network sends, a printer is what says that it is one.
TEST_F(Zez1SearchStory, FindsPrintersAmongBadNeighbours) {
  Library system;
  // The real printer must be found first to get 16385. The neighbours come before it in the next
  // search, and the forged one takes 16386.
  find(system);
  addBadNeighbours();
  find(system);
  EXPECT_EQ(getHandles(), (Handles{{"0200001a2b3c_38184", 16385}, {"020000000001_38184", 16386}}));
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo());
  EXPECT_EQ(record("PrinterStore", 16386), describeForged(16386));
}

// A neighbour answers first, in the name of a printer that still is where it was.
TEST_F(Zez1SearchStory, LeavesAPrinterWhereItWas) {
  Library system;
  find(system);
  // A whole answer with the number and name of the known printer, but address 66. It is ordered
  // after the first search, since it goes to the next one.
  device_.order("first " + computer().address(66) + ":38184 'ZEZ1' 00*8 00 40 02 00 00 1A 2B 3C " +
                showAddress(66) + " 00*10 'DEMO' 00*24 00 11 01 00 00 12 02 00 00 00 13 04 12 AB 34 56");
  find(system);
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo());
}

// The first one searches alone, and one of the others for all.
TEST_F(Zez1SearchStory, SearchesOnceForAllWhoWait) {
  Library system;
  find(system);
  takeHeard();
  // A deque leaves its elements where they are when it grows, so the threads already started are
  // not moved.
  std::deque<Thread> clients;
  for (int i = 0; i < 4; ++i)
    clients.emplace_back([&](ThreadRun&) { return system.call<api::KivDiscovery>(7, "ZEZ1", ""); }).start();
  for (Thread& client : clients) client.join(INFINITE);
  EXPECT_EQ(takeHeard(), (Lines{"01 00", "01 00"}));
}

TEST_F(Zez1SearchStory, SearchesWhereTheSettingsSayAndHaveSaid) {
  auto isAsked = [&](Library& system, const std::string& remote) {
    RegistryKey(kRoot + "Shared\\Zez1\\Settings", true)
        .setValue("Search", "<LocalSubnet>0</LocalSubnet><RemoteSubnets>" + remote + "</RemoteSubnets>");
    EXPECT_EQ(system.call<api::KivDiscovery>(7, "ZEZ1", ""), 0);
    return takeHeard() == Lines{"01 00"};
  };
  computer().setClockSpeed(5);
  Library system;
  // The order of these three matters. Without any subnet the printer hears nothing; once its
  // subnet has been named, it is still asked when the list is empty again.
  EXPECT_FALSE(isAsked(system, ""));
  EXPECT_TRUE(isAsked(system, computer().address(0) + ":255.255.255.0;"));
  EXPECT_TRUE(isAsked(system, ""));
}

TEST_F(Zez1SearchStory, GivesNoHandleTwice) {
  // The second entry belongs to a printer that never answers. Its handle stays taken all the same,
  // and the forged printer gets 16388, one above the highest, not the free 16386.
  openHandles().setValue("0200001a2b3c_38184", DWORD{16385});
  openHandles().setValue("0200001a2b3e_38184", DWORD{16387});
  Library system;
  addBadNeighbours();
  find(system);
  EXPECT_EQ(record("PrinterStore", 16387), "");
  EXPECT_EQ(record("PrinterStore", 16388), describeForged(16388));
}

// Much of it looks like the printer's own answer, and some passes for a printer.
TEST_F(Zez1SearchStory, BearsAStormOfNonsense) {
  Library system;
  find(system);
  takeHeard();
  Thread search([&](ThreadRun&) { return system.call<api::KivDiscovery>(7, "ZEZ1", ""); });
  // The storm waits until the printer has heard the request, so that it falls into a running
  // search. Should the search end early, join(1) ends the loop.
  search.start();
  while (takeHeard().empty() && !search.join(1)) continue;
  const std::string storm = "storm " + computer().address(66) + ":38184 " + getHost() + " 500";
  while (!search.join(100)) device_.order(storm);
  // It starts as a failure, so that a code that was never fetched does not pass for success.
  DWORD code = 1;
  EXPECT_TRUE(search.getExitCode(code));
  EXPECT_EQ(code, 0u);
  // Unless some nonsense has been taken for a printer, the storm has tested nothing.
  EXPECT_GT(getHandles().size(), 1u) << "nothing has come";
  find(system);
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo());
  expectToPrint(system);
}

// The printer gets another address from a client, and later one by itself.
TEST_F(Zez1SearchStory, FollowsAPrinterToItsNewAddress) {
  Library system;
  find(system);
  computer().setClockSpeed(10);
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kPrinter, kAddressKey, addressOf(60)), 0);
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo(60));
  EXPECT_THAT(takeHeard(), Contains(showConfiguration(showAddress(60))));
  // Nobody tells the library of this move. Printing makes it look for the printer again, so the
  // record is right only after the job.
  device_.order("move " + computer().address(61));
  expectToPrint(system);
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo(61));
}

TEST_F(Zez1SearchStory, LeavesThePrintersAddressToAServer) {
  Library system;
  find(system);
  computer().setClockSpeed(10);
  int job = 0;
  // Neither value is an address to keep: the printer gets the four bytes, highest first, and then
  // turns up elsewhere, at 100 after the first job and at 101 after the second.
  for (auto [marker, bytes] : {std::pair(0xC0000201, "C0 00 02 01"), {0, "00 00 00 00"}}) {
    EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kPrinter, kAddressKey, marker), 0);
    EXPECT_THAT(takeHeard(), Contains(showConfiguration(bytes)));
    expectToPrint(system, ++job);
    EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo(99 + job));
  }
}

TEST_F(Zez1SearchStory, GivesNoAddressToAPrinterInUseNorOneThatIsInUse) {
  Library system;
  find(system);
  computer().setClockSpeed(10);
  // This is the printer's own address, so somebody answers there. One that cannot be asked about
  // is refused with the same code.
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kPrinter, kAddressKey, addressOf(50)), 1227);
  constexpr DWORD kNowhere = 5;  // 0.0.0.5, which cannot be asked whether somebody has it
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kPrinter, kAddressKey, kNowhere), 1227);
  EXPECT_EQ(open(system), 0);
  EXPECT_EQ(system.call<api::KivSetLongPrinter>(7, kPrinter, kAddressKey, addressOf(60)), 1);
  EXPECT_EQ(system.print(kPrinter, makeDocument(1000)), 0) << "its connection has stayed where it was";
  EXPECT_EQ(close(system), 0);
  EXPECT_EQ(record("PrinterStore", kPrinter), describeDemo());
  // Nothing has emptied the list before, so this covers all three refusals: none of them has sent
  // a configuration.
  EXPECT_THAT(takeHeard(), Each(Not(StartsWith("0F"))));
}

/// With a second printer that has no address yet.
class Zez1StoryOnLan : public Zez1Story {
protected:
  static constexpr char kNew[] = "0200001A2B99";

  Zez1StoryOnLan() : Zez1Story("192.168.1.254,0200001A2B99,NEW,12AB3456") {
    // The new printer must be up before it can be switched off. It stays off until a test wants
    // it, so that a first search finds only the other one and gives it the first handle.
    device_.waitForOutput("2: on");
    device_.order("2: off");
  }
  static void setAutomatic(DWORD isOn) {
    RegistryKey(kRoot + "Shared\\Zez1\\Settings", true).setValue("EnableAutoConfigure", isOn);
  }
};

TEST_F(Zez1StoryOnLan, GivesNewPrintersAnAddress) {
  Library system;
  computer().setClockSpeed(5);
  find(system);
  device_.order("2: on");
  device_.order("2: show 0.0.0.0");
  // With this off, the new printer is listed without address or port, and hears nothing but the
  // search.
  setAutomatic(0);
  find(system);
  EXPECT_THAT(record("PrinterStore", 16386), HasSubstr("<IpAddress>0</IpAddress>"));
  EXPECT_THAT(record("PrinterStore", 16386), HasSubstr("<Portname></Portname>"));
  EXPECT_EQ(takeHeard(kNew), Lines{"01 00"});

  setAutomatic(1);
  const DWORD start = GetTickCount();
  find(system);
  EXPECT_GE(GetTickCount() - start, 24'000u) << "it has not made sure that the address is free";
  // The library chooses the address, so each one is tried until the record fits. If none does, the
  // loop stops at 254, which the next line refuses.
  int last = 1;
  while (last < 254 && record("PrinterStore", 16386) != describe(16386, last, kNew, "NEW")) ++last;
  EXPECT_THAT(last, Not(testing::AnyOf(10, 50, 254))) << record("PrinterStore", 16386);
  // First the search and the configuration, then a second search that meets the printer at its new
  // address. The session from 03 00 to 04 00 tells it the address once more: 00 0E counts the 14
  // bytes behind it, ten and the four of the address.
  EXPECT_EQ(
      takeHeard(kNew),
      (Lines{"01 00",
             "0F 00 02 00 00 1A 2B 99 " + showAddress(last) + " " + showBytes("NEW" + std::string(13, '\0')),
             "01 00", "03 00", "20 01 A5 00 0E 50 E0 81 00 01 00 01 05 05 04 " + showAddress(last),
             "04 00"}));
  EXPECT_EQ(record("PrinterStore", kPrinter), describe(kPrinter, 50, kNumber, "DEMO"));
}

}  // namespace
}  // namespace kiv
