// The monitor as a spooler calls it, on a system whose network devices are played by the test.

#include <winsplp.h>

#include <cstring>
#include <span>

#include "core/standin/StandIn.h"
#include "framework/settings/LocalizedSettings.h"
#include "tests/kit/ProductFixture.h"

namespace kiv {
namespace {

/// Its client library is the system's own: there is no host in between.
class MonitorTest : public ProductFixture {
protected:
  // Installs the library under the product's own file names, then loads it and finds its entry
  // point by name, as a spooler would. InitializePrintMonitor2 fills monitor_ and answers the
  // table that the tests call through.
  explicit MonitorTest(const std::string& product = "vr__") : ProductFixture(product + "test.dll") {
    platform::Computer& computer = platform::Computer::own();
    // Monitor::initialize() loads the product's "dude.dll" for searches without a host, so a copy
    // has to be there under that name before the library starts.
    for (const char* name : {"dude.dll", "vevo.dll"}) computer.install("VR__dude.dll", product + name);
    computer.install("VR__zivo.dll", product + "zivo.dll");
    LocalizedSettings().setString("Runtime", "DefaultModelName", "Demo_100", kProductKey);
    library_ = LoadLibraryA((product + "zivo.dll").c_str());
    auto initialize = reinterpret_cast<InitializePrintMonitor2Function>(
        reinterpret_cast<void*>(GetProcAddress(library_, "InitializePrintMonitor2")));
    table_ = initialize(nullptr, &monitor_);
  }
  ~MonitorTest() override {
    // Must come before FreeLibrary, while the code that lets the clients and ports go is still
    // loaded.
    reinterpret_cast<BOOL (*)()>(reinterpret_cast<void*>(GetProcAddress(library_, "Uninitialize")))();
    FreeLibrary(library_);
  }

  // Records are kept under the handle in decimal, so a port can be there before the monitor first
  // asks.
  static void addRecord(DWORD handle, const std::string& properties) {
    LocalizedSettings().setString("PrinterStore", std::to_string(handle), properties, kSharedKey);
  }
  // Empty when there is no record, which is how the tests see a deletion.
  static std::string getRecord(DWORD handle) {
    std::string properties;
    LocalizedSettings().getString("PrinterStore", std::to_string(handle), properties, kSharedKey);
    return properties;
  }
  /// What the port list needs for one call with that size.
  DWORD listPorts(DWORD level, DWORD size) {
    // The filler differs from zero, so bytes that were not written do not pass for terminators or
    // null pointers.
    list_.assign(size, 0xCC);
    DWORD needed = 0;
    // 99 is no plausible answer, so it shows whether the call sets the count itself.
    count_ = 99;
    isListed_ = table_->pfnEnumPorts(monitor_, nullptr, level, list_.data(), size, &needed, &count_);
    return needed;
  }
  /// Sends a command as the user interface does.
  DWORD command(DWORD access, const char16_t* name, const std::u16string& text, DWORD missing = 0,
                std::span<BYTE> output = {}) {
    // Opens and closes a handle of its own for each command. What one command leaves for the next,
    // such as a found device, is therefore kept by the monitor and not by the handle.
    HANDLE handle = nullptr;
    EXPECT_TRUE(table_->pfnXcvOpenPort(monitor_, u"", access, &handle));
    std::u16string input = text;
    DWORD needed = 0;
    // The size is in bytes with the terminator: "Office7" gives 2 * 7 + 2 = 16. A caller shortens
    // it by missing, to send a text without its end.
    DWORD code = table_->pfnXcvDataPort(handle, name, reinterpret_cast<LPBYTE>(input.data()),
                                        static_cast<DWORD>(2 * input.size() + 2 - missing), output.data(),
                                        static_cast<DWORD>(output.size()), &needed);
    EXPECT_TRUE(table_->pfnXcvClosePort(handle));
    return code;
  }

