/*
 * Runs the VUD3 search against a played network, with the fixture itself as the observer that
 * gathers the reported property texts. The tests that go through search() give it the datagrams
 * that answer a query, then compare the texts in found_ and the questions in queries_. The
 * discoverers and the store are single instances, so the fixture's destructor takes them down and
 * the next test begins with new ones. The last test sends no datagram and hands finished texts to
 * accept() instead.
 */
#include "transports/vud3/search/Vud3Discoverer.h"

#include <deque>

#include "framework/devices/Attachment.h"
#include "protocols/properties/PersistenceStore.h"
#include "protocols/properties/Properties.h"
#include "protocols/properties/PropertyDescriptors.h"
#include "transports/vud3/hcp/HcpDiscoverer.h"
#include "transports/vud3/hcp/HcpDiscoveryProtocol.h"
#include "transports/vud3/hcp/PlayedHcpDevice.h"

namespace kiv {
namespace {

class Vud3DiscovererTest : public HcpFixture, public Observer {
protected:
  ~Vud3DiscovererTest() override {
    Vud3Discoverer::destroyInstance();
    HcpDiscoverer::destroyInstance();
    PersistenceStore::destroyInstance();
  }
  using Observer::update;
  void update(const std::string& text) override {
    // Five clients search at once in one test, so calls may overlap. The tests read found_ without
    // the lock, but only after the search has returned.
    CriticalSectionLock lock(lock_);
    found_.push_back(text);
  }

  /// Searches while whoever is asked answers with all that, the last two numbers of its address first.
  int search(const std::function<int(Discoverer&)>& look, std::vector<std::pair<int, std::string>> answers) {
    // Every query is followed by all the answers in the order given, which the cases about who
    // answers first rely on. The network is declared before the attachment and so outlives it.
    PlayedNetwork network({addressOf(255), 5353}, [&](const std::string& query, InternetPlace host) {
      queries_.push_back(query);
      for (auto& [from, answer] : answers) PlayedNetwork::send(answer, from, host);
    });
    Attachment attachment(*this, Vud3Discoverer::getInstance());
    return look(Vud3Discoverer::getInstance());
  }

  /// What a connection hears that has lost the device.
  static std::optional<DWORD> locate(const std::string& device) {
    std::optional<DWORD> address;
    // A ReaderRun needs the ThreadRun that a Thread hands to its function, so locate() gets a
    // thread of its own. The result is read after join(), when nobody writes it any more.
    Thread connection([&](ThreadRun& run) {
      Vud3Discoverer& discoverer = Vud3Discoverer::getInstance();
      ReaderRun reader(run, discoverer, category::kVud3Transport);
      address = discoverer.locate(device, reader);
      return 0;
    });
    connection.start();
    connection.join(INFINITE);
    return address;
  }

  CriticalSection lock_;  // guards found_
  std::vector<std::string> found_;
  std::vector<std::string> queries_;
};

std::string textOf(const char* kind, DWORD channel) {
  // Reported texts are compared with this one as a whole, so the order of the tags counts as much
  // as their values. Pid 13398 is 0x3456, Vid 4779 is 0x12AB, and the mask 4294967040 is
  // 0xFFFFFF00.
  auto number = [](DWORD value) { return std::to_string(value); };
  return "<Address>0200001A2B3C</Address><ChannelId>" + number(channel) + "</ChannelId><Device>" + kind +
         "</Device><Handle>18433</Handle><IpAddress>" + number(addressOf(20)) +
         "</IpAddress><IpMask>4294967040</IpMask><IpPort>9100</IpPort><MacAddress>0200001A2B3C</MacAddress>"
         "<Pid>13398</Pid><Portname>Vorn_X100_Series_1A2B3C_P1</Portname><Subnet>" +
         number(addressOf(0)) + "</Subnet><Transport>VUD3</Transport><UsbPort>1</UsbPort><Vid>4779</Vid>";
}

TEST_F(Vud3DiscovererTest, FindsAllFunctionsOfADeviceAmongHostileAnswers) {
  const std::string good = makeHcpAnswer(describeDevice(20));
  auto look = [](Discoverer& discoverer) { return discoverer.doDiscover("whatever"); };
  // Only the last of the four is whole and from this network: the first names an address
  // elsewhere, the second ends after 100 characters, the third is one letter 5000 times. None of
  // these may stop the search or add a function.
  EXPECT_EQ(search(look, {{66, makeHcpAnswer({"IPADDRESS \"10.0.0.7\""})},
                          {66, good.substr(0, 100)},
                          {66, std::string(5000, 'x')},
                          {20, good}}),
            0);
  EXPECT_EQ(queries_, std::vector{toText(HcpDiscoveryProtocol::buildQuery())});
  EXPECT_EQ(found_, (std::vector{textOf("CpdPrinter", 1), textOf("CpdScanner", 2), textOf("CpdHid", 4)}));
}

TEST_F(Vud3DiscovererTest, FindsOneDeviceAgain) {
  std::vector<std::string> other = describeDevice(21, "40000058D4BC"), moved = describeDevice(22);
  // The vendor stays 0x12AB but the product becomes 0x0001, unlike the 0x3456 in textOf().
  moved.back() = "PRINTERVIDPID 2 \"12AB0001\"";
  moved[0] = "IPADDRESS \"10.0.0.7\"";
  auto look = [](Discoverer& discoverer) {
    return discoverer.doDiscoverSpecific("<Address>0200001A2B3C</Address>");
  };
  EXPECT_EQ(search(look, {{21, makeHcpAnswer(other)}, {22, makeHcpAnswer(moved)}}), 0);
  ASSERT_EQ(found_.size(), 1u) << "of another model: only a printer";
  // Begins as "?" so that the empty name expected below can only have come from
  // getStringProperty().
  std::string portname = "?";
  DWORD port = 0;
  getStringProperty(found_[0], property::kPortname, portname);
  getLongProperty(found_[0], property::kIpPort, port);
  EXPECT_EQ(portname, "") << "its address is not one of this network";
  EXPECT_EQ(port, 9101u);
  // 87 is ERROR_INVALID_PARAMETER: a port name alone does not tell which device is sought.
  EXPECT_EQ(Vud3Discoverer::getInstance().doDiscoverSpecific("<Portname>x</Portname>"), 87);
}

// Opening a device that has moved begins a search, and several clients may do that at once.
TEST_F(Vud3DiscovererTest, SearchesOnceForAllClientsWhoWait) {
  constexpr int kClients = 5;
  auto look = [&](Discoverer& discoverer) {
    // A deque leaves its elements where they are when it grows at the end, so a started thread
    // keeps its address.
    std::deque<Thread> clients;
    for (int i = 0; i < kClients; ++i)
      clients.emplace_back([&](ThreadRun&) { return discoverer.doDiscover(""); }).start();
    for (Thread& client : clients) client.join(INFINITE);
    return 0;
  };
  EXPECT_EQ(search(look, {{20, makeHcpAnswer(describeDevice(20))}}), 0);
  // Sharing a question saves no report: three functions for each of five clients make 15.
  EXPECT_EQ(found_.size(), 3u * kClients);
  EXPECT_EQ(queries_.size(), 2u) << "the first one's, and one for all who have come meanwhile";
}

/// A neighbour can answer in the name of a printer, and would get its next document.
TEST_F(Vud3DiscovererTest, FindsADeviceWhereItWasOrElseWhereItHasAnsweredFirst) {
  // Both answers describe the same device from different places, and "found" is the address that
  // must win. With {true, 66, 20, 20} the store knows 20, which wins though 66 was first; with
  // {true, 66, 67, 66} nobody answers from 20, and the first counts. The cases without an entry
  // come first because the loop never takes one out again.
  const struct {
    bool isKnown;  // at the address 20
    int first, second, found;
  } kCases[] = {
      {false, 20, 66, 20}, {false, 66, 20, 66}, {true, 20, 66, 20}, {true, 66, 20, 20}, {true, 66, 67, 66}};
  platform::Computer::own().setClockSpeed(4);
  for (auto& each : kCases) {
    // 18433 is the Handle that textOf() writes, and the entry's address is 20.
    if (each.isKnown)
      PersistenceStore::getInstance().setEntry("PrinterStore", 18433, textOf("CpdPrinter", 1));
    found_.clear();
    auto look = [](Discoverer& discoverer) { return discoverer.doDiscover(""); };
    EXPECT_EQ(search(look, {{each.first, makeHcpAnswer(describeDevice(each.first))},
                            {each.second, makeHcpAnswer(describeDevice(each.second))}}),
              0);
    ASSERT_EQ(found_.size(), 3u);
    for (const std::string& function : found_)
      EXPECT_EQ(getNumber(function, property::kIpAddress), addressOf(each.found)) << each.first;
    // The text given to locate() names 20 itself, so that address is preferred even without an
    // entry in the store: {false, 66, 20, 66} finds 66 but locates 20.
    const bool isWhereItWas = each.first == 20 || each.second == 20;
    EXPECT_EQ(locate(textOf("CpdPrinter", 1)), addressOf(isWhereItWas ? 20 : each.first)) << each.first;
  }
  platform::Computer::own().setClockSpeed(1);
}

// They come on "discovery" connections, from devices that describe themselves.
TEST_F(Vud3DiscovererTest, ReportsWhatWasAcceptedBefore) {
  auto device = [](DWORD address, const char* more = "") {
    return "<ChannelId>1</ChannelId><IpAddress>" + std::to_string(address) +
           "</IpAddress><IpMask>4294967040</IpMask><IpPort>9100</IpPort><MacAddress>0200001A2B3C</MacAddress>"
           "<PortId>1</PortId><Subnet>3232235776</Subnet>" +
           more;
  };
  Vud3Discoverer& discoverer = Vud3Discoverer::getInstance();
  PlayedNetwork network({addressOf(255), 5353}, [&](const std::string&, InternetPlace) {
    // The subnet 3232235776 is 0xC0A80100. 0xC0A80114 under the mask 0xFFFFFF00 gives just that,
    // while 7 gives 0, so only the second text belongs to the network. The last one has no address
    // at all.
    discoverer.accept(device(7));
    discoverer.accept(device(0xC0A80114));
    discoverer.accept(device(7));
    discoverer.accept("<ChannelId>1</ChannelId>");
  });
  Attachment attachment(*this, discoverer);
  EXPECT_EQ(discoverer.doDiscover(""), 0);
  EXPECT_EQ(found_, std::vector{device(0xC0A80114)});
}

}  // namespace
}  // namespace kiv