  HMODULE library_;
  MONITOR2* table_;
  HANDLE monitor_ = nullptr;
  std::vector<BYTE> list_;
  DWORD count_ = 0;
  BOOL isListed_ = FALSE;
};

TEST_F(MonitorTest, ListsNetworkPorts) {
  StandIn network("VUD3", "NETWORK_TRANSPORT");
  addRecord(18433,
            "<Address>0200001a2b3c</Address><Device>CpdPrinter</Device><Handle>18433</Handle>"
            "<Portname>Demo_100_1a2b3c_P1</Portname><Transport>VUD3</Transport>");
  // With no buffer the answer is a flat 8192 and not the exact size, which is 46 here.
  EXPECT_EQ(listPorts(1, 0), 8192u);
  EXPECT_FALSE(isListed_);
  EXPECT_EQ(GetLastError(), DWORD{ERROR_INSUFFICIENT_BUFFER});
  // With 8-byte pointers a level 1 record takes 8 bytes and the name (18 + 1) * 2 = 38, so 46 is
  // an exact fit.
  EXPECT_EQ(listPorts(1, 46), 46u);
  EXPECT_TRUE(isListed_);

  // One byte too few has to fail, name the full size and set the count to 0.
  EXPECT_EQ(listPorts(2, 141), 142u);
  EXPECT_FALSE(isListed_);
  EXPECT_EQ(GetLastError(), DWORD{ERROR_INSUFFICIENT_BUFFER});
  EXPECT_EQ(count_, 0u);

  // A record of 32 bytes, then 38 for the name, 28 for the monitor's name and 44 for the
  // description make 142.
  EXPECT_EQ(listPorts(2, 142), 142u);
  ASSERT_TRUE(isListed_);
  EXPECT_EQ(count_, 1u);
  auto port = reinterpret_cast<const PORT_INFO_2W*>(list_.data());
  auto textAt = [&](size_t offset) { return reinterpret_cast<LPWSTR>(list_.data() + offset); };
  // The texts are laid from the end backwards: the name at 142 - 38 = 104, the monitor's name at
  // 104 - 28 = 76, the description at 76 - 44 = 32, right behind the record.
  EXPECT_EQ(port->pPortName, textAt(104));
  EXPECT_EQ(port->pMonitorName, textAt(76));
  EXPECT_EQ(port->pDescription, textAt(32));
  EXPECT_EQ(std::u16string(port->pPortName), u"Demo_100_1a2b3c_P1");
  EXPECT_EQ(std::u16string(port->pMonitorName), u"Demo 100 Port");
  EXPECT_EQ(std::u16string(port->pDescription), u"Demo 100 Printer Port");
  // PORT_TYPE_WRITE (1) and PORT_TYPE_READ (2) together.
  EXPECT_EQ(port->fPortType, 3u);
}

class LaserMonitorTest : public MonitorTest {
protected:
  LaserMonitorTest() : MonitorTest("qm__") {}
};

// Follows a port from the search to its deletion. DiscoverPrintServer finds the device and
// AddPort, which carries only a name, gives it to the device found before.
TEST_F(LaserMonitorTest, AddsAPortByItsAddress) {
  const std::string found =
      "<Address>10.0.0.7</Address><Device>CpdPrinter</Device><Handle>6145</Handle><Transport>IPv4</"
      "Transport>";
  StandIn network("IPv4", "NETWORK_TRANSPORT");
  network.findDevice(found);
  const std::u16string address = u"<Address>10.0.0.7</Address>";
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DiscoverPrintServer", address), 0u);
  EXPECT_EQ(network.searched(), StandIn::Lines{"discover <Address>10.0.0.7</Address>"
                                               "<DiscoveryMethod>9200UnicastDiscoverer</DiscoveryMethod>"
                                               "<ResolveAddresses>0</ResolveAddresses>"});
  // One access bit more than SERVER_ACCESS_ADMINISTER is refused. The same command then succeeds
  // without a new search, so a refusal does not lose the found device.
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER | 8, u"AddPort", u"Office7"), DWORD{ERROR_ACCESS_DENIED});
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"AddPort", u"Office7"), 0u);
  // Adding the port writes its name and the TrueEndOfJob mark into the device's record, which is
  // filed under the device's handle.
  EXPECT_EQ(getRecord(6145),
            "<Address>10.0.0.7</Address><Device>CpdPrinter</Device><Handle>6145</Handle>"
            "<Portname>Office7</Portname><Transport>IPv4</Transport><TrueEndOfJob>1</TrueEndOfJob>");
  // 8 bytes for the record and (7 + 1) * 2 = 16 for "Office7".
  EXPECT_EQ(listPorts(1, 24), 24u);
  EXPECT_TRUE(isListed_);

  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DiscoverPrintServer", address), DWORD{ERROR_ALREADY_EXISTS});
  // The device already has its port, so the command fails before anything is sent to the network.
  EXPECT_EQ(network.searched(), StandIn::Lines{});
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DeletePort", u"Office7"), 0u);
  EXPECT_EQ(getRecord(6145), "");
  // With the only port gone nothing is needed, not even for a buffer that is large enough.
  EXPECT_EQ(listPorts(1, 24), 0u);
}

/// The print server "office" has a printer on a parallel port and one on USB.
TEST_F(LaserMonitorTest, LeavesThePortOfAnAdapterThatHasOne) {
  auto describe = [](DWORD handle, const std::string& type) {
    return "<Address>office</Address><Device>CpdPrinter</Device><Handle>" + std::to_string(handle) +
           "</Handle><PortType>" + type + "</PortType><Transport>IPv4</Transport>";
  };
  StandIn network("IPv4", "NETWORK_TRANSPORT");
  network.findDevice(describe(6145, "Lpt1"));
  network.findDevice(describe(6146, "Usb1"));
  // Written with a capital, unlike the address of the devices, and still expected to match.
  const std::u16string address = u"<Address>Office</Address>";
  // Two devices share the address and the command takes neither. SetPortType below says which of
  // them the next AddPort gets.
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DiscoverPrintServer", address), DWORD{ERROR_NOT_FOUND});
  BYTE counts[3] = {};
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"EnumExternalAdapter", address, 0, counts), 0u);
  EXPECT_THAT(counts, testing::ElementsAre(1, 0, 1));
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"SetPortType", u"Usb1"), 0u);
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"AddPort", u"Lab"), 0u);
  // The chosen device got its port one line above, and a second name for it is refused.
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"AddPort", u"Lab2"), DWORD{ERROR_ALREADY_EXISTS});
  EXPECT_THAT(getRecord(6146), testing::HasSubstr("<Portname>Lab</Portname>"));
  EXPECT_THAT(getRecord(6145), testing::Not(testing::HasSubstr("Portname")));
  // The device 6145 has a record but no port name. An empty name must not match it, or its record
  // would go.
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DeletePort", u""), DWORD{ERROR_INVALID_PARAMETER});
  EXPECT_NE(getRecord(6145), "");
}

/// An address without a search: in one command with its port's name, or from an installation.
TEST_F(LaserMonitorTest, AddsAPortWithoutAsking) {
  const std::string found =
      "<Address>10.0.0.7</Address><Device>CpdPrinter</Device><Handle>6145</Handle><Transport>IPv4</"
      "Transport>";
  // Both ways below must lead to this one search, with the printer's port still attached to the
  // address.
  const StandIn::Lines search = {
      "discover <DiscoveryMethod>unverifiedDiscoverer</DiscoveryMethod><ResolveAddresses>0</ResolveAddresses>"
      "<UnverifiedAddress>10.0.0.7:Lpt1</UnverifiedAddress>"};
  StandIn network("IPv4", "NETWORK_TRANSPORT");
  network.findDevice(found);
  std::u16string record = u"Office7";
  // The name stands in a field of 72 characters, filled up with zeros, and the address follows at
  // character 72.
  record.resize(72);
  // Text that is no proper address is refused with 87, ERROR_INVALID_PARAMETER.
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DiscoverPrintServer",
                    u"<SilentInstall>10.0.0.7:<x></SilentInstall>"),
            87u);
  // 72 + 13 characters without a terminator are 170 bytes, so the end of the address has to come
  // from the size.
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"AddPort", record + u"10.0.0.7:Lpt1", sizeof(WCHAR)), 0u)
      << "it fills its room";
  EXPECT_EQ(network.searched(), search);
  EXPECT_THAT(getRecord(6145), testing::HasSubstr("<Portname>Office7</Portname>"));
  EXPECT_EQ(command(SERVER_ACCESS_ADMINISTER, u"DeletePort", record), 0u)
      << "what follows the name does not matter";

  // An installer calls this export directly, with narrow texts and no Xcv handle.
  auto install =
      reinterpret_cast<int (*)(const char*, const char*)>(GetProcAddress(library_, "Nt9xSilentInstall"));
  EXPECT_EQ(install("10.0.0.7:Lpt1", "Store"), 0);
  EXPECT_EQ(network.searched(), search);
  EXPECT_THAT(getRecord(6145), testing::HasSubstr("<Portname>Store</Portname>"));
  // 183 is ERROR_ALREADY_EXISTS: the device has been the port "Store" since the call before.
  EXPECT_EQ(install("10.0.0.7", "Hall"), 183);
  // An installation must leave no SilentInstall value behind in the settings.
  DWORD silent;
  EXPECT_FALSE(LocalizedSettings().getLong("Settings\\", "SilentInstall", silent, kProductKey));
}

}  // namespace
}  // namespace kiv
